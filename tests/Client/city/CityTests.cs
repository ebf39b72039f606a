/*
 * Plays whole scenes in a running client: buying, placing, moving, upgrading and demolishing
 * buildings, restarting the game, and visiting an arena. A test first calls Enter, then acts
 * through clicks, drags or changes to the database, lets frames pass with Advance or Until, and
 * finally checks the windows and the data. A bought building is named after its type until Yes
 * confirms its place; then its id becomes its name. While the placing is open, UI.moveLock is
 * true. Tests that restart the game pass folder.Path to Enter, so that the next client finds the
 * same data.
 */
using System.Numerics;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>The city as a player uses it with the mouse.</summary>
public sealed class CityTests : CityByMouse
{
    /// <summary>
    /// Goes through the current client at each call, so it stays right after Enter has put a new
    /// client in place.
    /// </summary>
    private long Material => client.Game.d.db.Long("playerInfo", "material", "curPoints");

    [Fact]
    public void A_new_building_needs_free_ground_and_keeps_its_place_after_a_restart()
    {
        Enter(folder.Path);
        var price = client.Game.d.db.Int("Buildings", "Bank", "lv1", "buildMaterial");
        var before = Material;
        var bank = Buy("Bank", -190, 70);
        // The price is taken at the purchase, before the player has confirmed the place.
        Assert.Equal(before - price, Material);

        // Moves the bank from (-190, 70) to (40, 10), onto the palace at the origin. Yes is
        // refused there, so the lock must remain.
        Drag(bank, new Vector2(230, -60));
        client.Click(Yes);
        Assert.True(client.UI.moveLock);
        Drag(bank, new Vector2(-230, 60));
        client.Click(Yes);
        Assert.False(client.UI.moveLock);
        Assert.Equal("2", bank.Name);
        Assert.Equal(new Vector3(-190, 70, 0), bank.Position);
        // The first level has to be finished before the restart, so that no upgrade is still
        // running when the amounts are compared.
        client.Until(() => client.Game.d.db.Int("buildings", "2", "lv") == 1, 10);

        // If the game ends before the player has pressed Yes, he gets the price of the building back.
        before = Material;
        Buy("Factory", 250, 60);
        client.Stage.Finish(Device.Patience);
        client.Dispose();
        Enter(folder.Path);
        // The upper bound leaves 100 for material that comes in meanwhile.
        Assert.InRange(Material, before, before + 100);
        // The palace and the bank; the unconfirmed factory is gone.
        Assert.Equal(2, client.UI.buildingUIRoot.Children.Count);
        Assert.Equal(new Vector3(-190, 70, 0), client.Find("BuildingUICanvas/2").Position);
    }

    [Fact]
    public void A_building_bought_on_the_crossroads_appears_next_to_the_roads()
    {
        Enter();
        var pressed = new Vector2(0, -90);
        var bank = Buy("Bank", pressed.X, pressed.Y);
        var (land, ground) = (client.UI.ctlBackLayer, bank.Get<OverlapBox>());
        // Makes sure that the pressed place really is on a road, as otherwise the next check would
        // prove nothing.
        Assert.True(land.isOnRoad(pressed, Vector2.One));
        // What must stay off the road is the building's OverlapBox, which has its own offset and
        // size, and not its whole picture.
        Assert.False(land.isOnRoad(new Vector2(bank.Position.X, bank.Position.Y) + ground.Offset, ground.Size));
        Assert.InRange(Vector2.Distance(pressed, new Vector2(bank.Position.X, bank.Position.Y)), 1, 250);
    }

    [Fact]
    public void A_building_bought_on_the_river_appears_next_to_the_water()
    {
        Enter();
        Buy("Bank", -480, 250);
        client.Advance(0.2);
        client.Click(Yes);
        // Yes releases the lock only on permitted ground, so this shows that the bank was put
        // beside the water.
        Assert.False(client.UI.moveLock);
    }

    /// <summary>All three buildings are bought on the crossroads. The ground nearby fills up, but there is still free ground farther away.</summary>
    [Fact]
    public void No_building_stands_on_a_road_while_there_is_other_ground()
    {
        Enter();
        client.LoadCity();
        var land = client.UI.ctlBackLayer;
        foreach (var type in new[] { "ForeignMinistry", "Bank", "Cemetery" })
        {
            // Refilled in each round, so that a lack of material can't prevent a purchase.
            client.Game.d.db["playerInfo"]["material"].Set(("curPoints", 9_000_000), ("maxPoints", 9_000_000));
            var building = Buy(type, 0, -90);
            var ground = building.Get<OverlapBox>();
            Assert.False(land.isOnRoad(new Vector2(building.Position.X, building.Position.Y) + ground.Offset, ground.Size), type);
            // Confirms the place, so that the next building finds this ground taken.
            client.Click(Yes);
            client.Advance(0.2);
        }
    }

    /// <summary>If two buildings overlapped, the name of one would be hard to read on the roof of the other.</summary>
    [Theory]
    [InlineData(0.3f)]
    [InlineData(-0.7f)]
    public void A_new_building_appears_where_it_doesnt_hide_another_one(float beside)
    {
        Enter();
        var palace = client.Find(Palace);
        var building = Buy("Bank", palace.Position.X, palace.Position.Y + beside * palace.Height);
        // Two boxes are apart if, on at least one axis, their distance reaches half the sum of
        // their sizes. With widths of 200 and 100, a distance of 150 in x is enough, whatever y
        // is.
        var (apart, sizes) = (Vector3.Abs(building.Position - palace.Position), (palace.Size + building.Size) / 2);
        Assert.True(apart.X >= sizes.X || apart.Y >= sizes.Y, $"{apart} {sizes}");
    }

    [Fact]
    public void The_price_of_finishing_a_long_upgrade_early_stays_on_the_building_until_the_player_has_seen_it_on_a_button()
    {
        Enter();
        var game = client.Game;
        game.d.db["playerInfo"].SetField("gem", 300);
        // Five minutes are too short for the price to appear on the building.
        Grow(minutes: 5);
        Assert.False(client.Shows(Palace + "/finishPanel"));
        // When several buildings are being upgraded, only one of them shows the price.
        game.d.db["buildings"].Set(("buildingCount", 2));
        game.d.db["buildings"].SetField("2", new XSONObject($$"""{"type":"Bank","lv":3,"x":150,"y":0,"z":0,"upgrading":true,"upgradeUntil":{{game.d.serverTime + 1_800_000}}}"""));
        // Builds the scene again from the database, because the bank was added there as a bare
        // record and has no object on the screen yet.
        client.UI.Run(client.UI.initScene());
        client.Until(() => client.UI.sceneLoaded, 5);
        // Now both buildings have 30 minutes to go, so either could show the price.
        Grow(minutes: 30);
        Assert.Equal(2, client.UI.buildingUIRoot.Children.Count);
        Assert.Single(client.UI.buildingUIRoot.Children, building => client.Shows($"BuildingUICanvas/{building.Name}/finishPanel"));
        // Ends the bank's upgrade, which leaves the palace as the one that can show the price.
        game.d.db["buildings"]["2"].SetField("upgrading", false);
        client.Advance(0.5);
        // Read before the click, since the panel disappears once the buttons show the same price.
        var price = client.Text(Palace + "/finishPrice");
        client.Click(Palace + "/finishPanel");
        client.Advance(0.3);
        Assert.Equal((price, false), (client.Text("buildingPopupButtons/finishNowPrice"), client.Shows(Palace + "/finishPanel")));
        client.Click("buildingPopupButtons/buttonFinishNow");
        Assert.Equal(price, game.gemUsageInfo.Int("price").ToString());

        void Grow(int minutes)
        {
            // The end is given in milliseconds of server time: 5 minutes are 300,000.
            game.bestBuilding("Palace").Set(("upgrading", true), ("upgradeUntil", game.d.serverTime + minutes * 60_000));
            client.Advance(0.5);
        }
    }

    [Fact]
    public void The_price_of_an_unconfirmed_building_is_returned_only_once_after_a_crash()
    {
        Enter(folder.Path);
        var before = Material;
        Buy("Factory", 250, 60);
        Assert.True(Material < before);
        // The first restart returns the price. The second would add it again if the note of the
        // open purchase outlived the refund.
        for (var start = 0; start < 2; start++)
        {
            client.Dispose();
            Enter(folder.Path);
            Assert.InRange(Material, before, before + 100);
        }
        Assert.Single(client.UI.buildingUIRoot.Children);
    }

    /// <summary>A double click may be over before the next frame.</summary>
    [Fact]
    public void Two_clicks_on_the_guides_banner_without_a_frame_between_them_pay_for_only_one_building()
    {
        Enter();
        var db = client.Game.d.db;
        // Six tasks are assigned and five of them finished, so the banner stands at the sixth,
        // where a click buys a bank.
        foreach (var task in Quorvel.Client.Task.Guide[..6]) db["tasks"][task].SetField("assigned", 1);
        foreach (var task in Quorvel.Client.Task.Guide[..5]) client.Game.finishTask(task);
        client.Advance(0.5);
        var (before, point) = (Material, client.Find("mainUI/guideUI").ScreenPoint());
        // Pressed and released through the pointer itself, with no Advance in between, so the
        // second click arrives before the game has run a frame.
        for (var click = 0; click < 2; click++)
        {
            client.Stage.Pointer.Press(point);
            client.Stage.Pointer.Release(point);
        }
        Assert.Equal(before - db.Int("Buildings", "Bank", "lv1", "buildMaterial"), Material);
        // While one building waits for its place, no other can be paid for, not even at a price of
        // 1.
        Assert.False(client.Game.payPlacing(1));
        client.Click(No);
        Assert.Equal((before, 1), (Material, client.UI.buildingUIRoot.Children.Count));
    }

    [Theory]
    [InlineData("mainUI/playerSign")]
    [InlineData("mainUI/shieldUI")]
    public void A_chosen_building_stays_chosen_behind_other_windows(string way)
    {
        Enter();
        client.Click(Palace);
        client.Click(way);
        // Without an open window, Escape would have nothing to close and the test would show
        // nothing.
        Assert.NotNull(client.UI.activePopupUI);
        client.Press(Key.Escape);
        client.Click("buildingPopupButtons/buttonInfo");
        Assert.Equal("Palace", client.Text("buildingInfoUI/buildingName"));
    }

    [Fact]
    public void Reloading_the_city_cancels_the_placing_of_a_building_and_deselects_the_chosen_one()
    {
        Enter();
        Buy("Bank", -190, 70);
        ComeAnew();
        // A click on the ground opens the shop only when no building is being placed, so this
        // shows that the placing has ended.
        client.Click(new Vector2(100, 100));
        Assert.True(client.Shows("shopBuildingUI"));
        client.UI.unsetPopupUI();

        client.Click(Palace);
        ComeAnew();
        Assert.False(client.Shows("buildingPopupButtons"));

        void ComeAnew()
        {
            client.Game.needReLogin = true;
            // Waits for the old city to go first. Otherwise the next condition would still be met
            // by the state before the reload.
            client.Until(() => !client.UI.initFinished, 30);
            client.Until(() => client.UI.initFinished && client.UI.sceneLoaded, 30);
            client.Advance(0.1);
        }
    }

    [Fact]
    public void A_demolition_is_reported_to_the_server_but_a_building_of_unknown_type_cant_be_demolished()
    {
        Enter();
        using var log = new LogLines();
        xDebug.allowLog = true;
        var (palace, sync) = (client.Find(Palace).Get<CtlBuildingAnimation>(), client.Game.sync);
        // An earlier report of "Buildings" must be gone, or the last assertion could pass without
        // the demolition.
        client.Until(() => !sync.refreshKeys.Contains("Buildings"), 60);
        palace.buildType = "Castle";
        palace.destroyBuildingTotally();
        // With an unknown type the record stays, and an error is logged instead.
        Assert.True(client.Game.d.db["buildings"].HasField("1"));
        Assert.Contains("Unknow building type", log.Errors);

        palace.buildType = "Palace";
        palace.destroyBuildingTotally();
        Assert.Equal((false, 0), (client.Game.d.db["buildings"].HasField("1"), client.Game.d.db.Int("buildings", "palaceNr")));
        Assert.Contains("Buildings", sync.refreshKeys);
    }

    [Fact]
    public void A_short_press_opens_a_buildings_buttons_and_a_long_one_moves_it()
    {
        Enter();
        var palace = client.Find(Palace);
        client.Click(Palace);
        Assert.True(client.Shows("buildingPopupButtons/buttonMove"));
        Assert.False(client.Shows("buildingPopupButtons/buttonTrain"));
        client.Click(new Vector2(100, 100));
        Assert.False(client.Shows("buildingPopupButtons"));

        // Held for more than a second, the press starts a move and not a choice, so the buttons
        // stay closed.
        Drag(palace, new Vector2(120, -40), hold: 1.1);
        Assert.False(client.Shows("buildingPopupButtons"));
        Assert.Equal(new Vector3(120, -40, 0), palace.Position);
        // No puts the palace back where it stood before the drag.
        client.Click(No);
        Assert.Equal(Vector3.Zero, palace.Position);

        client.Click(Palace);
        client.Click("buildingPopupButtons/buttonMove");
        // After the Move button the building follows the pointer at once, without a long press.
        Drag(palace, new Vector2(-60, 20));
        client.Click(Yes);
        client.Advance(0.1);
        Assert.Equal((-60, 20), (client.Game.d.db.Int("buildings", "1", "x"), client.Game.d.db.Int("buildings", "1", "y")));
    }

    [Fact]
    public void A_press_on_a_message_opens_no_shop_even_if_the_message_has_just_disappeared()
    {
        Enter();
        client.UI.toast("later", "red");
        client.Advance(0.2);
        // The point is taken while the message is visible and then used for all three clicks.
        var place = client.Find("toaster/toasterBack").ScreenPoint();
        client.Click(place);
        client.Until(() => !client.Shows("toaster"), 4);
        // Right after the message has gone, a click at its place is still ignored; half a second
        // later it reaches the ground.
        client.Click(place);
        Assert.False(client.Shows("shopBuildingUI"));
        client.Advance(0.5);
        client.Click(place);
        Assert.True(client.Shows("shopBuildingUI"));
    }

    [Fact]
    public void A_building_appears_where_the_player_pressed_the_ground_and_can_be_finished_for_gems()
    {
        Enter();
        client.Click(new Vector2(260, 404));
        client.Click("shopBuildingUI/btnBuild");
        client.Click(Yes);
        Assert.Equal(new Vector3(-220, 60, 0), client.Find("BuildingUICanvas/2").Position);
        // Puts the end an hour ahead, so that the upgrade can't finish by itself before the gems
        // are used.
        client.Game.d.db["buildings"]["2"].SetField("upgradeUntil", client.Game.d.serverTime + 3_600_000);
        client.Game.d.db["playerInfo"].SetField("gem", 1000);
        client.Advance(0.1);
        client.Click("BuildingUICanvas/2");
        client.Click("buildingPopupButtons/buttonFinishNow");
        client.Click("gemUsageUI/buttonUseGem");
        client.Advance(0.1);
        Assert.Equal(1, client.Game.d.db.Int("buildings", "2", "lv"));
        // Some gems must have been spent, but not all of them.
        Assert.InRange(client.Game.d.db.Long("playerInfo", "gem"), 1, 999);
    }

    /// <summary>Each building is bought as if the player had pressed the middle of the city, where the palace already stands.</summary>
    [Fact]
    public void New_buildings_find_free_ground_by_themselves()
    {
        Enter();
        foreach (var type in new[] { "Bank", "Factory", "Treasury", "Warehouse", "Camp", "Barrack" })
        {
            Buy(type, 0, 0);
            client.Click(Yes);
            Assert.False(client.UI.moveLock);
        }
        // The palace and the six new ones.
        Assert.Equal(7, client.Game.d.db.Int("buildings", "buildingCount"));
    }

    [Fact]
    public void The_building_below_the_pointer_lights_up_and_the_chosen_one_stands_out()
    {
        Enter();
        client.LoadCity();
        var (palace, bank) = (client.Find(Palace).Get<CtlBuildingAnimation>(), client.Find("BuildingUICanvas/2").Get<CtlBuildingAnimation>());
        client.Stage.Pointer.Move(palace.Object.ScreenPoint(0.5f, 0.4f));
        client.Advance(0.1);
        // The pointer alone lights up the palace; its plot appears only once it is chosen.
        Assert.Equal((true, false, false), (palace.activeSprite.Lit, bank.activeSprite.Lit, palace.plot.Object.Active));

        client.Click(Palace);
        client.Advance(0.1);
        Assert.Equal((true, false), (palace.plot.Object.Active, bank.plot.Object.Active));
        // The chosen building keeps its full name panel, while the bank's name and countdown fade
        // below half.
        Assert.Equal((true, true, true), (palace.namePanel.Get<Panel>().Alpha == 1, bank.namePanel.Get<Panel>().Alpha < 0.5f, bank.workCountdownText.Alpha < 0.5f));
        client.Click(new Vector2(100, 100));
        client.Advance(0.1);
        Assert.Equal((false, false, 1f), (palace.activeSprite.Lit, palace.plot.Object.Active, bank.namePanel.Get<Panel>().Alpha));
    }

    [Fact]
    public void In_a_crowded_city_the_sign_for_a_full_treasury_fits_below_a_bank_in_every_language()
    {
        Enter();
        client.LoadCity();
        var db = client.Game.d.db;
        // Adds a copy of the bank under the next free id. The count must match, and the scene must
        // be built again for it to appear.
        db["buildings"].SetField("13", db["buildings"]["2"].deepClone().Set(("x", -400), ("y", 150)));
        db["buildings"].SetField("buildingCount", 13);
        client.UI.Run(client.UI.initScene());
        client.Until(() => client.UI.sceneLoaded, 10);
        db["playerInfo"]["money"].SetField("curPoints", db["playerInfo"].Long("money", "maxPoints"));
        // The harvest time is long past, but the treasury is full, so the 1,000 can't be paid and
        // the sign has to show.
        db["buildings"]["2"].Set(("printing", true), ("harvestTime", 1), ("harvestMoney", 1000));
        var bank = client.Find("BuildingUICanvas/2").Get<CtlBuildingAnimation>();
        foreach (var language in Names.Languages)
        {
            client.Game.lng.init(language, client.Game);
            // The sign changes its language in a later frame, so measuring at once could still
            // measure the old text.
            client.Until(() => bank.workCountdownText.Value == client.Game.lng.getText("TreasuryFull"), 2);
            Assert.False(bank.workCountdownText.Overflows, language);
            // The neighbors may be banks with the same sign, so it must not be wider than the plot.
            Assert.InRange(bank.workPanel.Width, 0, bank.plot.Object.Width);
        }
    }

    [Fact]
    public void The_progress_bars_of_neighboring_buildings_dont_cover_one_another()
    {
        Enter();
        client.LoadCity();
        var db = client.Game.d.db;
        // 9,000,000 ms are two and a half hours, so both banks are still printing when their bars
        // are measured.
        db["buildings"]["2"].Set(("printing", true), ("harvestTime", client.Game.d.serverTime + 9_000_000), ("harvestMoney", 1000));
        // Replaces building 3 by a copy of the bank, 140 to its right.
        db["buildings"].SetField("3", db["buildings"]["2"].deepClone().Set(("x", db["buildings"].Int("2", "x") + 140)));
        client.UI.Run(client.UI.initScene());
        client.Until(() => client.UI.sceneLoaded, 10);
        client.Advance(1);
        var bars = new[] { "2", "3" }.Select(id => client.Find("BuildingUICanvas/" + id).Get<CtlBuildingAnimation>().workPanel).Where(static bar => bar.ActiveInScene).ToArray();
        // Both bars must be visible, as hidden ones would make the comparison of their edges
        // worthless.
        Assert.Equal(2, bars.Length);
        // The right edge of the left bar must end before the left edge of the right one begins.
        Assert.True(bars[0].ScreenPoint(1, 0).X < bars[1].ScreenPoint(0, 0).X);
    }

    [Fact]
    public void A_new_buildings_price_appears_next_to_the_players_material_and_its_first_level_appears_above_its_roof()
    {
        Enter();
        client.Advance(0.1);
        var bank = Buy("Bank", -190, 70);
        Assert.Equal("-" + client.Game.d.db.Int("Buildings", "Bank", "lv1", "buildMaterial"), client.Text("mainUI/materialSpent/spent"));
        client.Click(Yes);
        client.Advance(0.1);
        // In a countdown such as "0:2:60", the hundredths at the end are small.
        Assert.Equal(3, client.Find("BuildingUICanvas/2/countdown").Get<Text>().Tail);
        // The effect belongs to the finished level, so the test waits for it and then runs a
        // moment longer.
        client.Until(() => client.Game.d.db.Int("buildings", "2", "lv") == 1, 10);
        client.Advance(0.1);
        var effect = bank.GetInChildren<LevelReached>();
        Assert.Equal("Level 1!", effect.level.Value);
        client.Advance(3);
        Assert.True(effect.Object.Destroyed);
    }

    /// <summary>
    /// The game checks some things only every few seconds, so the test runs long enough for all of them. It fills the player's time sand first,
    /// because a growing number on the screen would need a new text each time.
    /// </summary>
    [Fact]
    public void A_quiet_city_leaves_no_garbage()
    {
        Enter();
        client.Game.incTimeSand(1_000_000);
        // The pointer rests on the palace, so the work of highlighting a building is measured too.
        client.Stage.Pointer.Move(client.Find(Palace).ScreenPoint(0.5f, 0.4f));
        // A run of more than five seconds lets the periodic checks happen once before the
        // measurement, so what they create only the first time isn't counted.
        client.Advance(6);
        Assert.Equal(0, Garbage.Of(() =>
        {
            // Slightly more than five seconds, so that a check made every five seconds falls into
            // the measured time.
            for (var frame = 0; frame < 5.1 / Clock.FrameLength; frame++) client.Stage.Advance(Clock.FrameLength);
        }));
        // The checks that run every second, or every five seconds, leave no garbage either.
        var game = client.Game;
        Assert.Equal(0, Garbage.Of(() =>
        {
            game.checkAICD();
            game.checkPVPData();
            game.checkMagicEnd();
            game.bm.update();
            game.tk.update();
            game.refreshUpgradingCivilizationID();
        }));
    }

    [Fact]
    public void A_real_time_arena_replaces_the_city_on_the_screen_until_the_player_leaves_the_arena()
    {
        Enter();
        var ui = client.UI;
        (ui.enterRTSUAID, ui.enterRTSSignal) = ("nowhere", true);
        client.Advance(0.1);
        client.Until(() => !ui.waiting, 10);
        // The arena "nowhere" doesn't exist, so the city must stay on the screen.
        Assert.True(ui.BuildingUICanvas.ActiveInScene);

        client.Game.getRTSInitData();
        client.Until(() => client.Game.initRTSDataReceieved, 10);
        var world = ui.ctlRTSEntranceUI.arenaList.list.First(arena => arena.Text("arenaType") == "World").Text("uaid");
        (ui.enterRTSUAID, ui.enterRTSSignal) = (world, true);
        // The signal is noticed in a frame. Without this step, waiting could still be false and
        // the next line would return at once.
        client.Advance(0.1);
        client.Until(() => !ui.waiting, 10);
        Assert.Equal(world, client.Game.activeUAID);
        Assert.Equal((true, false, false), (ui.RTSUI.Active, ui.BackUICanvas.Active, ui.cityScreens.Active));
        var sand = Sand();
        client.Advance(5);
        // Time sand must go on growing although the city's screens are hidden.
        Assert.True(Sand() > sand, "The city stopped working while the player was looking at the map");

        ui.exitRTSSignal = true;
        client.Advance(0.1);
        client.Until(() => !ui.waiting, 10);
        // Leaving restores the city's screens and allows popups again.
        Assert.Equal((false, true, true, true), (ui.RTSUI.Active, ui.BackUICanvas.Active, ui.cityScreens.Active, ui.allowPopup));

        long Sand() => client.Game.d.db.Long("playerInfo", "timeSand", "curPoints");
    }
}
