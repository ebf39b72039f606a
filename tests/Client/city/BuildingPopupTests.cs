/*
 * Opens the city's windows in a sample city and checks what they show and what their buttons do.
 * The tests change the player's records in the game's db directly, advance the client for a moment
 * so that the open window follows, and then read objects by their path. Open shows a window for
 * the first building of a type, and Sign reads the mark beside a requirement. Where a button acts
 * on the building itself, activeBuildingObj is set first, because no building was clicked.
 */
using System.Numerics;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class BuildingPopupTests : IDisposable
{
    private readonly TestClient client = TestClient.InCity();

    public BuildingPopupTests()
    {
        // Heartbeats are off: the server doesn't know the player's brotherhood, so its reply would remove him from it.
        client.Game.heartbeatInterval = float.MaxValue;
        client.LoadCity();
    }

    public void Dispose() => client.Dispose();

    private XSONObject Player => client.Game.d.db["playerInfo"];

    private void Open(SceneObject popup, string type)
    {
        // The id of a building is its place in the sample city, counted from 1: the palace is at
        // index 0 and has the id 1. An unknown type would give -1 and so the id 0, which belongs
        // to no building.
        client.UI.setPopupUI(popup, (1 + Array.FindIndex(SampleCity.Buildings, building => building.Type == type)).ToString());
        client.Advance(0.1);
    }

    private string Sign(string requirement) => client.Find($"buildingUpgradeUI/{requirement}/check").Get<Image>().SpriteName;

    [Fact]
    public void Closing_a_window_leads_back_to_the_window_from_which_it_was_opened()
    {
        client.UI.setPopupUI(client.UI.kingChestUI, "");
        client.Advance(0.5);
        client.Click("kingChestUI/shopButton");
        // The first window is hidden while the shop is open, but it is remembered. It was opened
        // directly itself, so closing it later leaves no window at all.
        Assert.False(client.Shows("kingChestUI"));
        client.Click("shopEntranceUI/closeButton");
        Assert.True(client.Shows("kingChestUI"));
        client.Click("kingChestUI/closeButton");
        Assert.Null(client.UI.activePopupUI);
    }

    [Fact]
    public void Whoever_begins_alchemy_reads_how_much_gold_it_will_earn_and_how_long_it_takes()
    {
        Player["money"].SetField("curPoints", 0);
        client.UI.activeBuildingObj = client.Find("BuildingUICanvas/2");
        client.UI.setPopupButtons("2");
        client.Advance(0.5);
        client.Click("buildingPopupButtons/buttonAlchemy");
        // The expected amount goes through the same formatting as the toast, so the test doesn't
        // depend on how numbers are written.
        var gold = client.UI.getNumberText(client.Game.d.db.Long("buildings", "2", "harvestMoney"));
        client.Until(() => client.UI.toastMsg.currentToast.Contains($"{gold} gold. It takes 4 h"), 10);
    }

    [Fact]
    public void The_upgrade_screen_of_the_palace_names_what_the_next_level_opens()
    {
        // At level 2, the notice must speak of level 3.
        client.Game.d.db["buildings"]["1"].SetField("lv", 2);
        Open(client.UI.buildingUpgradeUI, "Palace");
        Assert.StartsWith("New: Arena, Battle Map", client.Find("buildingUpgradeUI/upgradeNotice").Get<Text>().Instead);
    }

    /// <summary>If an upgrade needs a star for the soldiers or a higher level of the palace, one press leads to the right screen.</summary>
    [Fact]
    public void A_button_leads_to_what_is_missing_for_an_upgrade()
    {
        // With full stores and every civilization begun, only the soldiers' star is missing at
        // first.
        foreach (var resource in Names.Resources) Player[resource].Set(("curPoints", 9_000_000), ("maxPoints", 9_000_000));
        var buildings = client.Game.d.db["buildings"];
        var barrack = buildings[(1 + Array.FindIndex(SampleCity.Buildings, static building => building.Type == "Barrack")).ToString()];
        barrack.SetField("lv", 4);
        foreach (var soldiers in client.Game.d.db["units"].list) soldiers.SetField("star", 0);
        foreach (var civilization in client.Game.d.db["civilizations"].list) civilization.SetField("curStat", 1);
        Open(client.UI.buildingUpgradeUI, "Barrack");
        client.Click("buildingUpgradeUI/wayButton");
        Assert.Equal(client.UI.inventoryUI, client.UI.activePopupUI);
        client.Click("inventoryUI/closeButton");
        Assert.Equal(client.UI.buildingUpgradeUI, client.UI.activePopupUI);

        // The stars are still missing, but now the palace is too low as well, and the button leads
        // there first.
        buildings.SetField("palaceLv", 1);
        client.Advance(0.5);
        client.Click("buildingUpgradeUI/wayButton");
        // The upgrade screen stays the active window and only changes its building, so the window
        // alone would prove nothing.
        Assert.Equal((client.UI.buildingUpgradeUI, client.UI.palaceObj.Name), (client.UI.activePopupUI, client.UI.activeBuildingID));
    }

    [Fact]
    public void An_upgrade_begins_only_when_nothing_is_missing()
    {
        var camp = client.Game.d.db["buildings"]["6"];
        // The price is that of level 8, since the camp of the sample city has level 7.
        var price = client.Game.d.db.Long("Buildings", "Camp", "lv8", "buildMaterial");
        // One unit less than the price is the closest case that must still be refused.
        Player["material"].SetField("curPoints", price - 1);
        Open(client.UI.buildingUpgradeUI, "Camp");
        Assert.Equal(("button-no", "button-ok"), (Sign("requireMaterial"), Sign("requirePalace")));
        Assert.False(client.Shows("buildingUpgradeUI/upgradeButton"));
        Assert.False(client.Shows("buildingUpgradeUI/requireCivilization"));

        Player["material"].SetField("curPoints", price);
        client.Advance(0.3);
        Assert.Equal("button-ok", Sign("requireMaterial"));
        client.UI.activeBuildingObj = client.Find("BuildingUICanvas/6");
        client.Click("buildingUpgradeUI/upgradeButton");
        Assert.True(camp.Flag("upgrading"));
        // The player had exactly the price, so half of it or less shows that he paid. The range
        // doesn't demand that exactly nothing is left.
        Assert.InRange(Player.Long("material", "curPoints"), 0, price / 2);
        Assert.False(client.Shows("buildingUpgradeUI"));
    }

    /// <summary>The screen and the building check the same requirements. If they differed, a press on the button would do nothing.</summary>
    [Fact]
    public void In_every_building_a_press_on_the_upgrade_button_begins_the_upgrade()
    {
        var db = client.Game.d.db;
        // From here to the palace's level, everything but the material is set high enough for all
        // types, so in the loop the material alone decides.
        Player.SetField("prestige", 200 * 50 * 50);
        Player["material"].SetField("maxPoints", 1_000_000_000);
        foreach (var civilization in db["civilizations"].list) civilization.SetField("curStat", 1);
        foreach (var soldiers in db["units"].list) soldiers.SetField("star", 5);
        db["buildings"].SetField("palaceLv", 10);
        for (var at = 0; at < SampleCity.Buildings.Length; at++)
        {
            var (type, record) = (SampleCity.Buildings[at].Type, db["buildings"][(at + 1).ToString()]);
            Open(client.UI.buildingUpgradeUI, type);
            // The price is taken from the screen, for example "12,000" as 12000. The press at the
            // end then shows that the building asks for no more than the screen says.
            var price = long.Parse(client.UI.getActiveBuildingUpgradeMaterial().Replace(",", ""));
            Player["material"].SetField("curPoints", price - 1);
            client.Advance(0.3);
            Assert.False(client.Shows("buildingUpgradeUI/upgradeButton"), type);
            // The record must start as not upgrading, so that only the press can make the last
            // check succeed.
            record.SetField("upgrading", false);

            Player["material"].SetField("curPoints", price);
            client.Advance(0.3);
            Assert.True(client.Shows("buildingUpgradeUI/upgradeButton"), type);
            client.UI.activeBuildingObj = client.Find("BuildingUICanvas/" + (at + 1));
            client.Click("buildingUpgradeUI/upgradeButton");
            Assert.True(record.Flag("upgrading"), type);
        }
    }

    [Theory]
    [InlineData("Palace", "requireMaterial requirePrestige")]
    [InlineData("Factory", "requireMaterial requirePalace requireCivilization")]
    [InlineData("Treasury", "requireMaterial requirePalace")]
    [InlineData("Barrack", "requireMaterial requirePalace requireCivilization requireUnitStar")]
    public void Each_type_of_building_has_its_own_requirements_for_an_upgrade(string type, string shown)
    {
        Open(client.UI.buildingUpgradeUI, type);
        string[] all = ["requireMaterial", "requirePrestige", "requirePalace", "requireCivilization", "requireUnitStar"];
        // The order counts, too: the expected names must stand in the same order as in the list
        // above.
        Assert.Equal(shown.Split(' '), all.Where(row => client.Shows("buildingUpgradeUI/" + row)));
    }

    [Theory]
    [InlineData("Palace", "resourceInfoUI resourceProductionUI resourceStorageUI")]
    [InlineData("Bank", "resourceInfoUI resourceProductionUI bankPrintUI")]
    [InlineData("Warehouse", "resourceInfoUI resourceStorageUI")]
    [InlineData("Camp", "militaryInfoUI campPopulationUI broArmyItem")]
    [InlineData("BlackSuite", "spyInfoUI")]
    [InlineData("Intelligence", "intelligenceInfoUI")]
    [InlineData("Cemetery", "")]
    public void Each_type_of_building_shows_only_the_rows_that_apply_to_it(string type, string shown)
    {
        Open(client.UI.buildingInfoUI, type);
        string[] all = ["resourceInfoUI", "resourceProductionUI", "resourceStorageUI", "bankPrintUI", "councilBuffUI", "militaryInfoUI", "campPopulationUI", "broArmyItem", "spyInfoUI", "intelligenceInfoUI", "brotherhoodInfoUI"];
        // Splitting an empty text gives one empty entry. Without the option, the cemetery would be
        // expected to show a row without a name.
        Assert.Equal(shown.Split(' ', StringSplitOptions.RemoveEmptyEntries), all.Where(row => client.Shows("buildingInfoUI/" + row)));
    }

    [Fact]
    public void The_upgrade_screen_lists_what_the_next_level_raises()
    {
        Open(client.UI.buildingUpgradeUI, "Palace");
        var gains = client.UI.getActiveBuildingGains();
        // The sample palace has level 5, so its gains are the differences between levels 5 and 6.
        var (now, next) = (Hourly("lv5"), Hourly("lv6"));
        Assert.Contains(new Gain("Production", client.UI.getNumberText(now), "+" + client.UI.getNumberText(next - now)), gains);
        // The palace allows three banks now and four at the next level.
        Assert.Contains(new Gain("Bank", "3", "+1"), gains);
        // The palace's level doesn't limit attacks: stamina does.
        Assert.DoesNotContain(gains, gain => gain.Name.Contains("ttack"));
        // A type whose limit stays the same at the next level gets no row.
        Assert.DoesNotContain(gains, gain => gain.Name == "Barrack");
        // There must be one visible row for each gain, with no empty or leftover rows below them.
        Assert.Equal(gains.Count, client.Find("buildingUpgradeUI/gains").Children.Count(row => row.Active));

        // The table holds the production of one second, and the screen shows that of an hour.
        int Hourly(string level) => 3600 * client.Game.d.db.Int("Buildings", "Palace", level, "auto");
    }

    [Fact]
    public void Spies_are_counted_and_their_march_is_timed()
    {
        var ui = client.UI;
        // 24 of 40 spies are 0.6. While nobody marches, the bar of the march is full.
        Assert.Equal(("24/40", 0.6f, 1f), (ui.getCurrentSpyPopulationDesc(), ui.getCurrentSpyPopulationPercent(), ui.getSpyMarchPercent()));
        var house = client.Game.d.db["buildings"]["9"];
        house.SetField("marching", true);
        // Times are in milliseconds, so two hours are left. A march takes four hours without a
        // bonus, so half of it is done.
        house.SetField("marchUntil", client.Game.d.serverTime + 7_200_000);
        Assert.Equal(0.5f, ui.getSpyMarchPercent());
        Assert.EndsWith(" 2:0:0", ui.getSpyMarchCountdown());
    }

    [Fact]
    public void Progress_bars_begin_empty_even_when_a_bonus_shortens_the_work()
    {
        var (game, ui) = (client.Game, client.UI);
        game.d.db["playerInfo"]["policyBuff"].Set(("evolveTimeBuff", 25), ("spyMarchTimeBuff", 25), ("alchemyTimeBuff", 25), ("resourceBuildingTimeBuff", 25));
        var house = ui.spyHouse;
        // The work ends exactly one shortened duration from now, so it has only just begun. A bar
        // that measured against the full duration would not begin at 0.
        game.d.db["buildings"]["9"].Set(("marching", true), ("marchUntil", game.d.serverTime + house.getMarchSeconds() * 1000));
        var terms = new CivilizationTerms(game, 7);
        game.d.db["civilizations"]["civilization7"].Set(("upgrading", true), ("upgradeUntil", game.d.serverTime + terms.seconds * 1000));
        // Makes sure that the bonuses really shorten the work, because otherwise bars at 0 would
        // prove nothing.
        Assert.True(house.getMarchSeconds() < 4 * 60 * 60 && terms.seconds < game.d.db["Civilizations"]["civilization7"].Int("time"));
        Assert.Equal((0f, 0f), (ui.getSpyMarchPercent(), ui.getCivilizationProcessByID("7")));

        var bank = game.d.db["buildings"].keys.First(id => ui.getBuildingNameByBID(id) == ui.getBuildingNameByType("Bank"));
        var work = new UpgradeTerms(game, "Bank", ui.getBuildingLvNumberByBID(bank) + 1).seconds;
        // The bonus of 25 cuts printing from four hours to three. Measured against four hours, the
        // bar would begin at a quarter.
        game.d.db["buildings"][bank].Set(("printing", true), ("harvestTime", game.d.serverTime + 3 * 3_600_000), ("upgrading", true), ("upgradeUntil", game.d.serverTime + work * 1000));
        Assert.Equal((0f, 0f), (ui.getBankPrintProcess(bank), ui.getBuildingUpgradeProcessByBID(bank)));
    }

    [Fact]
    public void The_ministrys_screen_shows_the_players_brotherhood_if_he_has_one()
    {
        Open(client.UI.buildingInfoUI, "ForeignMinistry");
        Assert.Equal("Keepers of the Lantern", client.Text("buildingInfoUI/broName"));
        // The brotherhood is taken away while the window is open, so the window has to follow
        // without being opened again.
        client.Game.d.db["interact"].SetField("ubid", "");
        client.Advance(0.3);
        Assert.True(client.Shows("buildingInfoUI/noBro"));
        Assert.False(client.Shows("buildingInfoUI/inBro"));

        client.Press(Key.Escape);
        Assert.Null(client.UI.activePopupUI);
        Assert.False(client.Shows("buildingInfoUI"));
    }

    [Fact]
    public void The_shop_sells_a_building_only_if_the_palace_allows_it_and_the_player_can_pay_for_it()
    {
        var price = client.Game.d.db.Long("Buildings", "Bank", "lv1", "buildMaterial");
        Player["material"].SetField("curPoints", price - 1);
        client.UI.setPopupUI(client.Find("shopBuildingUI"), "");
        client.Advance(0.1);
        // The player has one bank of the three that his palace allows.
        Assert.Equal("1/3", client.Text("shopBuildingUI/Bank/buildingLimit"));
        Assert.False(client.Find("shopBuildingUI/Bank/btnBuild").Get<Button>().Interactable);
        // The list begins with the buildings that the player can build at the moment.
        Assert.Equal(["Treasury", "Warehouse", "Bank", "Factory"], client.Find("shopBuildingUI/Bank").Parent.Children.Select(item => item.Name));

        Player["material"].SetField("curPoints", 1_000_000);
        // From here on, material is no obstacle. Three camps are all that this palace allows, so
        // the shop must name the level that allows another.
        client.Game.d.db["buildings"].SetField("campNr", 3);
        client.Advance(0.3);
        Assert.False(client.Find("shopBuildingUI/Barrack/btnBuild").Get<Button>().Interactable);
        Assert.False(client.Find("shopBuildingUI/Camp/btnBuild").Get<Button>().Interactable);
        Assert.Contains("Palace Lv. 6", client.Text("shopBuildingUI/Camp/requirePalace/needed"));
        client.Click("shopBuildingUI/Bank/btnBuild");
        Assert.False(client.Shows("shopBuildingUI"));
        Assert.True(client.UI.moveLock);
    }

    [Fact]
    public void The_shop_shows_no_lock_on_a_type_of_building_that_the_player_already_has()
    {
        // Neither type can be built now, but the player has a camp and no black suite, so only the
        // latter gets a lock.
        client.Game.d.db["buildings"].Set(("palaceLv", 1), ("blackSuiteNr", 0), ("campNr", 1));
        client.UI.setPopupUI(client.Find("shopBuildingUI"), "");
        client.Advance(0.1);
        Assert.Equal((true, false), (client.Shows("shopBuildingUI/BlackSuite/lock"), client.Shows("shopBuildingUI/Camp/lock")));
        client.Game.d.db["buildings"].SetField("palaceLv", 9);
        client.Advance(0.3);
        Assert.False(client.Shows("shopBuildingUI/BlackSuite/lock"));
    }

    /// <summary>Once everything is built, the shop has nothing more for the player.</summary>
    [Fact]
    public void A_press_on_the_land_opens_the_shop_until_everything_is_built()
    {
        // This point must lie on free land in the sample city, because a click on a building or a
        // button would do something else.
        var ground = new Vector2(700, 480);
        // The second click of a double click must not buy anything.
        for (var click = 0; click < 2; click++) client.Click(ground);
        Assert.True(client.Shows("shopBuildingUI"));
        // The shop has to be closed first, or the last check would find it still open from before.
        client.Press(Key.Escape);

        var buildings = client.Game.d.db["buildings"];
        buildings.SetField("palaceLv", 10);
        // The limits depend on the palace's level, which is therefore set first. A type with a
        // limit of 0 still gets a count of 1.
        foreach (var type in UIEngine.BuildingTypes) buildings.SetField(Building.counter(type, "Nr"), Math.Max(1, new BuildTerms(client.Game, type).limit));
        client.Click(ground);
        Assert.False(client.Shows("shopBuildingUI"));
    }

    [Fact]
    public void A_help_button_closes_the_open_popup_and_opens_the_right_page_of_the_help()
    {
        // Some other popup must be open, so that the test can see it close.
        client.UI.setPopupUI(client.UI.barrackTrainUI, "");
        var part = new SceneObject(client.Stage, "help", client.UI.guideUI);
        // The button is built by hand with two containers, one for the tabs and one for the pages.
        // Each shows one child at a time, and the jump has to choose the right child in both.
        var (tabs, pages, jump) = (part.Add<CtlMutexContainer>(), new SceneObject(client.Stage, "pages", part).Add<CtlMutexContainer>(), new SceneObject(client.Stage, "jump", part).Add<CtlInfoJump>());
        (jump.mutexContainer, jump.MainContainer, jump.jumpTab, jump.jumpUI) = (tabs, pages, new SceneObject(client.Stage, "tab", part), new SceneObject(client.Stage, "page", part));
        // The handler is called directly and without event data, so it must work without them.
        jump.OnPointerDown(null);
        Assert.Equal((jump.jumpTab, jump.jumpUI), (tabs.activeChild, pages.activeChild));
        Assert.Equal((true, false), (client.Shows("guideUI"), client.Shows("barrackTrainUI")));
    }
}
