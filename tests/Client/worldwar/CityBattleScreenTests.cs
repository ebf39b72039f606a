/*
 * Drives the fight window (wwPreDeployUI) and the army window (wwDeployUI) and compares what they
 * show with game data that the tests write by hand. The constructor waits until the game is idle,
 * stops its regular updates and sets up one city, Vienna, with known settings. Tests then use
 * Enter to replace the city's record, Open to show the fight, and Choose to go on to the army
 * window and set its sliders. Enter discards earlier changes to the record, so garrison, owners
 * and waiting armies must be added after it. Changes made while a window is open are read after
 * Advance(1.2), which gives the window time to update itself.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>The screen that shows the fight for a city, and the one for choosing soldiers. No server answers during these tests.</summary>
[Collection(ClientTrees.Name)]
public sealed class CityBattleScreenTests : IDisposable
{
    private const long Hour = 3_600_000;

    private readonly TestClient client = TestClient.InCity();
    private readonly string ucid;

    public CityBattleScreenTests()
    {
        // No reply may change the cities after a test has set them up.
        client.Until(() => game.initCitiesDataReceieved && game.r.isIdle && Gear.allDone, 60);
        (game.heartbeatInterval, game.enableRUpdate) = (float.MaxValue, false);
        client.LoadCity();
        // Equal round values for all types make later results easy to trace, such as the attack of
        // 121 in the test of the council's bonus.
        foreach (var type in Names.Units) db["units"][type].Set(("atk", 100), ("health", 200));
        client.LoadWorld();
        game.LoadWar();
        client.UI.worldWarUI.Active = true;
        client.Advance(0.1);
        ucid = game.cityData.keys.First(id => game.cityData[id].Text("na") == "Vienna");
        // The cost of the march in time sand depends on this entry. The last part of the test of
        // refused marches removes it.
        db["citiesCache"]["ts"].SetField(game.getLocationKey(), XSONObject.obj.With((ucid, 400)));
        // The attack window is in seconds, so 3600 equals Hour in milliseconds. The "th2" and
        // "th5" limits apply to palace levels 2 and 5, the two levels that the fighters in these
        // tests have.
        db["gameSettings"].SetField("worldWarSettings", new XSONObject("""
            {"cityStar4AttackWindow":3600,"cityStar4MaxOwner":7,"moneyValueRatio":5,"materialValueRatio":0,"tsValueRatio":10,"civResValueRatio":1,
             "th2BoxValue":20,"th2MaxValue":30,"th2MaxTS":50,"th5BoxValue":10,"th5MaxValue":90,"th5MaxTS":999}
            """));
        // Without gems, deploy sends the army at once. With gems, it first opens illusionUI, and
        // the army leaves after a choice there.
        player.SetField("gem", 0);
        Enter("{}");
    }

    private DataEngine game => client.Game;
    private XSONObject db => game.d.db;
    private XSONObject player => db["playerInfo"];
    private CtlWWBattlePreUI fight => client.UI.wwPreDeployUI.Get<CtlWWBattlePreUI>();
    private CtlWWDeployUI army => client.UI.wwDeployUI.Get<CtlWWDeployUI>();

    public void Dispose() => client.Dispose();

    /// <summary>
    /// The value of opened is how many milliseconds ago the city opened; a negative one puts the
    /// opening in the future. The default is ten minutes, which leaves 50 of the 60 minutes for
    /// attacks.
    /// </summary>
    private void Enter(string scores, long opened = 600_000)
    {
        game.cityXSON = XSONObject.obj.With((ucid, new XSONObject($$"""{"lv":1,"ownerList3":[],"ownerInfo3":{},"battleScore":{{scores}},"battling":[],"battleHistory":[]}""").Set(("pu2", game.d.serverTime - opened))));
    }

    private void Open()
    {
        // Closing first makes the window start afresh even if it is already open. The city must be
        // set before the window becomes active again.
        client.UI.wwPreDeployUI.Active = false;
        fight.ucid = ucid;
        client.UI.wwPreDeployUI.Active = true;
        client.Advance(0.1);
    }

    /// <summary>
    /// Shares go to the rows in order: lightInfantry, heavyInfantry, cavalry. Without shares, the
    /// army window opens and no slider is touched. If the fight's button refuses, the army window
    /// stays closed, and nothing here reports it.
    /// </summary>
    private void Choose(params float[] shares)
    {
        Open();
        client.Click("wwPreDeployUI/deployButton");
        for (var at = 0; at < shares.Length; at++) army.unitRows[at].slider.Value = shares[at];
    }

    [Fact]
    public void The_player_is_the_first_in_the_list_and_each_row_shows_what_the_fighters_points_are_worth()
    {
        // The spaces between closing braces matter: in a string that starts with three dollar
        // signs, three braces in a row would count as the end of an inserted value.
        Enter($$$"""
            {"a":{"score":1000,"data":{"username":"A","nation":"AT","palaceLv":2,"brotherhood":{"brotherhoodIcon":"bro2","brotherhoodName":"Oak"} } },
             "b":{"score":40,"data":{"username":"B","nation":"DE","palaceLv":2}},"{{{game.d.uuid}}}":{"score":500,"data":{"username":"me","nation":"FR","palaceLv":5} } }
            """);
        Open();
        // The list also holds rows that are not in use, so inactive ones are left out.
        var rows = fight.battleItemList.Where(row => row.Object.Active).ToList();
        // The player comes first but keeps his true rank, 2. For a fighter without a brotherhood,
        // the name shown is "- -".
        Assert.Equal(["2 me - - 500", "1 A Oak 1,000", "3 B - - 40"], rows.Select(row => $"{row.Rank.Value} {row.PlayerName.Value} {row.BroName.Value} {row.Points.Value}"));
        // The level of the palace limits the money and the time sand, but not the civilization points. With these settings, no material can be
        // won.
        Assert.Equal(["25 50 5 2", "30 50 10 2", "2 4 0 1"], rows.Select(row => $"{row.moneyNr.Value} {row.tsNr.Value} {row.civResNr.Value} {row.boxNr.Instead ?? row.boxNr.Value}"));
        Assert.All(rows, row => Assert.False(row.materialPanel.Active));
        Assert.StartsWith("Places for holders: 7.", fight.hintText.Value);
        Assert.Equal(("Vienna", false), (fight.cityName.Value, fight.noFighters.Active));

        Enter("{}");
        Open();
        Assert.Equal((0, true), (fight.battleItemList.Count(row => row.Object.Active), fight.noFighters.Active));
    }

    [Fact]
    public void A_player_who_watches_sees_what_his_friends_win_and_how_the_fight_has_ended()
    {
        Open();
        Assert.True(fight.noFighters.Active);
        // In the first round, A's 30 points put him behind B's 40; in the second, 1,000 put him
        // ahead. The window stays open in between, so it must sort its rows again by itself.
        foreach (var (score, ranking) in new[] { (30, "1 B 40, 2 A 30"), (1000, "1 A 1,000, 2 B 40") })
        {
            Enter($$$"""{"a":{"score":{{{score}}},"data":{"username":"A","nation":"AT","palaceLv":2} },"b":{"score":40,"data":{"username":"B","nation":"DE","palaceLv":2} } }""");
            client.Advance(1.2);
            Assert.Equal((ranking, false), (Ranking(), fight.noFighters.Active));
        }

        // The city closes and will open again tomorrow.
        Enter("{}", opened: -22 * Hour);
        // The record now has no scores, so the ranking checked below must come from what the
        // window has kept. Going to the history and back must not lose it either.
        client.Advance(1.2);
        client.Click("wwPreDeployUI/fight/(Button)");
        fight.showFight();
        client.Advance(0.1);
        Assert.Equal(("1 A 1,000, 2 B 40", false), (Ranking(), fight.noFighters.Active));

        string Ranking() => string.Join(", ", fight.battleItemList.Where(static row => row.Object.Active).Select(static row => $"{row.Rank.Value} {row.PlayerName.Value} {row.Points.Value}"));
    }

    [Fact]
    public void The_attack_button_can_be_pressed_only_while_the_city_is_open_to_attackers()
    {
        // The cases lie on both edges of the window: at 0 ms the city is still closed, at 1 ms it
        // is open, after exactly one hour it is still open, and 1 ms later it is closed.
        foreach (var (passed, title, open) in new[] { (0L, "Opens in", false), (1L, "Attack!", true), (Hour, "Attack!", true), (Hour + 1, "Opens in", false) })
        {
            Enter("{}", passed);
            fight.ucid = ucid;
            // Called directly instead of through Open, because Open advances the clock and would
            // blur these edges of a single millisecond.
            fight.OnEnabled();
            // The value of passed stands on both sides so that a failure message tells which case
            // it was.
            Assert.Equal((passed, title, open), (passed, fight.deployButtonTitleText.Value, fight.deployButton.Get<Button>().Interactable));
        }
        // The last case left an opening time in the past, so there is nothing to count down to.
        Assert.Equal("--:--:--", fight.deployButtonCountdownText.Value);
        Open();
        // When the city's record is gone, the window must close itself at its next update.
        game.cityXSON = XSONObject.obj;
        client.Advance(1.2);
        Assert.False(client.UI.wwPreDeployUI.Active);
    }

    [Fact]
    public void The_history_shows_the_newest_fights_first_and_is_updated_while_it_is_open()
    {
        Open();
        var city = game.cityXSON[ucid];
        // New armies are added at the end, so w12 is the newest and must be shown first. Each army
        // has 3 navy and 0 cavalry, and no entry for lightInfantry.
        for (var number = 1; number <= 12; number++) city["battling"].Add(new XSONObject($$$"""{"data":{"username":"w{{{number}}}","nation":"AT"},"units":{"navy":{"own":3,"unitPhase":1},"cavalry":{"own":0,"unitPhase":1} } }"""));
        client.Click("wwPreDeployUI/fight/(Button)");
        Assert.Equal("w12 w11 w10", string.Join(' ', fight.battleWaitItemList.Take(3).Select(row => row.attackerPlayerName.Value)));
        // A type with 0 soldiers is hidden just like a type that is missing; of these three, only
        // navy remains.
        Assert.Equal([false, false, true], fight.battleWaitItemList[0].attackerArmy.Where(cell => cell.unitType is "lightInfantry" or "cavalry" or "navy").Select(cell => cell.Object.Active));
        Assert.Equal(5, fight.battleWaitItemList[0].attackerArmy[5].stars.Count(star => star.Active));

        // While the player looks on, the waiting armies disappear, and the report of a fight arrives.
        var next = city.deepClone();
        // The changes go into a deep copy, so the open window sees nothing of them until the whole
        // record is replaced below.
        next["battling"].Clear();
        next["battleHistory"].Add(new XSONObject("""{"stars":0,"attackerPlayerInfo":{"username":"x"},"attackerUnits":{},"defenderPlayerInfo":{"username":"y"},"defenderUnits":{}}"""));
        game.cityXSON.SetField(ucid, next);
        client.Advance(1.2);
        Assert.DoesNotContain(fight.battleWaitItemList, row => row.Object.Active);
        var report = fight.battleHistoryItemList[0];
        // An attacker with 0 stars has lost, so the defender's side must show the victory.
        Assert.Equal(("x", client.UI.getRedText("Defeat"), client.UI.getGreenText("Victory")), (report.attackerPlayerName.Value, report.attackerResult.Value, report.defenderResult.Value));
    }

    [Fact]
    public void Escape_leads_from_the_history_back_to_the_fight_and_only_then_closes_the_city()
    {
        Open();
        client.Click("wwPreDeployUI/fight/(Button)");
        client.Press(Key.Escape);
        client.Advance(0.1);
        Assert.True(client.Shows("wwPreDeployUI/deployButton"));
        client.Press(Key.Escape);
        client.Advance(0.1);
        Assert.Equal((false, true), (client.Shows("wwPreDeployUI"), client.Shows("worldWarUI")));
    }

    [Fact]
    public void While_others_fight_the_screen_updates_the_garrison_and_the_guards()
    {
        Open();
        Assert.Equal(("", false, true), (Shown(fight.defense), fight.guards.Object.Active, fight.noFighters.Active));

        Enter("""{"a":{"score":1000,"data":{"username":"A","nation":"AT","palaceLv":2} } }""");
        // Garrison and owner are set after Enter, which would have wiped them. With the player
        // among the owners, his own army in the city counts as its guards.
        game.cityXSON[ucid].SetField("garrison", new XSONObject("""{"lightInfantry":{"own":111,"unitPhase":1,"star":1},"navy":{"own":54,"unitPhase":1,"star":1} }"""));
        game.cityXSON[ucid]["ownerList3"].Add(game.d.uuid);
        game.ownArmies = new XSONObject($$$"""{"{{{ucid}}}":{"cavalry":{"own":300,"unitPhase":1,"star":1} } }""");
        client.Advance(1.2);
        // The garrison has no cavalry, so that cell is inactive and Shown skips it: "111 54".
        Assert.Equal(("111 54", "300", false), (Shown(fight.defense), Shown(fight.guards), fight.noAttackers.Active));

        static string Shown(CtlWWDefenseItem army) => string.Join(' ', new CtlWWBattleItemUnit[] { army.lightInfantryUnit, army.cavalryUnit, army.navyUnit }.Where(cell => cell.Object.Active).Select(cell => cell.unitNumber.Value));
    }

    /// <summary>
    /// The player sees his soldiers waiting. The screen must not say that the city's holders have sent them. After the victory, it must not
    /// say that nobody has fought.
    /// </summary>
    [Fact]
    public void An_attacker_sees_his_soldiers_outside_the_city_and_then_what_they_have_won()
    {
        // Somebody else holds the city, so the player's army there belongs to an attacker and not
        // to a guard.
        game.cityXSON[ucid]["ownerList3"].Add("somebody");
        game.ownArmies = new XSONObject($$$"""{"{{{ucid}}}":{"cavalry":{"own":300,"unitPhase":1,"star":1} } }""");
        Open();
        Assert.Equal((false, true), (fight.noFighters.Active, fight.noFightYet.Active));
        Assert.Equal((true, "300", "Your army", "Fights soon"), (fight.guards.Object.Active, fight.guards.cavalryUnit.unitNumber.Value, fight.guards.defenseTitle.Value, fight.guards.nextText.Value));

        Enter($$$"""{"{{{game.d.uuid}}}":{"score":500,"data":{"username":"me","nation":"FR","palaceLv":5} } }""");
        // The army is gone and the score has arrived, as after a fight. The score alone must keep
        // noFighters hidden.
        game.ownArmies = XSONObject.obj;
        client.Advance(1.2);
        Assert.Equal((false, false, "500"), (fight.guards.Object.Active, fight.noFighters.Active, fight.battleItemList[0].Points.Value));
    }

    /// <summary>The city's holders can send soldiers to defend it. An attacker can't see these before his own army has fought them.</summary>
    [Fact]
    public void An_attacker_reads_that_a_citys_holders_may_have_sent_soldiers()
    {
        Open();
        Assert.False(client.Shows("wwPreDeployUI/defense/holders"));
        // The open window isn't checked again after this change; Choose opens both windows anew,
        // and the army window must show the notice.
        game.cityXSON[ucid]["ownerList3"].Add("somebody");
        Choose();
        Assert.True(client.Shows("wwDeployUI/defense/holders"));
        // "somebody" is still listed as an owner. The notice disappears because the player is now
        // an owner himself.
        game.cityXSON[ucid]["ownerList3"].Add(game.d.uuid);
        Open();
        Assert.False(client.Shows("wwPreDeployUI/defense/holders"));
    }

    /// <summary>The attacker waits outside for 45 seconds. That is the holder's only chance to send help.</summary>
    [Fact]
    public void A_holder_reads_who_is_about_to_attack()
    {
        // Both notices are meant for holders, so the player must own the city first.
        game.cityXSON[ucid]["ownerList3"].Add(game.d.uuid);
        Open();
        Assert.Equal((true, false), (fight.noAttackers.Active, fight.firstAttacker.Active));
        game.cityXSON[ucid]["battling"].Add(new XSONObject("""{"data":{"username":"Ben","nation":"DE"},"units":{} }"""));
        Open();
        Assert.Equal((false, "Ben is marching on Vienna! Send your soldiers there."), (fight.noAttackers.Active, client.Text("wwPreDeployUI/firstAttacker")));
    }

    /// <summary>A friend may have fought for the city a moment ago. The next regular update may be 20 seconds away.</summary>
    [Fact]
    public void Whoever_opens_the_fight_for_a_city_gets_its_news_at_once()
    {
        // With this value, no regular update would ever be due. A time within the next 20 seconds
        // therefore proves that opening the window has changed it.
        client.UI.ctlWorldWarUI.nextUpdateTime = long.MaxValue;
        Open();
        Assert.InRange(client.UI.ctlWorldWarUI.nextUpdateTime, 0, game.d.serverTime + 20_000);
    }

    [Fact]
    public void A_player_without_soldiers_at_home_reads_why_he_cant_send_any()
    {
        foreach (var type in Names.Units) db["units"][type].SetField("own", 0);
        Open();
        Assert.Equal((true, "Train some soldiers first."), (fight.deployReason.Object.Active, fight.deployReason.words.Value));
        // The button must refuse, not merely show the reason.
        client.Click("wwPreDeployUI/deployButton");
        Assert.False(client.UI.wwDeployUI.Active);
        // Still no soldiers at home, but now some are elsewhere, so the advice to train some gives
        // way to another reason.
        game.ownArmies = new XSONObject($$$"""{"{{{ucid}}}":{"cavalry":{"own":300} } }""");
        client.Advance(1.2);
        Assert.Equal("All your soldiers are away", fight.deployReason.words.Value);
        // Missing barracks come before both other reasons: the army is still away at this point.
        db["buildings"].SetField("barrackLv", 0);
        client.Advance(1.2);
        Assert.Equal("Build barracks first.", fight.deployReason.words.Value);
    }

    [Fact]
    public void Nobody_sets_out_for_a_city_while_the_army_is_fighting()
    {
        Choose(1);
        // The report isn't handled and stays valid for another hour, so the army counts as
        // fighting.
        game.addNewAttackReport(new XSONObject($$$"""[{"urid":"raid","mode":"normal","validTimestamp":{{{game.d.serverTime + Hour}}}}]"""));
        client.Advance(1.2);
        Assert.Equal(("Your army is still fighting.", "Your army is still fighting."), (fight.deployReason.words.Value, army.deployReason.words.Value));
        // The army window is closed first, so that the next check shows whether the fight's button
        // opens it again.
        army.Object.Active = false;
        client.Click("wwPreDeployUI/deployButton");
        Assert.False(client.UI.wwDeployUI.Active);
        // March must refuse by itself too, without help from the windows. Once the report is
        // marked as handled, the same call succeeds.
        Assert.False(game.March(ucid, static _ => 1));
        game.getAttackReportByIndex(0).SetField("handled", true);
        Assert.True(game.March(ucid, static _ => 1));
    }

    [Fact]
    public void Both_windows_say_that_time_sand_is_missing_but_only_until_the_city_closes()
    {
        Choose(1);
        client.Advance(1.2);
        Assert.False(fight.deployReason.Object.Active || army.deployReason.Object.Active);
        // With 3 points left, the player can't pay for the march, and both open windows must
        // notice.
        player["timeSand"].SetField("curPoints", 3);
        client.Advance(1.2);
        Assert.True(fight.deployReason.lack.ActiveInScene && army.deployReason.lack.ActiveInScene);
        // What is missing covers the button with the countdown.
        Assert.StartsWith("Closes in 0:49:", fight.closingTime.Instead);
        // After the city has closed, the missing time sand no longer matters.
        game.cityXSON[ucid].SetField("pu2", 1);
        // An opening time of 1 is long past. The fight window then gives no reason at all, while
        // the army window says that the time was missed.
        client.Advance(1.2);
        Assert.Equal((false, false, game.lng.getText("AttackTimeMissed")), (fight.deployReason.Object.Active, fight.closing.Active, army.deployReason.words.Value));
    }

    [Fact]
    public void A_player_who_loses_his_brotherhood_while_he_chooses_soldiers_reads_why_he_cant_send_them()
    {
        Choose(1);
        // The army window is already open, so the check made when it was opened no longer helps;
        // its own update must find the change.
        game.leaveBrotherhood();
        client.Advance(1.2);
        Assert.Equal((true, game.lng.getText("AllianceMemberOnly")), (army.deployReason.Object.Active, army.deployReason.words.Value));
    }

    /// <summary>
    /// Here, others beat the last defenders while the player chooses his soldiers. After that, only a holder of the city may send any.
    /// </summary>
    [Theory, InlineData(false, 0), InlineData(true, 1)]
    public void No_attackers_are_sent_to_a_city_where_nobody_is_left_to_fight(bool holds, int orders)
    {
        player.SetField("gem", 0);
        Choose(1);
        if (holds) game.cityXSON[ucid]["ownerList3"].Add(game.d.uuid);
        game.cityXSON[ucid].SetField("beaten", 1);
        client.Advance(1.2);
        // Called directly, so the refusal is tested in deploy itself and not just in the state of
        // a button.
        army.deploy();
        // A holder sends all 240 lightInfantry in one order. For anyone else there is no order,
        // and the 240 stay at home.
        Assert.Equal((orders, holds ? 0 : 240), (player["orders"].Count, db.Int("units", "lightInfantry", "own")));

        Open();
        client.Advance(1.2);
        Assert.Equal(holds ? "" : "Nobody is left to fight here. Choose another open city.", fight.deployReason.words.Value);
        army.Object.Active = false;
        client.Click("wwPreDeployUI/deployButton");
        Assert.Equal(holds, client.UI.wwDeployUI.Active);
    }

    [Fact]
    public void The_bar_shows_how_strong_an_army_is_compared_with_the_garrison()
    {
        // The garrison equals the player's lightInfantry in number. With his other soldiers added,
        // the player's share must be more than half, but less than the full bar, because the
        // garrison counts too.
        game.cityXSON[ucid].SetField("garrison", new XSONObject("""{"lightInfantry":{"own":240,"unitPhase":1,"star":1}}"""));
        Choose(0, 0, 0);
        Assert.Equal(0, army.ownShare.Fill);
        army.chooseAll();
        Assert.InRange(army.ownShare.Fill, 0.6f, 0.95f);
    }

    [Fact]
    public void A_march_takes_soldiers_and_time_sand_and_makes_space_for_new_soldiers()
    {
        // Half of 5 is rounded to 2.
        db["units"]["cavalry"].SetField("own", 5);
        // The number of cavalry was changed by hand, so the population must be counted again
        // before it is noted for the comparison below.
        game.updateCurrentPopulation();
        var (population, sand) = (player.Long("currentPopulation"), game.getCityDeployTS(ucid));
        Choose(0.5f, 1, 0.5f);
        // Set just before the click, because time sand grows as the clock runs. The check below
        // allows for up to 10 points of growth.
        player["timeSand"].SetField("curPoints", 30_000);
        client.Click("wwDeployUI/deployButton");
        Assert.False(client.UI.wwDeployUI.Active || client.UI.wwPreDeployUI.Active);
        // Half of 240 leaves 120, all 180 heavyInfantry go, and 2 of 5 cavalry go, which leaves 3.
        Assert.Equal((120, 0, 3), (db.Int("units", "lightInfantry", "own"), db.Int("units", "heavyInfantry", "own"), db.Int("units", "cavalry", "own")));
        Assert.InRange(player.Long("timeSand", "curPoints"), 30_000 - sand, 30_010 - sand);

        var order = Assert.Single(player["orders"].list);
        // "takes" lists what the march has cost the player, and "request" is what the server gets.
        var (taken, request) = (order["takes"], order["request"]);
        Assert.Equal(("tsCost units", sand), (string.Join(' ', taken.keys), taken.Long("tsCost")));
        // Each soldier sent frees as much population as his type occupies.
        Assert.Equal(population - Names.Units.Sum(type => taken.Long("units", type, "own") * taken.Long("units", type, "population")), player.Long("currentPopulation"));
        // Joining the keys checks their order as well as their names.
        Assert.Equal("ucid username id uuid ubid type units deployMulti syncKey", string.Join(' ', request.keys));
        Assert.Equal((120, 180, 2, 0, 0), (own("lightInfantry"), own("heavyInfantry"), own("cavalry"), own("navy"), request.Int("deployMulti")));
        Assert.Equal(Names.Units, request["units"].keys);
        Assert.Equal((0, 0), (player.Int("wwBattleCount"), player.Int("dailyTask", "task6", "current")));
        // The rewards for the march come only when the server has agreed.
        game.Answer("uploadCityBattleDetails", "\"request\":\"success\"");
        Assert.Equal((1, 1, true), (player.Int("wwBattleCount"), player.Int("dailyTask", "task6", "current"), player.Flag("king", "chest", "worldWarChestGot")));

        int own(string type) => request.Int("units", type, "own");
    }

    /// <summary>Soldiers may come home from other wars, or fall in a raid, while the player chooses.</summary>
    [Fact]
    public void The_rows_always_show_how_many_soldiers_are_at_home()
    {
        db["units"]["heavyInfantry"].SetField("own", 0);
        Choose(0.5f);
        // A row keeps the number of soldiers, not the share. Half of 240 is 120; with 480 at home,
        // 120 is a share of 0.25. With 100 at home, the number drops to 100 and the share becomes
        // 1. With nobody at home, both are 0.
        foreach (var (archers, swordsmen, chosen, share) in new[] { (480, 20, 120, 0.25f), (100, 20, 100, 1), (0, 0, 0, 0) })
        {
            db["units"]["lightInfantry"].SetField("own", archers);
            db["units"]["heavyInfantry"].SetField("own", swordsmen);
            client.Advance(0.1);
            var (row, other) = (army.unitRows[0], army.unitRows[1]);
            Assert.Equal((chosen, $"/ {archers}", share), (army.tmpUnits.Int("units", "lightInfantry", "own"), row.ownCount.Value, row.slider.Value));
            Assert.Equal((archers > 0, swordsmen > 0), (row.slider.Interactable, other.slider.Interactable));
            Assert.Contains($">{chosen}<", row.deployCount.Value);
        }
    }

    /// <summary>The council's bonus is added twice: when the button is pressed, and when the army leaves. Further presses add nothing.</summary>
    [Fact]
    public void Pressing_the_button_again_adds_no_strength_and_only_soldiers_who_are_still_at_home_are_sent()
    {
        player.SetField("gem", 100_000);
        var council = new Council();
        council.init(game);
        // Put in place before Choose, so that the bonus counts from the first press on.
        game.bm = council;
        Choose(1);
        for (var press = 0; press < 3; press++) army.deploy();
        army.illusionSlider.Value = 0.5f;
        Assert.Equal("X 3", army.illusionMulti.Value);
        // Soldiers are lost while illusionUI is open. The order must contain the 7 who are left,
        // not the 240 chosen before.
        db["units"]["lightInfantry"].SetField("own", 7);
        // Worked out before the click, while the army window still holds the value of the chosen
        // army.
        var price = 3L * game.getWWIllusionPrice(army.armyValue);
        client.Click("illusionUI/yesButton");
        var order = Assert.Single(player["orders"].list);
        // Two additions of 10 percent give 100 × 1.1 × 1.1 = 121. If all three presses and the
        // departure had added it, the result would be 146.
        Assert.Equal((7, 3, 121), (order.Int("request", "units", "lightInfantry", "own"), order.Int("request", "deployMulti"), order.Int("request", "units", "lightInfantry", "atk")));
        Assert.Equal((0, 100_000 - price, price), (db.Int("units", "lightInfantry", "own"), player.Long("gem"), order.Long("takes", "gem")));
    }

    [Fact]
    public void A_march_that_is_refused_costs_nothing()
    {
        player.SetField("gem", 100_000);
        Choose();
        army.deploy();
        // No soldiers are chosen yet, so deploy must stop before it offers anything for gems.
        Assert.False(army.illusionUI.Active);

        army.unitRows[0].slider.Value = 1;
        army.deploy();
        Assert.True(army.illusionUI.Active);
        // The city closes while the player hesitates.
        game.cityXSON[ucid].SetField("pu2", game.d.serverTime - 2 * Hour);
        // The city opened two hours ago, so its one hour is over. The time must be checked again
        // here, before gems or soldiers are taken.
        army.illusionDo();
        Assert.Equal((100_000, 240, 0, true), (player.Long("gem"), db.Int("units", "lightInfantry", "own"), player["orders"].Count, client.UI.wwDeployUI.Active));

        // If the length of a march isn't known, the march costs no time sand. The player mustn't gain any, either.
        game.cityXSON[ucid].SetField("pu2", game.d.serverTime - 1000);
        // Without this entry, the cost is reported as -1, as CityDeploymentTests shows for an
        // unknown city. Taken as it is, it would give the player a point.
        db["citiesCache"]["ts"][game.getLocationKey()].RemoveField(ucid);
        player["timeSand"].SetField("curPoints", 0);
        army.deploy();
        // Sends the army without buying anything in illusionUI.
        army.illusionSkip();
        Assert.Equal(0, Assert.Single(player["orders"].list).Long("takes", "tsCost"));
        Assert.InRange(player.Long("timeSand", "curPoints"), 0, 0);
    }

    private sealed class Council : BuffManager
    {
        /// <summary>
        /// A fixed bonus of 10 percent, so that the strength of the army can be worked out by hand.
        /// </summary>
        public override float getWorldWarBuff() => 0.1f;
    }
}
