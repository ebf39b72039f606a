/*
 * Tests the council in two ways: CouncilPlayedTests plays against a running server, and
 * CouncilScreenTests shows a record that the test has written itself. The played tests prepare the
 * server's state through Fund and Change, wait until the device has received it, press buttons,
 * and then check the device's record or, through Council, the server's. The screen tests put off
 * the heartbeat, place their record in the device's database in the constructor and alter it in
 * place; client.Advance or a direct updateUI then lets the screen catch up. Clock values are in
 * milliseconds, while client.Advance and client.Until count in seconds.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>The council as a player experiences it, with a real server.</summary>
public sealed class CouncilPlayedTests : PlayedGame
{
    private const long Day = 86_400_000;

    /// <summary>
    /// Looked up anew at each use, because an answer from the server can replace the whole record.
    /// A reference kept from before would then show the old council.
    /// </summary>
    private XSONObject council => db["councils"]["current"];
    private string ubid => game.getUBID();

    [Fact]
    public void A_player_who_pays_tribute_and_donates_the_most_becomes_president_and_can_activate_policies()
    {
        Grow(palace: 2, barrack: 1, soldiers: 10);
        player["material"].Set(("curPoints", 60_000), ("maxPoints", 90_000));
        game.createBrotherhood("Night Watch", "bro4", "FR", "We watch.");
        // The id is empty until the brotherhood exists. Fund and the search for the player's seat
        // use it as their key, so the test can't go on without it.
        client.Until(() => ubid != "", 30);
        Upload();

        // Opening the council finishes the quest to visit it. The player's tribute is paid only once, although he presses twice and the
        // game is killed before the council hears of it.
        db["tasks"]["task901"].SetField("assigned", 1);
        client.Click("mainUI/electionUI");
        client.Advance(0.5);
        Assert.True(game.isQuestFinished("task901"));
        // Taken before the payment, because the checks below compare differences. The respect
        // comes from the server's record, the other three from the device.
        var (respect, gems, money, price) = (Council(tree => tree["current"]["respect"].n), player.Long("gem"), Stock("money"), game.getCouncilRespectPrice());
        client.Click("councilUI/respectButton");
        client.Advance(0.3);
        // The point is kept, so that the second press lands on the same spot, whatever the first
        // one has changed on the screen.
        var pay = client.Find("councilRespectUI/donateBtn").ScreenPoint();
        client.Click(pay);
        client.Click(pay);
        // After one payment, the difference is what came in since the snapshot, at most 20. A
        // second payment would lower it by the whole price again.
        Assert.InRange(Stock("money") - (money - price), 0, 20);
        // Saves the payment together with its waiting order. The restarted game can send the order
        // again only if it was written before the kill.
        game.d.writeChanges();
        KillAndStart();
        // Waits for both sides: the server has counted the tribute, and the device has had its
        // answer, which empties the list of orders. A tribute that counted twice would end at
        // respect + 2.
        client.Until(() => Council(tree => tree["current"]["respect"].n) == respect + 1 && player["orders"].Count == 0, 30);
        Assert.InRange(player.Long("gem") - gems, 5, db.Int("gameSettings", "maxCouncilGem"));
        Assert.Equal(1, player.Int("dailyTask", "task13", "current"));
        OpenCouncil();
        Assert.False(client.Find("councilUI/respectButton").Get<Button>().Interactable);
        // The brotherhood has no seat yet, so this press opens nothing. After the election, the
        // same press opens the form.
        client.Click("councilUI/donateButton");
        Assert.False(client.Shows("councilDonateUI"));

        // After the next election, the player's brotherhood has the last seat. Although he presses twice, his donation is taken from
        // the brotherhood's points only once.
        Return(after: 7 * Day);
        Fund(20_000);
        OpenCouncil();
        Assert.True(game.isBrotherhoodInCouncil() && !game.isCouncilPresident());
        client.Click("councilUI/donateButton");
        client.Advance(0.3);
        // The right end of the slider stands for everything the brotherhood has, here 20,000
        // points.
        client.Find("councilDonateUI/sliderItem").Get<Slider>().Value = 1;
        client.Advance(0.1);
        var give = client.Find("councilDonateUI/donateBtn").ScreenPoint();
        client.Click(give);
        client.Click(give);
        client.Until(() => game.r.cmds.Count == 0, 30);
        client.Until(() => client.UI.toastMsg.currentToast.Contains(game.lng.getText("SCDonated")), 10);
        // The whole 20,000 has moved from the brotherhood to its seat. A second donation would
        // show in one of these two numbers.
        Assert.Equal((0, 20_000), (db.Long("brotherhood", "civilizationRes"), council["brotherhoods"].list.First(seat => seat.Text("ubid") == ubid).Long("civPoints")));

        // The brotherhood that gave the most presides, so the player is now president of the council. He activates all policies for which
        // the council has enough points, among them a mission and higher prizes for bets.
        Return(after: 7 * Day);
        // Changed on the server, since that is where the policies' requirements are finally
        // checked. Change returns after the device has the new numbers too.
        Change(tree => tree["current"].Set(("respect", 150), ("civPoints", 4000)));
        OpenCouncil();
        Assert.True(game.isCouncilPresident());
        client.Click("councilUI/policiesTab");
        // The order matters: a policy can't be activated before the one with the number below it.
        for (var number = 1; number <= 6; number++)
        {
            Assert.Equal(0, game.getCouncilPolicyStatus(number));
            var button = Row(number).issueBtn;
            // The row has to be scrolled into view and come to rest first. Otherwise the button's
            // point could lie outside the visible part of the list.
            button.GetInParents<ScrollView>().ScrollTo(Row(number).Object);
            client.Advance(0.5);
            client.Click(button.ScreenPoint());
            client.Until(() => game.r.cmds.Count == 0, 30);
            // Read from the server, because the device shows a policy as active before the answer
            // arrives and would prove nothing here.
            Assert.Equal(1, Council(tree => tree["current"]["policies"]["policy" + number]["status"].n));
        }
        client.Until(() => game.getCouncilMissionStatus(4), 5);
        Assert.Equal(50, council.Int("shopBuff"));
        client.Until(() => game.bm.getTSTrainBuff() == 0.9f && game.bm.getCasinoResourceFinal(100) == 110, 10);

        // If the server refuses a policy that the device has already put in force, the old state is back within seconds.
        council.SetField("respect", 9999);
        Row(7).activePolicy();
        Assert.Equal(1, game.getCouncilPolicyStatus(7));
        // The respect has to fall as well: this shows that the server's record has replaced the
        // made-up 9999, and not just that the status was switched back.
        client.Until(() => game.getCouncilPolicyStatus(7) == 0 && game.getCouncilRespect() < 9999, 10);
        Row(4).Object.GetInParents<ScrollView>().ScrollTo(Row(4).Object);
        client.Advance(0.5);
        client.Click(Row(4).switchBtn.ScreenPoint());
        client.Advance(0.3);
        Assert.True(client.Shows("missionUI/missionStarted"));
    }

    [Fact]
    public void A_player_who_waits_for_an_election_sees_its_outcome_within_seconds()
    {
        OpenCouncil();
        // Kept from before the election. The outcome has reached the device once its record names
        // a later date than this one.
        var election = db["councils"].Long("nextElection");
        // Fifteen seconds are left, so the election takes place while the council's screen is
        // open.
        server.Now = election - 15_000;
        Upload();
        client.Until(() => game.d.serverTime > election, 20);
        client.Until(() => db["councils"].Long("nextElection") > election, 8);
    }

    [Fact]
    public void Councils_in_the_hall_of_fame_keep_their_numbers_when_the_first_ones_are_no_longer_shown()
    {
        Return(after: 23 * 7 * Day);
        OpenCouncil();
        client.Click("councilUI/historyTab");
        client.Advance(0.3);
        // After 23 weeks there have been 23 councils. Row 0 shows number 23 and row 19 shows 23 -
        // 19 = 4, so councils 1 to 3 have no row among these twenty. Numbers counted from the
        // visible rows would make row 19 the first council.
        Assert.Equal(["#23 Supreme Council", "#4 Supreme Council"], new[] { 0, 19 }.Select(row => client.Find("councilHistoryUI").Get<CtlCouncilHistoryUI>().councilHistoryItemList[row].councilRound.Value));
    }

    /// <summary>
    /// Policies are numbered from 1, the list from 0.
    /// </summary>
    private CtlCouncilProclamationItem Row(int number) => client.Find("councilUI").Get<CtlCouncilUI>().proclamationItemList[number - 1];

    /// <summary>
    /// Presses the button on the main screen, so it is called when the city is in view, such as
    /// after a start or a return. The pauses let the screens settle before and after the press.
    /// </summary>
    private void OpenCouncil()
    {
        client.Advance(1);
        client.Click("mainUI/btnCouncil/(Button)");
        client.Advance(0.5);
    }

    /// <summary>Sets how many civilization points the player's brotherhood has.</summary>
    private void Fund(long points)
    {
        // The version rises with the points, so that the record can be told from the one the
        // device already has.
        server.Change("brotherhoods", ubid, own => own.Set(("civilizationRes", points), ("version", own["version"].n + 1)));
        client.Until(() => db.Long("brotherhood", "civilizationRes") == points, 60);
    }

    /// <summary>
    /// Edits the council's record on the server, raises its version and returns once the device has
    /// caught up. Without the wait, the next step would still work with the old council.
    /// </summary>
    private void Change(Action<BSONObject> change)
    {
        var version = server.World.Do(() =>
        {
            var tree = server.World.Store.Find("council", "");
            change(tree);
            tree.SetField("version", tree["version"].n + 1);
            server.World.Store.Keep("council", "", tree);
            return tree["version"].n;
        });
        // A later version is accepted too, since the server may change the council again before
        // the device asks.
        client.Until(() => db.Long("councils", "version") >= version, 60);
    }

    /// <summary>
    /// Reads the server's own record, which can differ from the device's copy while an answer is on
    /// its way.
    /// </summary>
    private long Council(Func<BSONObject, long> read) => server.World.Do(() => read(server.World.Store.Find("council", "")));
}

/// <summary>The council's screens. They show a council that the test has made up, not the one that the server keeps.</summary>
[Collection(ClientTrees.Name)]
public sealed class CouncilScreenTests : IDisposable
{
    private readonly TestClient client = TestClient.InCity();
    private readonly CtlCouncilUI screen;

    public CouncilScreenTests()
    {
        // With this interval no heartbeat falls due during a test, so none can bring a council
        // from elsewhere in place of the record below.
        game.heartbeatInterval = float.MaxValue;
        client.LoadCity();
        // Policy 1 is active and policy 2 is next in line: the respect of 50 just meets its
        // requirement. Policies 3 and 4 have their points as well, but have to wait for their
        // predecessors.
        game.d.db["councils"].SetField("current", new XSONObject("""
            {"respect":50,"civPoints":1000,"shopBuff":50,"policies":{"activeBuffPolicy":"policy1",
              "policy1":{"status":1,"funcNum":2,"requireType":1,"requireNum":25},"policy2":{"status":0,"funcNum":10,"requireType":1,"requireNum":50},
              "policy3":{"status":0,"funcNum":2,"requireType":1,"requireNum":50},"policy4":{"status":0,"funcNum":3,"funcStart":0,"funcEnd":0,"requireType":2,"requireNum":900}},
             "brotherhoods":[{"ubid":"b8","rank":1,"civPoints":250,"buff":1250,"brotherhoodInfo":{"rank":1,"brotherhoodIcon":"bro7","brotherhoodNation":"US","brotherhoodName":"Guard","president":"Fox"}},
              {"ubid":"b1","rank":2,"civPoints":0,"buff":300,"brotherhoodInfo":{"rank":2,"brotherhoodIcon":"bro4","brotherhoodNation":"FR","brotherhoodName":"Keepers","president":"Konstantin"}}]}
            """));
        client.UI.setPopupUI(client.UI.councilUI, "");
        client.Advance(0.5);
        screen = client.Find("councilUI").Get<CtlCouncilUI>();
    }

    private DataEngine game => client.Game;
    private XSONObject council => game.d.db["councils"]["current"];

    public void Dispose() => client.Dispose();

    [Fact]
    public void Seats_and_policies_follow_the_councils_record_and_allocate_no_memory_while_it_stays_the_same()
    {
        // The first seat gave 250 of the council's 1000 points, which is 25.0%, and its buff of
        // 1250 is shown as 12.5%. The second seat is the player's own brotherhood and has a row
        // style of its own. The third is vacant.
        Assert.Equal(["25.0% 12.5% row", "0.0% 3.0% rowReady", "- - - - row"], screen.memberItemList.Take(3).Select(row => $"{row.broContribution.Value} {row.broBuff.Value} {row.row.Style}"));
        Assert.Equal((game.lng.getText("Vacancy"), "SC3"), (screen.memberItemList[2].broName.Value, screen.memberItemList[2].rankIcon.SpriteName));
        client.Click("councilUI/policiesTab");
        client.Advance(0.5);
        // Measured after the screen has settled, when the rows already show the current record and
        // an update has nothing to change.
        Assert.Equal(0, Garbage.Of(screen.updateUI) + screen.proclamationItemList.Sum(row => Garbage.Of(row.updateUI)));

        council["policies"]["policy2"].Set(("funcNum", 15), ("requireNum", 1));
        // With a total of 0, a seat's share would be a division by zero. The row has to show 0.0%
        // instead.
        council.SetField("civPoints", 0);
        client.Advance(0.5);
        Assert.Contains("15%</color>" + game.lng.getText("BuffInTotal"), screen.proclamationItemList[1].proclamationDesc.Value);
        Assert.Equal("0.0%", screen.memberItemList[0].broContribution.Value);
        // The record contains no policy 5, so there is nothing to describe.
        Assert.Null(client.UI.getCouncilPolicyDesc(5));
        Assert.Equal(("2%", "50%"), (client.UI.getCouncilTotalWWBuff(), client.UI.getCouncilTotalShopBuff()));

        council.SetField("brotherhoods", XSONObject.arr);
        game.d.db["councils"].SetField("nextElection", game.d.serverTime + 60_000);
        client.Advance(0.5);
        Assert.True(client.Shows("councilUI/vacancyCover"));
        // The seats are still empty, but the election is no longer ahead, and that is enough to
        // take the cover away.
        game.d.db["councils"].SetField("nextElection", game.d.serverTime);
        client.Advance(0.5);
        Assert.False(client.Shows("councilUI/vacancyCover"));
    }

    /// <summary>The time is shown without hundredths of a second: on this button, they would be as large as the rest, and look like seconds.</summary>
    [Theory]
    [InlineData("EN", 40_000_000, "in 11:6:40")]
    [InlineData("JP", 754_560, "12:34後")]
    public void The_tribute_button_says_when_the_player_can_pay_again(string language, long wait, string told)
    {
        // 40,000,000 ms are 11 hours, 6 minutes and 40 seconds; the minutes get no leading zero.
        // 754,560 ms are 12 minutes and 34.56 seconds, shown without hours and without the 56
        // hundredths.
        game.lng.changeLngName(language);
        game.d.db["playerInfo"].SetField("councilTributeUntil", game.d.serverTime + wait);
        var button = client.Find("councilUI/respectButton").Get<BtnCouncilOpenRespect>();
        // Called directly, so that no time passes between setting the wait and reading the text.
        button.updateUI();
        Assert.Equal(told, button.titleText.Instead);
    }

    /// <summary>The council's president is the president of its leading brotherhood. The player belongs to "b1".</summary>
    [Theory]
    [InlineData("b8", "president", 2, 0)]
    [InlineData("b1", "officer", 2, 0)]
    [InlineData("b1", "president", 3, 0)]
    [InlineData("b1", "president", 4, 0)]
    [InlineData("b1", "president", 2, 1)]
    public void Only_the_councils_president_can_activate_policies_and_only_in_the_order_of_their_numbers(string leading, string rank, int policy, int status)
    {
        game.RankIn(rank);
        council["brotherhoods"][0].SetField("ubid", leading);
        // Takes the player's brotherhood off the second seat, so that it has the leading seat or
        // none.
        council["brotherhoods"][1].SetField("ubid", "b9");
        // Bypasses the button, so the rule has to hold in the method itself. Policies 3 and 4 fail
        // although the points suffice, because policy 2 isn't active.
        screen.proclamationItemList[policy - 1].activePolicy();
        Assert.Equal(status, game.getCouncilPolicyStatus(policy));
        // A refused attempt must not reach the server either: no command is queued.
        Assert.Equal(status, game.r.cmds.Count(command => command == nameof(RemoteDatabaseX.councilActivatePolicy)));
    }

    /// <summary>
    /// The president's device shows the mission's new run at once. The points of the last run are lost only after the server has agreed.
    /// </summary>
    [Fact]
    public void If_the_server_refuses_another_run_of_a_mission_the_president_keeps_his_points()
    {
        game.RankIn("president");
        council["brotherhoods"][0].SetField("ubid", "b1");
        council["brotherhoods"][1].SetField("ubid", "b9");
        // Policy 4 can be activated only when policy 3 is in force.
        council["policies"]["policy3"].SetField("status", 1);
        game.d.db["missions"].SetField("policy4", new XSONObject("""{"funcNum":3,"curPoints":250,"s1Claimed":true}"""));
        var before = council["policies"]["policy4"].deepClone();
        // The refusal comes first and has to leave everything as it was, or the second attempt
        // couldn't start from run 3 with 250 points.
        foreach (var agreed in new[] { false, true })
        {
            screen.proclamationItemList[3].activePolicy();
            // Both calls compare the player's run with the council's, which is now 4 instead of 3.
            // Neither may clear the points while the answer is outstanding, even when 0 points are
            // added.
            game.checkMissionFuncNum();
            game.addMissionPoints(4, 0);
            Assert.Equal((4, 250, true), (game.getCouncilPolicyFuncNum(4), game.getMissionPoints(4), game.d.db["missions"]["policy4"].Flag("s1Claimed")));
            // The server answers with the council's whole record.
            council["policies"].SetField("policy4", before.deepClone());
            if (agreed) council["policies"]["policy4"].SetField("funcNum", 4);
            game.checkMissionFuncNum();
            Assert.Equal(agreed ? 0 : 250, game.getMissionPoints(4));
        }
    }

    /// <summary>The screen has to notice that the player is no longer president, although the council's record stays the same.</summary>
    [Fact]
    public void A_player_who_isnt_allowed_to_activate_a_policy_reads_why_before_he_presses()
    {
        council["brotherhoods"][0].SetField("ubid", "b1");
        game.RankIn("president");
        client.Click("councilUI/policiesTab");
        client.Advance(0.5);
        var (reason, words) = (screen.proclamationItemList[1].issueReason, game.lng.getText("PolicyLeaderOnly"));
        Assert.False(reason.Object.Active);
        // Changes the player's rank and nothing in the council's record, so a screen that watches
        // the council alone would miss it.
        game.RankIn("officer");
        client.Advance(0.5);
        Assert.Equal((true, words), (reason.Object.Active, reason.words.Value));
        // Policy 4 can't be activated before policy 3, so its row gives that reason instead.
        Assert.NotEqual(words, screen.proclamationItemList[3].issueReason.words.Value);
    }

    [Fact]
    public void The_history_begins_with_the_latest_council()
    {
        var history = XSONObject.arr;
        // The record lists the oldest council first. The screen reverses this order, and a
        // council's number is its place in the record.
        foreach (var name in new[] { "Oak", "Elm", "Ash" })
            history.Add(new XSONObject($"[{{\"rank\":1,\"brotherhoodInfo\":{{\"rank\":1,\"brotherhoodIcon\":\"bro1\",\"brotherhoodNation\":\"FR\",\"brotherhoodName\":\"{name}\",\"president\":\"Fox\"}}}}]"));
        game.d.db["councils"].SetField("history", history);
        client.Click("councilUI/historyTab");
        client.Advance(0.5);
        // The list also holds rows that aren't in use; these are inactive.
        var rows = client.Find("councilHistoryUI").Get<CtlCouncilHistoryUI>().councilHistoryItemList.Where(row => row.Object.Active);
        Assert.Equal(["#3 Ash", "#2 Elm", "#1 Oak"], rows.Select(row => $"{row.councilRound.Value.Split(' ')[0]} {row.broName.Value}"));
    }

    [Fact]
    public void A_donation_is_rounded_and_never_more_than_the_brotherhood_still_has()
    {
        game.RankIn("president");
        var own = game.d.db["brotherhood"];
        own.SetField("civilizationRes", 1001);
        client.Click("councilUI/donateButton");
        client.Advance(0.3);
        var (form, slider) = (client.Find("councilDonateUI").Get<CtlCouncilDonateCiv>(), client.Find("councilDonateUI/sliderItem").Get<Slider>());
        Assert.False(form.donateBtn.Get<Button>().Interactable);
        // At 0 points the method does nothing, and the form stays open.
        form.doDonation();
        Assert.True(form.Object.Active);
        slider.Value = 0.5f;
        // Half of 1001 is 500.5, and the form offers 500.
        Assert.Equal("500", form.donationCount.Value);
        slider.Value = 1;
        // The points fall after the slider was set to 1001, as when another member has spent some.
        // The donation is cut to the remaining 300; otherwise the brotherhood would be left with
        // -701.
        own.SetField("civilizationRes", 300);
        form.doDonation();
        Assert.Equal((0, false), (own.Long("civilizationRes"), form.Object.Active));
    }
}
