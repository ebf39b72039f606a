using System.Reflection;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>
/// Orders are commands that take something from the player, or pay or promise him something. These tests give the server all possible
/// orders at once, while something goes wrong. In the end, every order that was paid for has been carried out, and no other. The device
/// and the server agree, and no order is still waiting.
/// </summary>
public sealed class OrdersPlayedTests : InterruptedGame
{
    /// <summary>The orders to test. Add a line for each new command that takes, pays or promises something.</summary>
    private static readonly Order[] orders =
    [
        new("protectStart", game => game.addShieldTime(XSONObject.Encode(2L)), "playerInfo.timeSand.curPoints", 7200, own => own["battles"]["protectUntil"].n > 0 ? 1 : 0, "ShieldRefused"),
        new("updateGem", BuyResearch, "playerInfo.gem", 0, own => (int)own["playerInfo"]["civilizationRes"]["curPoints"].n / 1000, null),
        new("uploadCityBattleDetails", static game => game.March(OpenCity(game), static type => type == "cavalry" ? 90 : 0), "units.cavalry.own", 90,
            static (world, own) => world.Store.Ids("siege").Sum(city => world.Store.Find("siege", city)["armies"].list.Count(army => army["id"].str == own.Id)), "MarchRefused"),
        new("rtsDeploy", static game => game.deployTroops("camp", "rallywest", "normal", game.d.db["units"], XSONObject.obj.With(("lightInfantry", 90))), "units.lightInfantry.own", 90,
            static (world, own) => (int)(world.Store.Find("rounds", Match)["places"]["rallywest"]["troops"][own.Id]?["lightInfantry"].n ?? 0) / 90, "MarchRefused"),
        // Soldiers can't march away while the army is fighting, so the battle comes after both marches.
        new("normalBattle", Fight, "battles.aiBattleCount", -1, own => own["reports"]["attackReports"].Count, "DeedTooLate") { IsAwaited = true },
        new("rtsAccelerate", static game => game.accelerateMarch("march", "accelerate1"), "playerInfo.gem", 2,
            static (world, _) => world.Store.Find("rounds", Match)["marches"]["march"] is var march ? (int)(march["begin"].n + Way - march["end"].n) / 60_000 : 0, "AccelerateRefused"),
        new("joinRTSArena", static game => game.joinArena(game.getPlayerNation() + "-1", "Nation"), "playerInfo.money.curPoints playerInfo.material.curPoints", 2000,
            static own => own.SectionOrNull("wars")?["arenas"].Count ?? 0, "ArenaRefused") { IsAwaited = true },
        new("donateToBrotherhood", static game => game.donateToBrotherhood(new XSONObject("""{"resource":{},"scroll":{},"compoundScroll":{},"item":{"item1":5}}""")), "items.item1.count", 5,
            static (world, own) => (int)(Brotherhood(world, own)["items"]["item1"]?["count"].n ?? 0) / 5, "BroDonationRefused"),
        new("brotherhoodBorrowUnits", static game => game.borrowBroUnits("lightInfantry", 2, 2), "units.broArmy.own", -2,
            static (world, own) => Brotherhood(world, own)["borrowHistory"].Count, "BorrowLate"),
        new("brotherhoodWantedRequest", AskForRevenge, null, 0, static (world, own) => Brotherhood(world, own)["wantedList"].Count, "BroWantedRefused"),
        new("payRespectToCouncil", PayTribute, "playerInfo.money.curPoints", 2000, static (world, own) => world.Store.Find("account", own.Id)["nextTribute"]?.n > 0 ? 1 : 0, "TributeRefused"),
        new("uploadMissionPoints", static game => game.miss.bet("gem", 10), "missions.policy4.curPoints", -20,
            static (world, own) => (int)world.Missions.Points("player", own.Id) / 20, "MissionPointsRefused"),
        new("feedback", WriteOpinion, null, 0, static (world, _) => world.Store.Ids("feedback").Count, "FeedbackRefused"),
        new("brotherhoodCreate", static game => game.createBrotherhood("Elm", "bro1", "FR", ""), "playerInfo.material.curPoints", 20_000,
            static own => own["interact"]["ubid"].str != "" ? 1 : 0, "verificationFailed") { IsAwaited = true, Founds = true },
    ];

    private const string Raid = "raid";

    /// <summary>A battle map that the player has joined.</summary>
    private const string Match = "match-1";
    private const long Way = 180_000;

    /// <summary>
    /// The commands that aren't orders: they take, pay and promise nothing, or only report what the device has already done.
    /// </summary>
    private const string TakeNothing = """
        acceptMember applyBrotherhood autoRegister bindAccount brotherhoodGetList brotherhoodSearch brotherhoodUpgradeInventoryV2 brotherhoodWarStatusCheck buildtrust
        confirmMessage declineMember demoteOfficer getArenaMatch getExpeditionMatch getFile getKeys getMissionRanks getRTSArenaStandardData getRandomBrotherhoodMatch
        getRandomBrotherhoodMemberMatch getRandomMatch getRank getTargetMatch getTranslationList handshake heartbeat heartbeatInit initRTSData initRTSSession kickMember login
        loginTest pelmo promoteOfficer protectOver queryCitiesData queryCitiesDataByIDs quitBrotherhood register rtsMemo rtsRecall rtsStrike secureTunnelTest setInvitation
        unlockPlayers updateArenaBattleResult updateBattleResult updateBrotherhoodBattleHandle updateBrotherhoodBattleResult updateTimesand updateVIPPoints uploadCityBattleValue
        uploadSingularSample uploadSyncData uploadTranslation
        """;

    private readonly HashSet<string> told = [];
    private readonly string id;

    /// <summary>
    /// The time sand that the march to the city costs, in addition to the soldiers. It isn't always the same, because a different city is open each hour.
    /// </summary>
    private long sand;

    /// <summary>The test's orders, and what the player had before giving them.</summary>
    private Order[] given;
    private Dictionary<string, long> before;

    public OrdersPlayedTests()
    {
        id = game.d.uuid;
        server.Ripen(id);
        lock (Database.gate)
        {
            db["buildings"].Set(("palaceLv", 4), ("barrackLv", 4));
            db["playerInfo"].SetField("gem", 5000);
            db["playerInfo"]["timeSand"].Set(("maxPoints", 90_000), ("curPoints", 40_000));
            db["playerInfo"]["civilizationRes"].Set(("maxPoints", 2000), ("curPoints", 200));
            db["playerInfo"]["material"].SetField("curPoints", 50_000);
            db["playerInfo"]["money"].SetField("maxPoints", 200_000);
            db["playerInfo"].SetField("maxPopulation", 1000);
            db["items"]["item1"].SetField("count", 100);
            // Gems from the council would hide what the orders cost.
            db["gameSettings"].SetField("maxCouncilGem", 0);
            db["battles"].SetField("gloryMedals", 100);
            db.Arm(4, 150);
            foreach (var type in new[] { "lightInfantry", "cavalry" }) db["units"][type].SetField("own", 100);
        }
        server.World.Do(() =>
        {
            var own = server.World.Players.Find(id);
            own.Honor = 100;
            own.Report(new BSONObject($$$"""
                {"urid":"{{{Raid}}}","mode":"normal","broRevengeRequested":false,"stars":0,"attackerName":"Ben","attackerPlayerInfo":{"uuid":"b","nation":"FR"},
                "oppLootMoney":0,"oppLootMaterial":0,"oppLootCivRes":0,"defenderUnitsLost":{}}
                """));
        });
        game.createBrotherhood("Oak", "bro1", "FR", "");
        client.Until(() => game.getUBID() != "" && game.cityXSON.Count > 0 && db["citiesCache"]["nearby"].Count > 0 && !game.citiesDataHandling && game.getCouncilMissionStatus(4), 60);
        Settle();
        EnterMap();
        Choose(static order => !order.Founds);
    }

    [Fact]
    public void Every_command_has_an_order_here_or_is_known_to_take_nothing()
    {
        var tried = TakeNothing.Split((char[])null, StringSplitOptions.RemoveEmptyEntries).Concat(orders.Select(static order => order.Command))
            .Concat(SharedRecordsPlayedTests.Deeds.Keys).ToList();
        var untried = ServiceTests.Commands.Except(tried).ToList();
        Assert.True(untried.Count == 0, $"Each of these commands needs a line in {nameof(orders)}, or a place in {nameof(TakeNothing)} if it takes, pays and promises nothing: {string.Join(", ", untried)}");
        Assert.Empty(tried.Except(ServiceTests.Commands));
        Assert.Equal(tried.Distinct(), tried);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void The_player_learns_of_each_refusal_and_gets_the_price_back(bool founds)
    {
        if (founds) Leave();
        Answer("verificationFailed");
        GiveAll();
        Settle();
        Check(done: 0);
        Assert.Equal(given.Where(static order => order.Refused is not null).Select(order => game.lng.getText(order.Refused)).Distinct().Except(told), []);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void An_order_is_sent_again_after_the_server_couldnt_take_it(bool founds)
    {
        if (founds) Leave();
        Answer("serviceUnavailable");
        GiveAll();
        Settle();
        wire.Instead = static _ => null;
        for (var times = 0; times < 3; times++) Settle();
        Check(done: 1, awaited: 0);
    }

    /// <summary>A device that has just woken up doesn't know the right time until its next heartbeat, and the server refuses old orders.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void An_order_given_right_after_the_machine_wakes_up_is_accepted_but_one_from_just_before_it_fell_asleep_is_too_old(bool hasSlept)
    {
        game.clock = new MachineClock(() => server.Now.Value);
        Choose(static order => order.Command is "protectStart" or "uploadCityBattleDetails" or "rtsDeploy");
        if (!hasSlept) GiveAll();
        server.Now += 10 * 60_000;
        if (hasSlept) GiveAll();
        for (var times = 0; times < 3; times++) Settle();
        Assert.All(given, order => Assert.Equal((order.Command, hasSlept ? 1 : 0), (order.Command, Done(order))));
    }

    /// <summary>The answer comes so late that the player no longer waits for it. A moment later, the list will show that he is in the war.</summary>
    [Fact]
    public void Nobody_pays_twice_for_a_war_because_he_has_tried_to_enter_it_again()
    {
        Choose(static order => order.Command == nameof(RemoteDatabaseX.joinRTSArena));
        player["civilizationRes"].SetField("curPoints", 2000);
        LoseReplies(1);
        GiveAll();
        client.Advance(5);
        Mend();
        client.Until(() => player["orders"].Count == 0, 60);
        GiveAll();
        Settle();
        Check(done: 1);
    }

    /// <summary>The server can't take the player's gift to his brotherhood yet. Meanwhile, he leaves the brotherhood and founds another one.</summary>
    [Fact]
    public void A_gift_reaches_only_the_brotherhood_for_which_it_was_given()
    {
        Choose(static order => order.Command == nameof(RemoteDatabaseX.donateToBrotherhood));
        Answer("serviceUnavailable", "donationInfo");
        GiveAll();
        Settle();
        game.r.quitBrotherhood(Row.Of(("memberID", id)));
        client.Until(() => game.getUBID() == "", 30);
        game.createBrotherhood("Elm", "bro1", "FR", "");
        client.Until(() => game.getUBID() != "", 30);
        wire.Instead = static _ => null;
        for (var times = 0; times < 4; times++) Settle();
        Check(done: 0);
        Assert.Contains(game.lng.getText("BroDonationRefused"), told);
    }

    [Fact]
    public void A_full_disk_delays_orders_but_none_is_lost()
    {
        server.DiskIsFull = true;
        GiveAll();
        client.Advance(3);
        server.DiskIsFull = false;
        for (var times = 0; times < 3; times++) Settle();
        Check(done: 1, awaited: 0);
    }

    /// <summary>
    /// When the answer to his order comes, he is doing something else, so the battle map doesn't open. Or he goes back to his city, and perhaps on to another war,
    /// while his device asks for the map again, as it does after each reconnection. The answer may never come.
    /// </summary>
    [Theory, InlineData(false, false), InlineData(true, false), InlineData(true, true), InlineData(true, false, true)]
    public void A_player_who_doesnt_see_his_war_is_told_what_happens_there(bool leaves, bool goesOn, bool asksInVain = false)
    {
        var war = game.getPlayerNation() + "-1";
        Choose(static order => order.Command == nameof(RemoteDatabaseX.joinRTSArena));
        client.Until(() => game.rtsX.isConnected, 30);
        if (!leaves) LoseReplies(1);
        GiveAll();
        if (leaves)
        {
            client.Until(() => client.UI.RTSUI.Active && !client.UI.waiting, 30);
            client.UI.exitRTSSignal = true;
            if (asksInVain) client.Until(() => game.activeUAID is null && game.r.isIdle, 30);
            LoseReplies(0);
            game.askForArena(war);
            client.UI.waiting = asksInVain;
        }
        client.Advance(goesOn ? 1 : 5);
        Assert.False(client.UI.waiting);
        if (goesOn) (client.UI.enterRTSUAID, client.UI.enterRTSSignal, game.activeUAID) = (Match, true, Match);
        Mend();
        client.Until(() => player["orders"].Count == 0, 60);
        Settle();
        Assert.Equal(goesOn, client.UI.RTSUI.Active);
        server.World.Do(() =>
        {
            var map = server.World.Store.Find("rounds", war).Copy();
            var rival = map["seats"].keys.First(seat => map["seats"][seat].Flag("computer"));
            map["places"]["rome"].Set(("holder", id), ("fight", ""), ("troops", Row.Of((id, Row.Of(("lightInfantry", 10))))));
            map["marches"].SetField("attack", Row.Of(
                ("owner", rival), ("source", "rallywest"), ("target", "rome"), ("soldiers", Row.Of(("lightInfantry", 5000))), ("begin", server.Now.Value), ("end", server.Now.Value + 500)));
            server.World.Store.Keep("rounds", war, map.Set(("nextMove", long.MaxValue)));
        });
        // In one step, it would seem that the server has slept, and that nobody has seen anything.
        for (var step = 0; step < 10; step++) server.Now += 30_000;
        server.Guest().Ask("ServiceRTSOperation", $"\"cmd\":\"getRTSArenaStandardData\",\"uaid\":\"{war}\"");
        Assert.InRange(server.World.Do(() => server.World.Store.Find("rounds", war).Long("seats", id, "missed", "fallen")), 1, 10);
    }

    /// <summary>The game is killed after a number of frames; until then, all replies except the first few are lost.</summary>
    [Theory]
    [InlineData(0, 9, false), InlineData(3, 9, true), InlineData(60, 0, true), InlineData(60, 1, false), InlineData(60, 1, true), InlineData(60, 2, true), InlineData(60, 1, true, true)]
    public void After_the_game_was_killed_each_order_is_either_finished_or_was_never_given(int frames, int answered, bool moves, bool founds = false)
    {
        if (founds) Leave();
        LoseReplies(answered);
        GiveAll();
        for (var frame = 0; frame < frames; frame++) client.Advance(Clock.FrameLength);
        Kill(moves);
        Mend();
        Open();
        for (var times = 0; times < 2; times++) Settle();
        Check(done: null);
    }

    /// <summary>The unknown order comes from the player's other device, which has a newer version of the game.</summary>
    [Fact]
    public void An_order_that_this_version_doesnt_know_waits_without_holding_up_the_others()
    {
        Choose(static order => order.Command == "protectStart");
        lock (Database.gate) player["orders"].SetField("later", new XSONObject("""{"command":"unheardOf","request":{"amount":5,"syncKey":"later"},"takes":{"resource":{"money":5}},"at":1}"""));
        Settle();
        Kill(moves: true);
        Open();
        GiveAll();
        for (var times = 0; times < 2; times++) Settle();
        Assert.Equal((1, "later"), (Done(given[0]), string.Join(' ', player["orders"].keys)));
    }

    [Fact]
    public void A_player_who_is_logged_in_again_while_he_enters_a_war_causes_no_error()
    {
        using var log = new LogLines();
        Choose(static order => order.Command == nameof(RemoteDatabaseX.joinRTSArena));
        LoseReplies(1);
        GiveAll();
        for (var frame = 0; frame < 5; frame++) client.Advance(Clock.FrameLength);
        game.needReLogin = true;
        Mend();
        client.Until(() => !client.UI.initFinished, 30);
        client.Until(() => client.UI.initFinished && !client.UI.waiting, 60);
        Settle();
        Check(done: 1);
        Assert.DoesNotContain(log.Errors, static line => line.Contains("NullReference"));
    }

    [Fact]
    public void A_device_gives_no_orders_after_another_device_has_taken_over()
    {
        var other = new Device(server.Port) { Uuid = id, Name = game.d.username, Password = game.d.password };
        other.ShakeHands();
        Assert.NotNull(other.LogIn());
        GiveAll();
        client.Until(() => !game.r.globalStatus, 10);
        Assert.Equal(game.lng.getText("multiLogin"), game.r.maintenanceMsg);
        Assert.All(given, order => Assert.Equal((order.Command, 0), (order.Command, Done(order))));
        Assert.All(before, stock => Assert.Equal((stock.Key, stock.Value), (stock.Key, Stored(stock.Key))));
    }

    private void Choose(Func<Order, bool> which)
    {
        given = [.. orders.Where(which)];
        before = given.SelectMany(static order => order.Stocks).Distinct().ToDictionary(static stock => stock, Stored);
    }

    /// <summary>Makes the player leave his brotherhood, so that the test can give the order to found another one.</summary>
    private void Leave()
    {
        game.r.quitBrotherhood(Row.Of(("memberID", id)));
        client.Until(() => game.getUBID() == "", 30);
        Settle();
        Choose(static order => order.Founds);
    }

    private static void Fight(DataEngine game)
    {
        game.generateAIPlayer();
        game.addAttackTarget("campaign", "ai");
        game.checkAttackTargets();
    }

    private static void BuyResearch(DataEngine game)
    {
        game.gemRequestBuyResource("refillResource", "civilizationRes", 1000, "");
        Assert.True(game.doGemUsage());
    }

    private static void AskForRevenge(DataEngine game)
    {
        game.u.ctlMessageUI.activeDefenseURID = Raid;
        game.u.root.GetInChildren<CtlDefenseReportUI>().broRevengeRequest();
    }

    private static void PayTribute(DataEngine game)
    {
        var tribute = game.u.root.GetInChildren<CtlCouncilPayRespect>();
        tribute.resetUI();
        tribute.doDonation();
    }

    private static void WriteOpinion(DataEngine game)
    {
        game.u.ctlFeedbackUI.feedbackText = "More walls";
        game.u.ctlFeedbackUI.sendFeedback();
    }

    /// <summary>Puts the player on a battle map, where one of his soldiers is marching.</summary>
    private void EnterMap()
    {
        var friend = server.Guest();
        friend.Ask("ServiceRTSOperation", $"\"cmd\":\"joinArena\",\"uaid\":\"{Match}\"");
        server.World.Do(() =>
        {
            var (store, now) = (server.World.Store, server.Now.Value);
            var match = store.Find("rounds", Match).Copy();
            match["seats"].SetField(id, match["seats"][friend.Uuid].Copy());
            match["marches"].SetField("march", Row.Of(("number", 1), ("owner", id), ("source", "rallywest"), ("target", "sydney"), ("soldiers", Row.Of(("navy", 1))),
                ("begin", now), ("end", now + Way), ("channel", ""), ("retreats", false), ("there", false)));
            store.Keep("rounds", Match, match.Set(("nextMove", long.MaxValue)));
        });
        game.activeUAID = Match;
    }

    /// <summary>The city that is cheapest to reach among those that opened less than 40 minutes ago.</summary>
    private static string OpenCity(DataEngine game) => game.cityXSON.keys
        .Where(id => game.getCityDeployTS(id) >= 0 && game.isCityDeployable(id, game.cityData.Int(id, "st")) && game.cityXSON[id].Long("pu2") > game.d.serverTime - 2_400_000).MinBy(game.getCityDeployTS);

    private void GiveAll()
    {
        if (given.Any(isArmy)) sand = game.getCityDeployTS(OpenCity(game));
        foreach (var order in given) order.Give(game);
    }

    /// <summary>Makes all requests with this field fail before they reach the server. Every order has a "syncKey".</summary>
    private void Answer(string reason, string field = "syncKey") => wire.Instead = request =>
    {
        var key = game.r.tempkeyArray;
        var (naked, secret) = Frame.Split(request.AsSpan(Frame.LengthSize));
        return naked["c"]?.str == "bluebird" && Frame.Open(secret, key).HasField(field)
            ? Frame.Join(Row.Of(("c", "bluebird"), ("xioServerURI", game.r.xioServerURI)), Frame.Seal(Row.Of(("request", "failed"), ("failReason", reason)), key)) : null;
    };

    /// <summary>Waits until the server knows all orders and has answered them.</summary>
    private void Settle()
    {
        client.Until(() => game.sync.allowHeartbeat && game.r.cmds.Count == 0, 60);
        game.d.timer = 200;
        for (var frame = 0; frame < 45; frame++)
        {
            client.Advance(Clock.FrameLength);
            told.UnionWith(client.UI.toastMsg.toastQueue.Select(static toast => toast["msg"].str));
        }
        client.Until(() => game.sync.allowHeartbeat && game.r.cmds.Count == 0, 60);
    }

    /// <param name="done">How often each order must have been carried out. Orders that only report what the device did by itself are an exception: they
    /// must have been carried out once. If this is null, each order of either kind may have been carried out once or not at all.</param>
    /// <param name="awaited">The same for orders whose answer the player waits for, if the number is different for them.</param>
    private void Check(int? done, int? awaited = null)
    {
        Assert.Empty(db["playerInfo"]["orders"].keys);
        foreach (var order in given)
        {
            var times = done is null ? Done(order) : order.Refused is null ? 1 : order.IsAwaited ? awaited ?? done.Value : done.Value;
            Assert.InRange(times, 0, 1);
            Assert.Equal((order.Command, times), (order.Command, Done(order)));
        }
        foreach (var stock in before.Keys)
        {
            var takers = given.Where(order => order.Stocks.Contains(stock)).ToList();
            var (price, asTablesSay) = (takers.Sum(order => order.Price * Done(order)), takers.Sum(order => order.Price == 0 ? Done(order) : 0));
            if (stock == "playerInfo.timeSand.curPoints") price += sand * given.Where(isArmy).Sum(Done);
            var device = db.Long(stock.Split('.'));
            Assert.Equal((stock, asTablesSay, asTablesSay), (stock, More(device), More(Stored(stock))));

            // The city produces a little during the test, so small differences are ignored.
            int More(long left) => before[stock] - price - left is var more && asTablesSay > 0 ? Math.Sign(more) : (int)Math.Round(more / (double)takers.Max(static order => Math.Max(1, Math.Abs(order.Price))));
        }
    }

    private long Stored(string path) => server.World.Do(() =>
    {
        var names = path.Split('.');
        return names.Skip(1).Aggregate(server.World.Players.Find(id)[names[0]], static (node, name) => node?[name])?.n ?? 0;
    });

    private static bool isArmy(Order order) => order.Command == nameof(RemoteDatabaseX.uploadCityBattleDetails);

    private static BSONObject Brotherhood(World world, Player own) => world.Store.Find("brotherhoods", own["interact"]["ubid"].str);

    private int Done(Order order) => server.World.Do(() => order.Done(server.World, server.World.Players.Find(id)));

    /// <param name="Command">The name of the link's operation.</param>
    /// <param name="Give">Gives the order, as a press of the button would.</param>
    /// <param name="Stock">Where the player's database holds the money, soldiers or items that the order takes. Several paths are
    /// separated by spaces, and the order takes the full price from each. Null if nothing is taken.</param>
    /// <param name="Price">The price. It is negative for what the player gets, and 0 for a price from the tables.</param>
    /// <param name="Done">Returns how often the server has carried out the order.</param>
    /// <param name="Refused">The text that tells the player about a refusal; null for what the device does by itself and only reports.</param>
    private sealed record Order(string Command, Action<DataEngine> Give, string Stock, long Price, Func<World, Player, int> Done, string Refused)
    {
        public Order(string command, Action<DataEngine> give, string stock, long price, Func<Player, int> done, string refused) : this(command, give, stock, price, (_, own) => done(own), refused)
        {
        }

        public string[] Stocks => Stock?.Split(' ') ?? [];

        /// <summary>Whether the player waits for the answer. If he does, "serviceUnavailable" counts as a refusal.</summary>
        public bool IsAwaited { get; init; }

        /// <summary>Whether the order founds a brotherhood.</summary>
        public bool Founds { get; init; }
    }
}
