using System.Numerics;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>The city as a player uses it, by mouse.</summary>
[Collection(ClientTrees.Name)]
public sealed class CityTests : IDisposable
{
    private const string Palace = "BuildingUICanvas/1", Yes = "temp/TempYes", No = "temp/TempNo";

    private readonly TemporaryFolder folder = new();
    private TestClient client;

    public void Dispose()
    {
        client?.Dispose();
        folder.Dispose();
    }

    private long Material => client.Game.d.db.Long("playerInfo", "material", "curPoints");

    private void Enter(string data = null)
    {
        client = data is null ? TestClient.InCity() : new TestClient(server: TestWorld.Server, data: data);
        if (data is not null) client.Until(() => client.UI.initFinished || client.Shows("startUI/trialChoice"), 60);
        if (!client.UI.initFinished) client.PlayAsGuest();
        client.Until(() => client.UI.sceneLoaded, 5);
    }

    /// <summary>Buys a building at a place of the land; it looks for its place from there.</summary>
    private SceneObject Buy(string type, float x, float y)
    {
        client.UI.clickPosition = new Vector3(x, y, 0);
        new SceneObject(client.Stage, "shop", client.UI.root).Add<BtnBuild>().doBuild(type);
        client.Advance(0.1);
        return client.Find("BuildingUICanvas/" + type);
    }

    private void Drag(SceneObject item, Vector2 by, double hold = 0)
    {
        var (pointer, from) = (client.Stage.Pointer, item.ScreenPoint(0.5f, 0.4f));
        pointer.Move(from);
        pointer.Press(from);
        client.Advance(hold + 0.05);
        for (var step = 1; step <= 5; step++)
        {
            pointer.Move(from + by * step / 5);
            client.Advance(0.05);
        }
        pointer.Release(from + by);
        client.Advance(0.05);
    }

    [Fact]
    public void A_new_building_needs_free_ground_and_stands_there_after_a_restart()
    {
        Enter(folder.Path);
        var price = client.Game.d.db.Int("Buildings", "Bank", "lv1", "buildMaterial");
        var before = Material;
        var bank = Buy("Bank", -190, 70);
        Assert.Equal(before - price, Material);

        Drag(bank, new Vector2(230, -60));
        client.Click(Yes);
        Assert.True(client.UI.moveLock);
        Drag(bank, new Vector2(-230, 60));
        client.Click(Yes);
        Assert.False(client.UI.moveLock);
        Assert.Equal("2", bank.Name);
        Assert.Equal(new Vector3(-190, 70, 0), bank.Position);
        client.Until(() => client.Game.d.db.Int("buildings", "2", "lv") == 1, 10);

        // What still awaits its Yes is paid back when the player leaves.
        before = Material;
        Buy("Factory", 250, 60);
        client.Stage.Finish(Device.Patience);
        client.Dispose();
        Enter(folder.Path);
        Assert.InRange(Material, before, before + 100);
        Assert.Equal(2, client.UI.buildingUIRoot.Children.Count);
        Assert.Equal(new Vector3(-190, 70, 0), client.Find("BuildingUICanvas/2").Position);
    }

    [Fact]
    public void Whoever_presses_the_crossroads_builds_beside_them()
    {
        Enter();
        var pressed = new Vector2(0, -90);
        var bank = Buy("Bank", pressed.X, pressed.Y);
        var (land, ground) = (client.UI.ctlBackLayer, bank.Get<OverlapBox>());
        Assert.True(land.isOnRoad(pressed, Vector2.One));
        Assert.False(land.isOnRoad(new Vector2(bank.Position.X, bank.Position.Y) + ground.Offset, ground.Size));
        Assert.InRange(Vector2.Distance(pressed, new Vector2(bank.Position.X, bank.Position.Y)), 1, 250);
    }

    [Fact]
    public void Whoever_presses_the_river_builds_on_its_bank()
    {
        Enter();
        Buy("Bank", -480, 250);
        client.Advance(0.2);
        client.Click(Yes);
        Assert.False(client.UI.moveLock);
    }

    /// <summary>Where a city is full near the press, there is open ground farther away.</summary>
    [Fact]
    public void No_building_stands_on_a_road_while_there_is_other_ground()
    {
        Enter();
        client.LoadCity();
        var land = client.UI.ctlBackLayer;
        foreach (var type in new[] { "ForeignMinistry", "Bank", "Cemetery" })
        {
            client.Game.d.db["playerInfo"]["material"].Set(("curPoints", 9_000_000), ("maxPoints", 9_000_000));
            var building = Buy(type, 0, -90);
            var ground = building.Get<OverlapBox>();
            Assert.False(land.isOnRoad(new Vector2(building.Position.X, building.Position.Y) + ground.Offset, ground.Size), type);
            client.Click(Yes);
            client.Advance(0.2);
        }
    }

    /// <summary>Nobody reads a name on the palace's roof. Where he presses open ground, it stands there all the same.</summary>
    [Theory]
    [InlineData(0.3f)]
    [InlineData(-0.7f)]
    public void A_building_that_looks_for_its_place_hides_no_other(float beside)
    {
        Enter();
        var palace = client.Find(Palace);
        var building = Buy("Bank", palace.Position.X, palace.Position.Y + beside * palace.Height);
        var (apart, sizes) = (Vector3.Abs(building.Position - palace.Position), (palace.Size + building.Size) / 2);
        Assert.True(apart.X >= sizes.X || apart.Y >= sizes.Y, $"{apart} {sizes}");
    }

    [Fact]
    public void A_smaller_window_still_shows_the_building_that_looks_for_its_place()
    {
        Enter();
        client.Stage.View.Resize(1920, 1080);
        client.Advance(0.1);
        Buy("Bank", 700, 300);
        client.Stage.View.Resize(960, 640);
        client.Advance(1);
        Assert.Null(client.Find(Yes).OutOfReach);
    }

    [Fact]
    public void From_afar_too_no_display_lies_over_a_new_building_s_Yes()
    {
        Enter();
        for (var step = 0; step < 4; step++) client.Stage.Pointer.Scroll(new Vector2(480, 320), new Vector2(0, -1));
        client.Advance(1);
        Buy("Bank", 420, 420);
        client.Advance(1);
        Assert.InRange(client.Find(Yes).ScreenPoint(1, 0).X, 0, client.Find("mainUI/shieldUI").ScreenPoint(0, 0).X);
    }

    /// <summary>There the view can't move any further.</summary>
    [Theory]
    [InlineData(960, 640)]
    [InlineData(1920, 1080)]
    [InlineData(1280, 1024)]
    [InlineData(1600, 700)]
    public void At_the_land_s_upper_right_corner_too_a_new_building_is_seen_and_Yes_and_No_can_be_pressed(int width, int height)
    {
        Enter();
        client.Stage.View.Resize(width, height);
        foreach (var scroll in new[] { 1, -1, -1 })
        {
            client.Stage.Pointer.Scroll(new Vector2(480, 320), new Vector2(0, scroll));
            client.Advance(1);
            var bank = Buy("Bank", 0, 0);
            bank.Position = client.UI.ctlBackLayer.keepOnLand(new Vector3(9999, 9999, 0), bank.Size);
            bank.Get<CtlBuildingAnimation>().bringIntoView();
            client.Advance(1.5);
            var corner = client.UI.buildingCamera.WorldToScreen(bank.Position + new Vector3(bank.Size / 2, 0)) + new Vector3(CtlBackLayer.Column, 0);
            Assert.True(corner.X < client.Stage.View.Width + 1 || corner.Y < client.Stage.View.Height + 1, $"{corner}");
            foreach (var isAway in new[] { true, false })
            {
                client.Game.d.db["battles"].Set(("matchBattling", isAway), ("matchBattlingUntil", isAway ? client.Game.d.serverTime + 60_000 : 0));
                client.Advance(0.3);
                Assert.Equal((null, null), (client.Find(Yes).OutOfReach, client.Find(No).OutOfReach));
                Assert.InRange(client.Find(Yes).ScreenPoint(1, 1).X, 0, client.Stage.View.Width);
                Assert.InRange(client.Find(Yes).ScreenPoint(1, 1).Y, 0, client.Find("mainUI/quitButton").ScreenPoint(0, 0).Y);
            }
            client.Click(No);
        }
    }

    [Fact]
    public void A_building_that_grows_for_long_tells_what_ends_that_until_he_has_seen_it()
    {
        Enter();
        var game = client.Game;
        game.d.db["playerInfo"].SetField("gem", 300);
        Grow(minutes: 5);
        Assert.False(client.Shows(Palace + "/finishPanel"));
        Grow(minutes: 30);
        var price = client.Text(Palace + "/finishPrice");
        client.Click(Palace + "/finishPanel");
        client.Advance(0.3);
        Assert.Equal((price, false), (client.Text("buildingPopupButtons/finishNowPrice"), client.Shows(Palace + "/finishPanel")));
        client.Click("buildingPopupButtons/buttonFinishNow");
        Assert.Equal(price, game.gemUsageInfo.Int("price").ToString());

        void Grow(int minutes)
        {
            game.bestBuilding("Palace").Set(("upgrading", true), ("upgradeUntil", game.d.serverTime + minutes * 60_000));
            client.Advance(0.5);
        }
    }

    [Fact]
    public void A_price_that_waits_for_its_Yes_comes_back_once_after_a_sudden_end()
    {
        Enter(folder.Path);
        var before = Material;
        Buy("Factory", 250, 60);
        Assert.True(Material < before);
        for (var start = 0; start < 2; start++)
        {
            client.Dispose();
            Enter(folder.Path);
            Assert.InRange(Material, before, before + 100);
        }
        Assert.Single(client.UI.buildingUIRoot.Children);
    }

    [Theory]
    [InlineData("mainUI/playerSign")]
    [InlineData("mainUI/shieldUI")]
    public void A_chosen_building_stays_chosen_behind_other_windows(string way)
    {
        Enter();
        client.Click(Palace);
        client.Click(way);
        Assert.NotNull(client.UI.activePopupUI);
        client.Press(Key.Escape);
        client.Click("buildingPopupButtons/buttonInfo");
        Assert.Equal("Palace", client.Text("buildingInfoUI/buildingName"));
    }

    [Fact]
    public void Whose_city_comes_anew_goes_on_with_its_new_buildings()
    {
        Enter();
        Buy("Bank", -190, 70);
        ComeAnew();
        client.Click(new Vector2(100, 100));
        Assert.True(client.Shows("shopBuildingUI"));
        client.UI.unsetPopupUI();

        client.Click(Palace);
        ComeAnew();
        Assert.False(client.Shows("buildingPopupButtons"));

        void ComeAnew()
        {
            client.Game.needReLogin = true;
            client.Until(() => !client.UI.initFinished, 30);
            client.Until(() => client.UI.initFinished && client.UI.sceneLoaded, 30);
            client.Advance(0.1);
        }
    }

    [Fact]
    public void The_server_learns_of_a_demolition_and_an_unknown_building_stays()
    {
        Enter();
        using var log = new LogLines();
        xDebug.allowLog = true;
        var (palace, sync) = (client.Find(Palace).Get<CtlBuildingAnimation>(), client.Game.sync);
        client.Until(() => !sync.refreshKeys.Contains("Buildings"), 60);
        palace.buildType = "Castle";
        palace.destroyBuildingTotally();
        Assert.True(client.Game.d.db["buildings"].HasField("1"));
        Assert.Contains("Unknow building type", log.Errors);

        palace.buildType = "Palace";
        palace.destroyBuildingTotally();
        Assert.Equal((false, 0), (client.Game.d.db["buildings"].HasField("1"), client.Game.d.db.Int("buildings", "palaceNr")));
        Assert.Contains("Buildings", sync.refreshKeys);
    }

    [Fact]
    public void A_press_opens_a_buildings_buttons_a_longer_one_moves_it()
    {
        Enter();
        var palace = client.Find(Palace);
        client.Click(Palace);
        Assert.True(client.Shows("buildingPopupButtons/buttonMove"));
        Assert.False(client.Shows("buildingPopupButtons/buttonTrain"));
        client.Click(new Vector2(100, 100));
        Assert.False(client.Shows("buildingPopupButtons"));

        Drag(palace, new Vector2(120, -40), hold: 1.1);
        Assert.False(client.Shows("buildingPopupButtons"));
        Assert.Equal(new Vector3(120, -40, 0), palace.Position);
        client.Click(No);
        Assert.Equal(Vector3.Zero, palace.Position);

        client.Click(Palace);
        client.Click("buildingPopupButtons/buttonMove");
        Drag(palace, new Vector2(-60, 20));
        client.Click(Yes);
        client.Advance(0.1);
        Assert.Equal((-60, 20), (client.Game.d.db.Int("buildings", "1", "x"), client.Game.d.db.Int("buildings", "1", "y")));
    }

    [Theory]
    [InlineData(820, 60)]
    [InlineData(-820, -60)]
    [InlineData(60, 470)]
    [InlineData(300, -470)]
    public void A_camp_bought_at_the_edge_of_the_land_stands_on_it_above_the_main_buttons_and_stays(float x, float y)
    {
        Enter(folder.Path);
        client.UI.buildingCamera.Object.LocalPosition = client.UI.buildingCamera.Object.LocalPosition with { X = x, Y = y };
        var camp = Buy("Camp", x, y);
        var place = camp.Position;
        Assert.Equal(place, client.UI.ctlBackLayer.keepOnLand(place, camp.Size));
        client.Find(Yes).Get<BtnYes>().OnPointerDown(null);
        client.Advance(1);
        // Pulled up as far as it goes, the land shows all of it.
        client.UI.cityCamera.Bring(new Vector2(place.X, -480), new Vector2(place.X, -480));
        client.Advance(2);
        Assert.True(camp.ScreenPoint(0.5f, 0).Y > 90);
        client.Dispose();
        Enter(folder.Path);
        Assert.Equal(place, client.Find("BuildingUICanvas/2").Position);
    }

    [Fact]
    public void A_grown_city_opens_in_full_view_and_names_what_has_room_or_is_pointed_at()
    {
        Enter();
        var buildings = client.Game.d.db["buildings"];
        Assert.Equal(1, client.UI.buildingCamera.Zoom);
        for (var id = 2; id <= 15; id++)
            buildings.SetField(id.ToString(), new XSONObject($$"""{"lv":{{id}},"type":"Camp","upgrading":false,"upgradeUntil":0,"x":{{(id >= 14 ? id * 110 - 1170 : id / 2 * 90 - 360)}},"y":{{(id >= 14 ? 0 : id % 2 == 0 ? 200 : -200)}},"z":0}"""));
        buildings.SetField("buildingCount", 15);
        client.UI.Run(client.UI.initScene());
        client.Until(() => client.UI.sceneLoaded, 5);
        client.Advance(0.5);
        foreach (var building in client.UI.buildingUIRoot.Children) Assert.True(client.UI.isInView(building.Position), building.Name);

        var camp = client.Find("BuildingUICanvas/7");
        var name = camp.Get<CtlBuildingAnimation>().buildingNameText;
        Assert.Equal("7", name.Instead);
        // There is room for one of two names: the first one stands.
        string[] neighbours = ["14", "15"];
        Assert.Equal(["Camp Lv. 14", "15"], neighbours.Select(id => client.Find("BuildingUICanvas/" + id).Get<CtlBuildingAnimation>().buildingNameText.Instead));
        client.Stage.Pointer.Move(camp.ScreenPoint(0.5f, 0.4f));
        client.Advance(0.1);
        Assert.Equal("Camp Lv. 7", name.Instead);
    }

    [Fact]
    public void The_land_is_pulled_and_neared_and_never_shows_its_edge()
    {
        Enter();
        var (palace, camera) = (client.Find(Palace), client.UI.buildingCamera);
        Drag(palace, new Vector2(-100, 50));
        Assert.Equal(Vector3.Zero, palace.Position);
        Assert.InRange(camera.Object.Position.X, 90, 260);
        Assert.False(client.Shows("buildingPopupButtons"));

        foreach (var steps in new[] { -40, 40, -40 })
        {
            client.Stage.Pointer.Scroll(new Vector2(900, 600), new Vector2(0, steps));
            client.Advance(1.5);
            Assert.InRange(camera.Zoom, 0.5f, 2);
            var (low, high) = (camera.ScreenToWorld(Vector3.Zero), camera.ScreenToWorld(new Vector3(camera.PixelWidth, camera.PixelHeight, 0)));
            Assert.True(low.X >= -841 && low.Y >= -481 && high.X <= 841 && high.Y <= 481, $"{low} to {high}");
        }
    }

    [Fact]
    public void The_land_glides_equally_far_whatever_mouse_and_display_do_and_a_press_stops_it()
    {
        Enter();
        var (stage, eye, ground) = (client.Stage, client.UI.buildingCamera.Object, new Vector2(600, 120));
        Vector2 Prepare()
        {
            eye.LocalPosition = eye.LocalPosition with { X = 0 };
            return ground;
        }

        Flick.GlidesAlike(stage, 109, -Vector2.UnitX, Prepare, () => eye.LocalPosition.X);

        Flick.Throw(stage, Prepare(), -Vector2.UnitX);
        client.Advance(0.1);
        stage.Pointer.Press(ground);
        var caught = eye.LocalPosition.X;
        client.Advance(0.5);
        stage.Pointer.Release(ground);
        Assert.Equal(caught, eye.LocalPosition.X);
    }

    [Fact]
    public void A_press_on_a_message_or_where_it_just_stood_opens_no_shop()
    {
        Enter();
        client.UI.toast("later", "red");
        client.Advance(0.2);
        var place = client.Find("toaster/toasterBack").ScreenPoint();
        client.Click(place);
        client.Until(() => !client.Shows("toaster"), 4);
        client.Click(place);
        Assert.False(client.Shows("shopBuildingUI"));
        client.Advance(0.5);
        client.Click(place);
        Assert.True(client.Shows("shopBuildingUI"));
    }

    [Fact]
    public void A_building_is_bought_where_the_ground_was_pressed_and_finished_for_gems()
    {
        Enter();
        client.Click(new Vector2(260, 404));
        client.Click("shopBuildingUI/btnBuild");
        client.Click(Yes);
        Assert.Equal(new Vector3(-220, 60, 0), client.Find("BuildingUICanvas/2").Position);
        client.Game.d.db["buildings"]["2"].SetField("upgradeUntil", client.Game.d.serverTime + 3_600_000);
        client.Game.d.db["playerInfo"].SetField("gem", 1000);
        client.Advance(0.1);
        client.Click("BuildingUICanvas/2");
        client.Click("buildingPopupButtons/buttonFinishNow");
        client.Click("gemUsageUI/buttonUseGem");
        client.Advance(0.1);
        Assert.Equal(1, client.Game.d.db.Int("buildings", "2", "lv"));
        Assert.InRange(client.Game.d.db.Long("playerInfo", "gem"), 1, 999);
    }

    /// <summary>As when the shop was opened by its button, without a press on the ground.</summary>
    [Fact]
    public void Buildings_look_for_room_by_themselves()
    {
        Enter();
        foreach (var type in new[] { "Bank", "Factory", "Treasury", "Warehouse", "Camp", "Barrack" })
        {
            Buy(type, 0, 0);
            client.Click(Yes);
            Assert.False(client.UI.moveLock);
        }
        Assert.Equal(7, client.Game.d.db.Int("buildings", "buildingCount"));
    }

    [Fact]
    public void A_building_answers_the_pointer_and_the_chosen_one_stands_out()
    {
        Enter();
        client.LoadCity();
        var (palace, bank) = (client.Find(Palace).Get<CtlBuildingAnimation>(), client.Find("BuildingUICanvas/2").Get<CtlBuildingAnimation>());
        client.Stage.Pointer.Move(palace.Object.ScreenPoint(0.5f, 0.4f));
        client.Advance(0.1);
        Assert.Equal((true, false, false), (palace.activeSprite.Lit, bank.activeSprite.Lit, palace.plot.Object.Active));

        client.Click(Palace);
        client.Advance(0.1);
        Assert.Equal((true, false), (palace.plot.Object.Active, bank.plot.Object.Active));
        Assert.Equal((true, true, true), (palace.namePanel.Get<Panel>().Alpha == 1, bank.namePanel.Get<Panel>().Alpha < 0.5f, bank.workCountdownText.Alpha < 0.5f));
        client.Click(new Vector2(100, 100));
        client.Advance(0.1);
        Assert.Equal((false, false, 1f), (palace.activeSprite.Lit, palace.plot.Object.Active, bank.namePanel.Get<Panel>().Alpha));
    }

    [Fact]
    public void What_a_bank_waits_for_fits_below_it_in_every_language_of_a_full_city()
    {
        Enter();
        client.LoadCity();
        var db = client.Game.d.db;
        db["buildings"].SetField("13", db["buildings"]["2"].deepClone().Set(("x", -400), ("y", 150)));
        db["buildings"].SetField("buildingCount", 13);
        client.UI.Run(client.UI.initScene());
        client.Until(() => client.UI.sceneLoaded, 10);
        db["playerInfo"]["money"].SetField("curPoints", db["playerInfo"].Long("money", "maxPoints"));
        db["buildings"]["2"].Set(("printing", true), ("harvestTime", 1), ("harvestMoney", 1000));
        var bank = client.Find("BuildingUICanvas/2").Get<CtlBuildingAnimation>();
        foreach (var language in Names.Languages)
        {
            client.Game.lng.init(language, client.Game);
            client.Until(() => bank.workCountdownText.Value == client.Game.lng.getText("TreasuryFull"), 2);
            Assert.False(bank.workCountdownText.Overflows, language);
            // Its neighbours have such words, too.
            Assert.InRange(bank.workPanel.Width, 0, bank.plot.Object.Width);
        }
    }

    [Fact]
    public void A_proposed_place_comes_into_view_with_its_buttons()
    {
        Enter();
        foreach (var (x, y) in new[] { (470, 60), (-470, 200), (330, 300), (0, -310) })
        {
            var building = Buy("Bank", x, y);
            client.Advance(1.5);
            foreach (var item in new[] { building, client.Find(Yes), client.Find(No) })
            {
                var (low, high) = (item.ScreenPoint(0, 0), item.ScreenPoint(1, 1));
                Assert.True(low.X >= 0 && low.Y >= 0 && high.X <= 960 && high.Y <= 590, $"{item.Name} lies at {low} to {high}");
            }
            client.Click(No);
        }
    }

    /// <summary>Else the names of the lower buildings lie below the main buttons.</summary>
    [Theory]
    [InlineData(Yes)]
    [InlineData(No)]
    public void The_view_returns_when_a_building_has_found_its_place(string answer)
    {
        Enter();
        var before = client.UI.buildingCamera.Object.Position;
        Buy("Bank", -300, 170);
        client.Advance(1.5);
        Assert.NotEqual(before, client.UI.buildingCamera.Object.Position);
        client.Click(answer);
        client.Advance(1.5);
        Assert.Equal(before, client.UI.buildingCamera.Object.Position);
    }

    /// <summary>Until the player chooses the view himself.</summary>
    [Fact]
    public void The_view_steps_back_when_the_city_outgrows_it()
    {
        Enter();
        Buy("Bank", -150, -230);
        client.Click(Yes);
        client.Advance(2);
        Assert.InRange(client.UI.buildingCamera.Zoom, 0.70f, 0.71f);
        var name = client.Find("BuildingUICanvas/2").Get<CtlBuildingAnimation>().namePanel;
        Assert.True(name.ScreenPoint(0, 0).Y > client.Find("mainUI/btnMsg").ScreenPoint(0, 1).Y);
    }

    [Fact]
    public void The_work_of_neighbours_can_be_read()
    {
        Enter();
        client.LoadCity();
        var db = client.Game.d.db;
        db["buildings"]["2"].Set(("printing", true), ("harvestTime", client.Game.d.serverTime + 9_000_000), ("harvestMoney", 1000));
        db["buildings"].SetField("3", db["buildings"]["2"].deepClone().Set(("x", db["buildings"].Int("2", "x") + 140)));
        client.UI.Run(client.UI.initScene());
        client.Until(() => client.UI.sceneLoaded, 10);
        client.Advance(1);
        var bars = new[] { "2", "3" }.Select(id => client.Find("BuildingUICanvas/" + id).Get<CtlBuildingAnimation>().workPanel).Where(static bar => bar.ActiveInScene).ToArray();
        Assert.Equal(2, bars.Length);
        Assert.True(bars[0].ScreenPoint(1, 0).X < bars[1].ScreenPoint(0, 0).X);
    }

    [Fact]
    public void A_finished_level_rises_from_the_roof_and_the_price_falls_from_its_counter()
    {
        Enter();
        client.Advance(0.1);
        var bank = Buy("Bank", -190, 70);
        Assert.Equal("-" + client.Game.d.db.Int("Buildings", "Bank", "lv1", "buildMaterial"), client.Text("mainUI/materialSpent/spent"));
        client.Click(Yes);
        client.Advance(0.1);
        // Of "0:2:60" the hundredths are small.
        Assert.Equal(3, client.Find("BuildingUICanvas/2/countdown").Get<Text>().Tail);
        client.Until(() => client.Game.d.db.Int("buildings", "2", "lv") == 1, 10);
        client.Advance(0.1);
        var effect = bank.GetInChildren<LevelReached>();
        Assert.Equal("Level 1!", effect.level.Value);
        client.Advance(3);
        Assert.True(effect.Object.Destroyed);
    }

    /// <summary>Long enough for all that the game looks at now and then. The palace's store is full: numbers that grow are new texts.</summary>
    [Fact]
    public void A_quiet_city_leaves_no_garbage()
    {
        Enter();
        client.Game.incTimeSand(1_000_000);
        client.Stage.Pointer.Move(client.Find(Palace).ScreenPoint(0.5f, 0.4f));
        client.Advance(6);
        Assert.Equal(0, Garbage.Of(() =>
        {
            for (var frame = 0; frame < 5.1 / Clock.FrameLength; frame++) client.Stage.Advance(Clock.FrameLength);
        }));
        // So does what the rules look at each second, and every five.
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
    public void A_real_time_arena_takes_the_citys_place_and_gives_it_back()
    {
        Enter();
        var ui = client.UI;
        (ui.enterRTSUAID, ui.enterRTSSignal) = ("nowhere", true);
        client.Advance(0.1);
        client.Until(() => !ui.waiting, 10);
        Assert.True(ui.BuildingUICanvas.ActiveInScene);

        client.Game.getRTSInitData();
        client.Until(() => client.Game.initRTSDataReceieved, 10);
        var world = ui.ctlRTSEntranceUI.arenaList.list.First(arena => arena.Text("arenaType") == "World").Text("uaid");
        (ui.enterRTSUAID, ui.enterRTSSignal) = (world, true);
        client.Advance(0.1);
        client.Until(() => !ui.waiting, 10);
        Assert.Equal(world, client.Game.activeUAID);
        Assert.Equal((true, false, false), (ui.RTSUI.Active, ui.BackUICanvas.Active, ui.cityScreens.Active));
        var sand = Sand();
        client.Advance(5);
        Assert.True(Sand() > sand, "The city doesn't work while the player looks at the map");

        ui.exitRTSSignal = true;
        client.Advance(0.1);
        client.Until(() => !ui.waiting, 10);
        Assert.Equal((false, true, true, true), (ui.RTSUI.Active, ui.BackUICanvas.Active, ui.cityScreens.Active, ui.allowPopup));

        long Sand() => client.Game.d.db.Long("playerInfo", "timeSand", "curPoints");
    }
}
