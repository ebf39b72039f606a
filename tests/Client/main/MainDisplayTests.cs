/*
 * Puts a city's database into a chosen state, lets the client's time run, and reads what the main
 * screen shows or where a click leads. Advance lets a fixed time pass, while Until waits for a
 * condition and takes a limit in seconds for changes whose moment isn't fixed. The tests about the
 * banner first settle the guide's tasks and the daily reward, because these compete with quests,
 * soldiers and stores for the same title. They then change one value at a time, so that a new
 * title can be traced to it. The client belongs to one test and is disposed after it.
 */
using System.Numerics;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// The signs and buttons that are shown over the city, among them the guide's banner, which names what the player should do next. "task13" is the daily
/// reward: where a test sets its "assigned" to 0, the player has already claimed it.
/// </summary>
[Collection(ClientTrees.Name)]
public class MainDisplayTests : IDisposable
{
    private readonly TestClient client = TestClient.InCity();

    public void Dispose() => client.Dispose();

    [Fact]
    public void The_display_follows_the_players_database()
    {
        var player = client.Game.d.db["playerInfo"];
        player["money"].SetField("curPoints", 48250);
        client.Advance(0.2);
        Assert.Equal(("48,250", player["username"].str), (client.Text("mainUI/moneyNumber"), client.Text("mainUI/playerName")));
        Assert.True(client.Shows("mainUI/bindContainer"));

        player.SetField("isAuto", false);
        client.Advance(0.1);
        Assert.False(client.Shows("mainUI/bindContainer"));
    }

    [Theory]
    [InlineData("mainUI/moneyIcon", "Gold: hold for details")]
    [InlineData("mainUI/nationIcon", "United States")]
    [InlineData("mainUI/electionUISign", "Until the next council is elected")]
    [InlineData("mainUI/btnMsg/(Button)", "")] // has a title
    public void A_sign_without_words_shows_its_name_when_the_mouse_rests_on_it(string path, string name)
    {
        client.Hover(path);
        client.Advance(0.6);
        var tip = client.Find("tips").GetInChildren<Text>();
        // A missing tip and a hidden one both count as an empty text, which is what the button
        // with a title expects.
        Assert.Equal(name, tip is { Object.ActiveInScene: true } ? tip.Value : "");
    }

    /// <summary>No other device can reach the game's own server.</summary>
    [Theory]
    [InlineData("", "You keep your city, and everybody sees your name.")]
    [InlineData("war.example.org:4311", "You keep your city, and with a name you can play it on any device.")]
    public void A_guest_reads_what_a_name_is_good_for_on_this_server(string server, string reason)
    {
        // An empty server leaves the options as they are, which is the case of the game's own
        // server. Otherwise the address is set and the mark of the own server is removed.
        if (server != "")
        {
            client.Platform.Options["server"] = server;
            client.Platform.Options.Remove("ownServer");
            // The tuple is assigned from left to right, so the button goes off and then on again.
            // It thereby becomes active anew after the options have changed.
            var button = client.Find("mainUI/btnBind");
            (button.Active, button.Active) = (false, true);
        }
        client.Hover("mainUI/btnBind");
        client.Advance(0.6);
        Assert.Equal(reason, client.Find("tips").GetInChildren<Text>().Value);
        client.Click("mainUI/btnBind");
        client.Until(() => client.Shows("registerUI"), 30);
        Assert.Equal(reason, client.Text("registerUI/title"));
    }

    [Fact]
    public void The_shop_takes_the_place_of_the_main_buttons()
    {
        client.Click("mainUI/shopButton");
        Assert.Equal((true, false), (client.Shows("shopBuildingUI"), client.Shows("mainUI/shopButton")));
        // Escape must undo the whole exchange: the shop goes and the main buttons come back.
        client.Press(Key.Escape);
        Assert.Equal((false, true), (client.Shows("shopBuildingUI"), client.Shows("mainUI/shopButton")));
    }

    [Theory]
    [InlineData("playerSign", "guideUI/playerLvPage")]
    [InlineData("honorStageTitle", "rankUI")]
    public void A_click_on_the_players_level_or_honor_opens_the_screen_about_it(string sign, string screen)
    {
        client.Click("mainUI/" + sign);
        Assert.True(client.Shows(screen));
    }

    [Fact]
    public void A_counter_shows_details_while_it_is_held_but_not_while_a_popup_is_open()
    {
        // The place is measured once, while the counter can be seen, and used again for the press
        // under the popup, when the main buttons are hidden.
        var middle = client.Find("mainUI/materialNumber").ScreenPoint();
        client.Stage.Pointer.Press(middle);
        client.Advance(0.1);
        Assert.Equal((true, client.UI.getCurrentMaterialDetail()), (client.Shows("mainUI/materialDetail"), client.Text("mainUI/materialDetail/resourceNumber")));
        client.Stage.Pointer.Release(middle);
        client.Advance(0.1);
        Assert.False(client.Shows("mainUI/materialDetail"));

        client.UI.setPopupUI(client.UI.infoPopup, "");
        client.Advance(0.1);
        Assert.False(client.Shows("mainUI/uiButtons"));
        client.Stage.Pointer.Press(middle);
        client.Advance(0.1);
        Assert.False(client.Shows("mainUI/materialDetail"));
    }

    [Fact]
    public void The_gem_counter_opens_the_shop_unless_a_pinch_begins_on_it()
    {
        // The first finger goes down and up on the counter without moving, which would be a click
        // if it were alone. The second finger lands 200 away and moves to 300 before the first is
        // lifted, so the two make a pinch and the shop must stay closed. The single click at the
        // end shows that the counter still works afterwards.
        var (pointer, counter) = (client.Stage.Pointer, client.Find("mainUI/gemCounter").ScreenPoint());
        pointer.Press(counter, 1);
        pointer.Press(counter - new Vector2(0, 200), 2);
        pointer.Move(counter - new Vector2(0, 300), 2);
        pointer.Release(counter, 1);
        pointer.Release(counter - new Vector2(0, 300), 2);
        Assert.False(client.Shows("shopEntranceUI"));
        client.Click("mainUI/gemCounter");
        Assert.True(client.Shows("shopEntranceUI"));
    }

    [Fact]
    public void The_guide_names_the_next_task_and_leads_to_it()
    {
        var buildings = client.Game.d.db["buildings"];
        client.Until(() => client.Shows("mainUI/guideUI"), 5);
        Assert.Equal("Build a camp", client.Text("mainUI/guideTitle"));
        Lead();
        Assert.True(client.Shows("shopBuildingUI"));
        client.Press(Key.Escape);

        // The camp is only written into the database, not built on the map. The guide moves on to
        // "task2" because Build also has the quests updated.
        Build(1, "camp");
        client.Until(() => client.Game.getAvaiableGuideTask() == "task2", 5);
        Lead();
        client.Click("shopBuildingUI/Barrack/btnBuild");
        // The barrack is really placed and confirmed, but the test doesn't wait for it: "task2"
        // and "task3" are finished directly below.
        client.Click("temp/TempYes");

        client.Game.finishTask("task2");
        client.Game.finishTask("task3");
        // Nothing but opening and closing the mission screen happens between the two passes, so
        // having seen it is enough for the guide to go on to the daily tasks. The 1.2 seconds give
        // the banner time to change.
        foreach (var screen in new[] { "missionUI", "dailyTaskUI" })
        {
            client.Advance(1.2);
            client.Click("mainUI/guideUI");
            Assert.True(client.Shows(screen));
            client.Press(Key.Escape);
        }
        // With one of each of these buildings the guide reaches "task11", whose click opens the
        // window for upgrading a building instead of the shop.
        Build(1, "bank", "factory", "warehouse", "treasury", "evolutionLab");
        client.Until(() => client.Game.getAvaiableGuideTask() == "task11", 5);
        client.Advance(0.2);
        client.Click("mainUI/guideUI");
        Assert.True(client.Shows("buildingUpgradeUI"));
        client.Press(Key.Escape);

        // After that, the banner names the daily reward, and a quest is suggested below it. When that quest is done, another one takes its place.
        buildings.SetField("palaceLv", 9);
        Build(2, "camp");
        client.Until(() => client.Text("mainUI/guideTitle") == "Claim your daily reward", 5);
        client.Until(() => client.Shows("mainUI/questHint"), 15);
        // The suggested quest isn't fixed, so its key is remembered and the test waits for any
        // other key after finishing it.
        var hint = client.UI.ctlNormal.questKey;
        client.Game.finishTask(hint);
        client.Until(() => client.UI.ctlNormal.questKey != hint, 1);

        // During the guide's early tasks, a click on the banner makes a hand point at the next step, and another click takes the player there.
        void Lead()
        {
            client.Advance(0.2);
            client.Click("mainUI/guideUI");
            // The second click is made only if the first one opened no screen.
            if (client.UI.activePopupUI is null) client.Click("mainUI/guideUI");
        }

        void Build(int count, params string[] types)
        {
            // The count is the new total and not an addition: after Build(1, "camp"), Build(2,
            // "camp") leaves two camps, not three. The quests are updated once, after all types
            // are written.
            foreach (var type in types) buildings.SetField(type + "Nr", count);
            client.Game.updateQuests();
        }
    }

    /// <summary>The banner must not tell the player to upgrade the palace while an upgrade is already under way.</summary>
    [Fact]
    public void While_the_guide_waits_for_the_palace_the_banner_leads_to_a_quest()
    {
        var (db, display) = (client.Game.d.db, client.UI.ctlNormal);
        foreach (var key in Quorvel.Client.Task.Guide) db["tasks"][key].Set(("assigned", 1), ("done", 1));
        // The palace task is reopened after the loop, so that no pass of the loop can mark it as
        // done again.
        db["tasks"][Quorvel.Client.Task.LargerPalace].SetField("done", 0);
        // The upgrade ends 60,000 after the server's present time, so it is still under way during
        // the few seconds in which this test waits.
        client.Game.bestBuilding("Palace").Set(("upgrading", true), ("upgradeUntil", client.Game.d.serverTime + 60_000));
        client.Until(() => display.questKey is not (null or ""), 5);
        Assert.NotEqual(Quorvel.Client.Task.LargerPalace, display.questKey);
        Assert.Equal(client.Game.lng.getText(display.questKey + "Name"), client.Text("mainUI/guideTitle"));
        client.Click("mainUI/guideUI");
        client.Until(() => client.UI.activePopupUI is not null, 1);
    }

    /// <summary>While the player can pay for a larger palace, the banner names no quest, because a quest might cost what he has saved for the palace.</summary>
    [Fact]
    public void After_the_guide_the_banner_names_the_palace_as_soon_as_it_can_grow()
    {
        var db = client.Game.d.db;
        foreach (var key in Quorvel.Client.Task.Guide) db["tasks"][key].Set(("assigned", 1), ("done", 1));
        // The daily reward is out of the way, so it can't take the banner's place.
        db["tasks"]["task13"].SetField("assigned", 0);
        db["playerInfo"].SetField("prestige", 1_000_000);
        // The store's limit is raised together with its content, because a price above the limit
        // could never be saved up.
        db["playerInfo"]["material"].Set(("curPoints", 90_000_000), ("maxPoints", 90_000_000));
        client.Until(() => client.Text("mainUI/guideTitle") == "Upgrade Palace", 5);
        client.Click("mainUI/guideUI");
        Assert.Equal("Upgrade Palace", client.Text("buildingUpgradeUI/title"));
        client.Click("buildingUpgradeUI/upgradeButton");
        // The title has to go once the upgrade has begun, although the player may still have
        // plenty of material.
        client.Until(() => client.Text("mainUI/guideTitle") != "Upgrade Palace", 5);
    }

    [Fact]
    public void No_quest_is_suggested_that_costs_what_the_player_is_saving_for_the_palace()
    {
        var (game, material) = (client.Game, client.Game.d.db["playerInfo"]["material"]);
        game.d.db["playerInfo"].SetField("prestigeLv", 50);
        // This is the price of the level after the present one. If it were 1000, the player would
        // first have 499 with room for 2000, then 501, and at last still 501 but room for only
        // 999. The first step allows the quest, the second forbids it and the third allows it
        // again.
        var price = new UpgradeTerms(game, "Palace", game.bestBuilding("Palace").Int("lv") + 1).price;
        // A player counts as saving for the palace as soon as he has half of its price.
        material.Set(("maxPoints", 2 * price), ("curPoints", price / 2 - 1));
        // Keys without quest information give null and are passed over. First throws if no
        // building quest can be done, so the test can't go on without a quest that the later steps
        // may block.
        var quest = game.d.db["tasks"].keys.First(key => game.getQuestInfo(key)?.Text("category") == "buildings" && new QuestTerms(game, key).canBeDone);
        material.SetField("curPoints", price / 2 + 1);
        Assert.False(new QuestTerms(game, quest).canBeDone);
        // If the player's warehouses are too small for the price, he can't save for the palace anyway.
        material.SetField("maxPoints", price - 1);
        Assert.True(new QuestTerms(game, quest).canBeDone);
    }

    /// <summary>Quests lead to battles, and half an army would lose them.</summary>
    [Fact]
    public void After_the_guide_the_banner_asks_for_soldiers_if_the_camps_are_half_empty_and_the_player_can_fill_them()
    {
        var db = client.Game.d.db;
        foreach (var key in Quorvel.Client.Task.Guide) db["tasks"][key].Set(("assigned", 1), ("done", 1));
        db["tasks"]["task13"].SetField("assigned", 0);
        var player = db["playerInfo"];
        // 49 of 100 places are taken, just under half, and the own soldiers below are set to the
        // same number so that both records agree.
        player.Set(("maxPopulation", 100), ("currentPopulation", 49));
        db["units"]["lightInfantry"].Set(("own", 49), ("price", 100), ("trainTime", 30));
        player["money"].SetField("curPoints", 100);
        // The banner must have come to the end of the guide before its title says anything about
        // soldiers.
        client.Until(() => client.UI.ctlNormal.taskKey == "task13", 5);
        client.Advance(0.3);
        Assert.NotEqual("Train soldiers", client.Text("mainUI/guideTitle"));
        // 51 places are free and a soldier costs 100, so 5100 gold pays for exactly the missing
        // ones. The 100 gold from before would have paid for one.
        player["money"].SetField("curPoints", 5100);
        client.Advance(0.3);
        Assert.Equal("Train soldiers", client.Text("mainUI/guideTitle"));
        // The gold stays at 5100, so it is the population alone, now just over half, that ends the
        // request.
        player.SetField("currentPopulation", 51);
        client.Advance(0.3);
        Assert.NotEqual("Train soldiers", client.Text("mainUI/guideTitle"));
    }

    /// <summary>Without gold and a bank, or without material and a factory, he could wait forever.</summary>
    [Fact]
    public void A_newcomer_who_has_wasted_everything_is_led_to_the_shop_and_to_a_bank_before_he_is_asked_for_soldiers()
    {
        var (tasks, player) = (client.Game.d.db["tasks"], client.Game.d.db["playerInfo"]);
        tasks["task1"].Set(("assigned", 1), ("done", 1));
        tasks["task2"].SetField("assigned", 1);
        client.Game.d.db["units"]["lightInfantry"].SetField("price", 100);
        // 99 gold is one short of the price of a soldier. With no material and no gems either,
        // nothing can be bought, and the banner falls back on the daily tasks.
        player["money"].SetField("curPoints", 99);
        player["material"].Set(("curPoints", 0), ("maxPoints", 20_000));
        player.SetField("gem", 0);
        client.Until(() => client.Text("mainUI/guideTitle") == "See what today brings", 5);
        client.Click("mainUI/guideUI");
        Assert.True(client.Shows("dailyTaskUI"));
        client.Press(Key.Escape);

        // Gems are the first means the player gets back, so the banner now names what they can
        // buy: the material that a bank needs.
        player.SetField("gem", 100);
        client.Until(() => client.Text("mainUI/guideTitle") == "Material\nRefill", 5);
        client.Click("mainUI/guideUI");
        client.Advance(0.5);
        // The icon is clicked by its place on the screen, after half a second in which the shop
        // can open.
        client.Click(client.Find("shopEntranceUI/materialSmall/itemIcon").ScreenPoint());
        client.Advance(1);
        client.Click("gemUsageUI/buttonUseGem");
        client.Press(Key.Escape);

        client.Until(() => client.Text("mainUI/guideTitle") == "Build a bank", 5);
        client.Click("mainUI/guideUI");
        // Here the banner's click goes straight to placing the bank, so the next click already
        // confirms the place, without a choice in the shop.
        client.Click("temp/TempYes");
        // The test itself never raises the gold. The request for soldiers comes back because the
        // way to more gold is now open.
        client.Until(() => client.Text("mainUI/guideTitle") == "Train soldiers", 5);
    }

    /// <summary>While a store is full, everything that the player earns or wins for it is lost.</summary>
    [Fact]
    public void After_the_guide_the_banner_asks_for_a_larger_store_as_soon_as_the_player_can_pay_for_it()
    {
        var (game, player) = (client.Game, client.Game.d.db["playerInfo"]);
        foreach (var key in Quorvel.Client.Task.Guide) game.d.db["tasks"][key].Set(("assigned", 1), ("done", 1));
        game.d.db["tasks"]["task13"].SetField("assigned", 0);
        // The gold store is full from the start, but without material the player can't pay for a
        // larger one, so the banner must not mention it yet.
        player["money"].Set(("curPoints", 1000), ("maxPoints", 1000));
        player["material"].SetField("curPoints", 0);
        client.Until(() => client.UI.ctlNormal.taskKey == "task13", 5);
        client.Advance(0.3);
        Assert.DoesNotContain("full", client.Text("mainUI/guideTitle"));
        // The material is exactly the price of a treasury. Its limit is one below the price of the
        // palace's second level, so the player doesn't count as saving for the palace, which would
        // otherwise forbid spending it.
        player["material"].Set(("curPoints", new BuildTerms(game, "Treasury").price), ("maxPoints", new UpgradeTerms(game, "Palace", 2).price - 1));
        client.Advance(0.3);
        Assert.Equal("Treasury full\nEnlarge", client.Text("mainUI/guideTitle"));
        client.Click("mainUI/guideUI");
        Assert.True(client.Shows("shopBuildingUI"));
    }

    [Fact]
    public void After_the_daily_reward_is_claimed_the_banner_names_a_quest()
    {
        client.Until(() => client.Shows("mainUI/guideUI"), 5);
        var tasks = client.Game.d.db["tasks"];
        tasks["task13"].SetField("assigned", 0);
        // All tasks are taken back first, and the few that matter are assigned afterwards. In the
        // other order the loop would undo them. Entries that aren't objects have no "assigned" and
        // are skipped.
        for (var at = 0; at < tasks.Count; at++)
            if (tasks[at].IsObject) tasks[at].SetField("assigned", 0);
        tasks["task601"].Set(("assigned", 1), ("done", 0), ("rewarded", 0));
        // This covers "task1" to "task12", all done, so that "task601" is the one quest left to
        // name.
        for (var at = 1; at <= 12; at++) tasks["task" + at].Set(("assigned", 1), ("done", 1), ("rewarded", 0));
        client.Advance(1);
        Assert.Equal(client.Game.lng.getText(client.UI.ctlNormal.questKey + "Name"), client.Text("mainUI/guideTitle"));
        Assert.Equal("task601", client.UI.ctlNormal.questKey);
        client.Click("mainUI/guideUI");
        Assert.True(client.Shows("broInitUI"));
    }

    /// <summary>The guide waits for his first battle, and would name nothing else for weeks.</summary>
    [Fact]
    public void A_player_who_raises_his_palace_without_a_battle_reads_on_the_banner_what_else_he_can_do()
    {
        var (tasks, player) = (client.Game.d.db["tasks"], client.Game.d.db["playerInfo"]);
        for (var at = 0; at < tasks.Count; at++)
            if (tasks[at].IsObject) tasks[at].SetField("assigned", 0);
        // "task3" alone stays undone, so the guide stops there and the banner first says "Go to
        // battle".
        foreach (var key in new[] { "task1", "task2", "task3" }) tasks[key].Set(("assigned", 1), ("done", key == "task3" ? 0 : 1), ("rewarded", 0));
        // The first two of these quests ask for battles.
        foreach (var key in new[] { "task310", "task401", "task601" }) tasks[key].Set(("assigned", 1), ("done", 0), ("rewarded", 0));
        // He has some soldiers who defend his city, and can pay for enough to fill his camps.
        client.Game.d.db["units"]["lightInfantry"].SetField("own", 10);
        // 90 of 100 places are free. The banner still has to name the battle, and later the quest,
        // rather than soldiers.
        player.Set(("maxPopulation", 100), ("currentPopulation", 10));
        player["money"].SetField("curPoints", 30_000);
        client.Until(() => client.Text("mainUI/guideTitle") == "Go to battle", 5);
        player["notice"]["open"].SetField("battleMap", 4);
        // The battle task is still undone. It is the raised palace, together with the entry for
        // the battle map, that lets the banner turn to a quest.
        client.Game.d.db["buildings"].SetField("palaceLv", 3);
        client.Until(() => client.Text("mainUI/guideTitle") == client.Game.lng.getText("task601Name"), 5);
        // The question is repeated twenty times, so that a choice which changes from call to call
        // would be noticed if it ever fell on one of the battle quests.
        Assert.All(Enumerable.Range(0, 20), _ => Assert.Equal("task601", client.Game.getAvaiableQuestsNotice()));
        client.Click("mainUI/guideUI");
        Assert.True(client.Shows("broInitUI"));

        // Now no quest is left that he can work on.
        tasks["task601"].SetField("done", 1);
        // The camps are filled too, since otherwise the banner could ask for soldiers instead of
        // falling back on the daily tasks.
        client.Game.d.db["units"]["lightInfantry"].SetField("own", 100);
        player.SetField("currentPopulation", 100);
        client.Until(() => client.Text("mainUI/guideTitle") == "See what today brings", 15);
    }

    [Fact]
    public void When_no_quest_can_be_done_the_banner_sends_a_player_with_an_army_to_battle()
    {
        var (db, player) = (client.Game.d.db, client.Game.d.db["playerInfo"]);
        for (var at = 0; at < db["tasks"].Count; at++)
            if (db["tasks"][at].IsObject) db["tasks"][at].SetField("assigned", 0);
        // The guide's tasks are assigned again after the loop above has taken back all of them.
        foreach (var key in Quorvel.Client.Task.Guide) db["tasks"][key].Set(("assigned", 1), ("done", 1));
        // Without material no building can be suggested, and with full camps no soldiers, which
        // leaves the battle.
        player["material"].SetField("curPoints", 0);
        player.Set(("maxPopulation", 100), ("currentPopulation", 100));
        db["units"]["lightInfantry"].SetField("own", 100);
        db["buildings"].SetField("barrackLv", 1);
        client.Until(() => client.Text("mainUI/guideTitle") == "Go to battle", 5);
        client.Click("mainUI/guideUI");
        Assert.True(client.Shows("battleEntranceUI"));
        client.Press(Key.Escape);
        // A battle needs stamina. Without it the army is of no use for now, and the banner changes
        // to the daily tasks.
        player["pvpData"].SetField("currentStamina", 0);
        client.Until(() => client.Text("mainUI/guideTitle") == "See what today brings", 5);
    }

    [Fact]
    public void The_banner_and_the_button_for_guests_are_hidden_while_a_building_is_being_placed()
    {
        client.Until(() => client.Shows("mainUI/guideUI"), 5);
        // The second pass checks that both signs come back when the placing ends.
        foreach (var moving in new[] { true, false })
        {
            client.UI.moveLock = moving;
            client.Advance(0.2);
            Assert.Equal((!moving, !moving), (client.Shows("mainUI/guideUI"), client.Shows("mainUI/bindContainer")));
        }
    }

    /// <summary>Fixed texts change at once. Texts that the game puts together change within ten seconds.</summary>
    [Fact]
    public void The_display_follows_a_change_of_the_language()
    {
        client.Until(() => client.Shows("mainUI/guideUI"), 5);
        client.Game.lng.changeLngName("DE");
        client.Advance(0.1);
        Assert.Equal("Post", client.Text("mainUI/btnMsgTitle"));
        // The limit is one second more than the ten seconds within which such a text may change.
        client.Until(() => client.Text("mainUI/guideTitle") == client.Game.lng.getText("task1Name"), 11);
    }

    /// <summary>
    /// Ages are in milliseconds and are rounded down: 754,000 is 12 minutes and 34 seconds and is
    /// told as 12 minutes. Hours are used up to 47: 172,799,000 is one second short of 48 hours,
    /// and 172,800,000 is exactly 48 and is told as 2 days.
    /// </summary>
    [Theory]
    [InlineData("EN", 5_000, "Just now")]
    [InlineData("FR", 754_000, "Il y a 12 min")]
    [InlineData("DE", 172_799_000, "vor 47 Std.")]
    [InlineData("DE", 172_800_000, "vor 2 Tagen")]
    public void The_time_since_an_event_is_written_as_people_say_it(string language, long age, string told)
    {
        var label = client.Find("mainUI/playerName").Get<Text>();
        client.Game.lng.changeLngName(language);
        client.UI.showAge(label, age);
        Assert.Equal(told, label.Instead);
    }

    [Fact]
    public void The_player_is_greeted_once()
    {
        // The object is kept in a variable because the last wait asks it whether it has been
        // destroyed, when it can no longer be looked up.
        var greeting = client.Find("mainUI/welcome");
        client.Until(() => greeting.LocalScale.X >= 130, 5);
        Assert.Equal("welcomeEN", greeting.Get<Image>().SpriteName);
        client.Until(() => greeting.Destroyed, 5);
    }

    [Fact]
    public void The_large_sign_of_a_great_moment_never_covers_a_question()
    {
        client.UI.celebrate("Brotherhood", "btnBrotherhood", "success");
        client.Until(() => client.UI.ctlMoment.Object.Active, 5);
        // This opens the question whether to quit while the sign is up, and the sign must vanish
        // within a tenth of a second.
        client.Click("mainUI/quitButton");
        client.Advance(0.1);
        Assert.False(client.UI.ctlMoment.Object.Active);
        // The question hasn't been closed, so this second sign appears beside it and has to be
        // smaller than its full size.
        client.UI.celebrate("King", "btnKing", "success");
        client.Until(() => client.UI.ctlMoment.Object.Active, 5);
        Assert.True(client.UI.ctlMoment.Object.LocalScale.X < 1);
    }

    [Fact]
    public void Escape_closes_what_is_open_then_asks_whether_to_quit()
    {
        // The building's buttons and the active building are set together, so that the first
        // Escape has something to close. Each press then takes one step: it closes the buttons,
        // asks the question, and takes the question back.
        client.UI.setPopupButtons(client.UI.palaceObj.Get<Building>().buildingID);
        client.UI.activeBuildingObj = client.UI.palaceObj;
        client.Advance(0.1);
        client.Press(Key.Escape);
        Assert.Equal((false, false), (client.Shows("buildingPopupButtons"), client.Shows("quitUI")));
        client.Press(Key.Escape);
        Assert.True(client.Shows("quitUI"));
        client.Press(Key.Escape);
        Assert.False(client.Shows("quitUI"));
        client.Click("mainUI/quitButton");
        client.Click("quitUI/okButton");
        // The client only asks the platform to quit, which lets the test observe the wish and go
        // on.
        client.Until(() => client.Platform.QuitAsked, 20);
    }

    [Fact]
    public void If_both_pages_have_new_battle_reports_the_page_about_attacks_on_the_player_opens_and_the_other_page_stays_marked()
    {
        client.UI.ctlNoticeSystem.newAttackReport = client.UI.ctlNoticeSystem.newDefenseReport = true;
        client.Advance(0.1);
        Assert.True(client.Shows("mainUI/msgButtonNoticeObj"));
        client.Click("mainUI/btnMsg");
        client.Advance(0.1);
        // Opening the page about attacks on the player has cleared its own mark. The mark of the
        // other page stays until its tab is clicked below.
        Assert.Equal((true, false), (client.Shows("messageUI/atkNoticeObj"), client.Shows("messageUI/defNoticeObj")));
        client.Click("messageUI/attackTab");
        client.Advance(0.1);
        Assert.Equal((false, false), (client.Shows("messageUI/atkNoticeObj"), client.UI.ctlNoticeSystem.newAttackReport));
    }

    [Fact]
    public void The_mail_opens_on_the_page_that_has_something_new()
    {
        client.UI.ctlNoticeSystem.newMsgReceieved = true;
        client.Click("mainUI/btnMsg");
        client.Advance(0.1);
        // Showing the mail page also clears the flag, so the same message isn't announced again.
        Assert.Equal((true, false, false), (client.Shows("messageUI/mailPage"), client.Shows("messageUI/attackPage"), client.UI.ctlNoticeSystem.newMsgReceieved));
    }

    [Fact]
    public void New_buttons_appear_when_the_palace_grows_and_then_stay()
    {
        client.Game.d.db["buildings"].SetField("palaceLv", 1);
        client.Advance(0.1);
        Assert.Equal((false, false), (client.Shows("mainUI/btnCasino"), client.Shows("mainUI/btnMajesty")));
        client.Game.d.db["buildings"].SetField("palaceLv", 2);
        client.ExpectOpen("casino", "kingship");
        client.Advance(0.1);
        // Lowering the palace again shows that a button, once it has appeared, doesn't depend on
        // the level any more.
        client.Game.d.db["buildings"].SetField("palaceLv", 1);
        client.Advance(0.1);
        Assert.Equal((true, true), (client.Shows("mainUI/btnCasino"), client.Shows("mainUI/btnMajesty")));
    }

    [Fact]
    public void No_new_button_appears_while_the_mouse_is_over_the_others()
    {
        client.Game.d.db["buildings"].SetField("palaceLv", 1);
        client.Hover("mainUI/btnRank");
        client.Advance(0.1);
        client.Game.d.db["buildings"].SetField("palaceLv", 2);
        client.ExpectOpen("casino");
        client.Advance(0.5);
        Assert.False(client.Shows("mainUI/btnCasino"));
        // The move away from the row is the only change here, and the button that was held back
        // appears at once.
        client.Hover("mainUI/playerSign");
        client.Advance(0.1);
        Assert.True(client.Shows("mainUI/btnCasino"));
    }

    /// <summary>A player who closes a window may be about to press a button, which must still be where he last saw it.</summary>
    [Fact]
    public void New_buttons_appear_at_the_end_of_the_row_and_not_right_after_a_window_closes()
    {
        client.Game.d.db["buildings"].SetField("palaceLv", 1);
        client.Click("mainUI/btnRank/(Button)");
        // The mouse leaves the row of buttons, so that it is the window, and not the pointer, that
        // holds the new button back.
        client.Hover("rankUI/title");
        client.Game.d.db["buildings"].SetField("palaceLv", 2);
        client.ExpectOpen("kingship");
        client.Advance(1);
        client.Press(Key.Escape);
        // One second after the window closes the button is still missing, and it must come within
        // the next second. The delay therefore lies between one and two seconds.
        client.Advance(1);
        Assert.Equal((true, false), (client.Shows("mainUI/btnRank"), client.Shows("mainUI/btnMajesty")));
        client.Until(() => client.Shows("mainUI/btnMajesty"), 1);
        Assert.Equal("Gained", client.Find("mainUI/btnMajesty").Get<Animator>().State);
        // The button furthest to the right must be the new one, so that none of the older buttons
        // has moved into its place.
        Assert.Equal(client.Find("mainUI/btnMajesty"), client.Find("mainUI/uiButtons").Children.MaxBy(static button => button.ScreenPoint().X));
    }

    [Theory]
    [InlineData("mainUI/guestName")]
    [InlineData("guideUI/chooseNameBtn")]
    public void A_guest_sees_a_button_for_choosing_a_name_where_other_players_see_their_names(string door)
    {
        // The second button is on the guide's screen, which has to be opened first. The other one
        // is on the main screen.
        if (door.StartsWith("guide", StringComparison.Ordinal)) client.Click("mainUI/btnGuide/(Button)");
        client.Advance(0.2);
        Assert.Equal("Choose a name", client.Find(door).GetInChildren<Text>().Value);
        client.Click(door);
        client.Until(() => client.Shows("registerUI"), 20);
    }

    [Fact]
    public void A_player_who_has_finished_the_guides_tasks_is_led_to_the_battle_map_once()
    {
        foreach (var key in Quorvel.Client.Task.Guide) client.Game.d.db["tasks"][key].Set(("assigned", 1), ("done", 1));
        // The test waits for the "open" entry as well, because it writes into it below and At
        // gives null as long as it is missing.
        client.Until(() => client.Game.d.db.At("playerInfo", "notice", "open") is not null && client.UI.ctlNormal.taskKey == "task13", 5);
        client.Game.d.db["tasks"]["task13"].SetField("assigned", 0);
        // The battle map counts as not yet opened, and the palace is raised to a level at which
        // the banner can lead there.
        client.Game.d.db["playerInfo"]["notice"]["open"].SetField("battleMap", 0);
        client.Game.d.db["buildings"].SetField("palaceLv", 3);
        client.ExpectOpen("arena");
        client.Until(() => client.Text("mainUI/guideTitle") == "Enter the battle map", 5);
        // The banner may name the map before its data has arrived, so the click waits for the
        // data.
        client.Until(() => client.Game.initRTSDataReceieved, 20);
        client.Click("mainUI/guideUI");
        Assert.True(client.Shows("rtsEntranceUI"));
        client.Advance(1);
        client.Press(Key.Escape);
        // Having opened the map's screen once is enough: the title must change although no battle
        // was fought.
        client.Until(() => client.Text("mainUI/guideTitle") != "Enter the battle map", 2);
    }
}
