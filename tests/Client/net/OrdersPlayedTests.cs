using System.Reflection;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>
/// All that a player can order from the server, at once, while something goes wrong: whatever it was, in the end each thing was paid and done, or neither, the
/// device and the server say the same, and nothing waits any more.
/// </summary>
[Collection(ClientTrees.Name)]
public sealed class OrdersPlayedTests : IDisposable
{
    /// <summary>A new command that takes, pays or promises something joins by a line.</summary>
    private static readonly Order[] orders =
    [
        new("protectStart", game => game.addShieldTime(XSONObject.Encode(2L)), "playerInfo.timeSand.curPoints", 7200, own => own["battles"]["protectUntil"].n > 0 ? 1 : 0, "ShieldRefused"),
        new("normalBattle", Fight, "battles.aiBattleCount", -1, own => own["reports"]["attackReports"].Count, "verificationFailed") { IsAwaited = true },
        new("updateGem", BuyResearch, "playerInfo.gem", 0, own => (int)own["playerInfo"]["civilizationRes"]["curPoints"].n / 1000, null),
        new("uploadCityBattleDetails", static game => game.March(OpenCity(game), static type => type == "cavalry" ? 90 : 0), "units.cavalry.own", 90,
            static (world, own) => world.Store.Ids("siege").Sum(city => world.Store.Find("siege", city)["armies"].list.Count(army => army["id"].str == own.Id)), "AttackTimeMissed"),
        new("rtsDeploy", static game => game.deployTroops("camp", "rallywest", "normal", game.d.db["units"], XSONObject.obj.With(("lightInfantry", 90))), "units.lightInfantry.own", 90,
            static (world, own) => (int)(world.Store.Find("rounds", Match)["places"]["rallywest"]["troops"][own.Id]?["lightInfantry"].n ?? 0) / 90, "MarchRefused"),
        new("rtsAccelerate", static game => game.accelerateMarch("march", "accelerate1"), "playerInfo.gem", 2,
            static (world, _) => world.Store.Find("rounds", Match)["marches"]["march"] is var march ? (int)(march["begin"].n + Way - march["end"].n) / 60_000 : 0, "AccelerateRefused"),
        new("joinRTSArena", static game => game.joinArena(game.getPlayerNation() + "-1", "Nation"), "playerInfo.money.curPoints", 2000,
            static own => own["wars"]?["arenas"].Count ?? 0, "ArenaRefused") { IsAwaited = true },
    ];

    /// <summary>A battle map on which the player is, too.</summary>
    private const string Match = "match-1";
    private const long Way = 180_000;

    /// <summary>They ask, or tell what the device has done already.</summary>
    private const string TakeNothing = """
        acceptMember applyBrotherhood autoRegister bindAccount brotherhoodActivateScroll brotherhoodAnnounce brotherhoodBarrackUpgrade brotherhoodBorrowUnits brotherhoodCreate
        brotherhoodGetList brotherhoodSearch brotherhoodSellItem brotherhoodTrain brotherhoodUpgradeBuff brotherhoodUpgradeInventoryV2 brotherhoodWantedRequest brotherhoodWarStatusCheck
        buildtrust confirmMessage councilActivatePolicy declineMember demoteOfficer donateCivToCouncil donateToBrotherhood feedback getArenaMatch getExpeditionMatch getFile getKeys
        getMissionRanks getRTSArenaStandardData getRandomBrotherhoodMatch getRandomBrotherhoodMemberMatch getRandomMatch getRank getTargetMatch getTranslationList handshake heartbeat
        heartbeatInit initRTSData initRTSSession kickMember login loginTest payRespectToCouncil pelmo promoteOfficer protectOver queryCitiesData
        queryCitiesDataByIDs quitBrotherhood register rtsMemo rtsRecall rtsStrike secureTunnelTest setInvitation unlockPlayers updateArenaBattleResult
        updateBattleResult updateBrotherhoodBattleHandle updateBrotherhoodBattleResult updateTimesand updateVIPPoints uploadCityBattleValue
        uploadMissionPoints uploadSingularSample uploadSyncData uploadTranslation
        """;

    private readonly TemporaryFolder[] devices = [new(), new()];
    private readonly TestServer server = new() { Now = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds() };
    private readonly Wire wire;
    private readonly HashSet<string> told = [];
    private readonly string name, password, id;
    private readonly Dictionary<string, long> before;
    private TestClient client;
    private int device;

    public OrdersPlayedTests()
    {
        wire = new Wire(server.Port);
        server.Server.Addresses.Game = wire.Port;
        client = new TestClient(server: server, data: devices[0].Path);
        client.PlayAsGuest();
        (name, password, id) = (game.d.username, game.d.password, game.d.uuid);
        server.Ripen(id);
        lock (Database.gate)
        {
            db["buildings"].Set(("palaceLv", 4), ("barrackLv", 4));
            db["playerInfo"].SetField("gem", 5000);
            db["playerInfo"]["timeSand"].Set(("maxPoints", 90_000), ("curPoints", 40_000));
            db["playerInfo"]["civilizationRes"].Set(("maxPoints", 2000), ("curPoints", 200));
            db["playerInfo"]["material"].SetField("curPoints", 50_000);
            db["battles"].SetField("gloryMedals", 100);
            db.Arm(4, 150);
            foreach (var type in new[] { "lightInfantry", "cavalry" }) db["units"][type].SetField("own", 100);
        }
        server.World.Do(() => server.World.Players.Find(id).Honor = 100);
        game.createBrotherhood("Oak", "bro1", "FR", "");
        client.Until(() => game.getUBID() != "" && game.cityXSON.Count > 0 && db["citiesCache"]["nearby"].Count > 0 && !game.citiesDataHandling, 60);
        Settle();
        EnterMap();
        before = orders.Select(static order => order.Stock).Distinct().ToDictionary(static stock => stock, Stored);
    }

    private DataEngine game => client.Game;
    private XSONObject db => game.d.db;

    public void Dispose()
    {
        client.Dispose();
        wire.Dispose();
        server.Dispose();
        foreach (var folder in devices) folder.Dispose();
    }

    [Fact]
    public void Every_command_is_tried()
    {
        var commands = typeof(SocketCallbackHandler).GetMethods().Select(static method => method.Name).Where(static name => name.EndsWith("EncodeRequest")).Select(static name => name[..^13]);
        Assert.Equal(commands.Order(), TakeNothing.Split((char[])null, StringSplitOptions.RemoveEmptyEntries).Concat(orders.Select(static order => order.Command)).Order());
    }

    [Fact]
    public void A_refused_order_gives_back_what_it_took_and_tells_so()
    {
        Answer("verificationFailed");
        GiveAll();
        Settle();
        Check(done: 0);
        Assert.Equal(orders.Where(static order => order.Refused is not null).Select(order => game.lng.getText(order.Refused)).Distinct().Except(told), []);
    }

    [Fact]
    public void An_order_that_the_server_couldn_t_take_goes_again()
    {
        Answer("serviceUnavailable");
        GiveAll();
        Settle();
        wire.Instead = static _ => null;
        for (var times = 0; times < 3; times++) Settle();
        Check(done: 1, awaited: 0);
    }

    [Fact]
    public void A_full_disk_delays_orders_and_loses_none()
    {
        server.DiskIsFull = true;
        GiveAll();
        client.Advance(3);
        server.DiskIsFull = false;
        for (var times = 0; times < 3; times++) Settle();
        Check(done: 1, awaited: 0);
    }

    /// <summary>After so many frames he is killed; all replies but the first ones are lost until then.</summary>
    [Theory]
    [InlineData(0, 9, false), InlineData(3, 9, true), InlineData(60, 0, true), InlineData(60, 1, false), InlineData(60, 1, true), InlineData(60, 2, true)]
    public void Whoever_is_killed_finds_his_orders_finished_or_never_given(int frames, int answered, bool moves)
    {
        wire.Reply = reply => Interlocked.Decrement(ref answered) >= 0 ? [reply] : [];
        GiveAll();
        for (var frame = 0; frame < frames; frame++) client.Advance(Clock.FrameLength);
        client.Dispose();
        wire.Reply = static reply => [reply];
        if (moves) device = 1 - device;
        client = new TestClient(server: server, data: devices[device].Path);
        if (!File.Exists(Path.Combine(client.Platform.DataFolder, "auth.db"))) client.LogIn(name, password);
        client.Until(() => client.UI.initFinished && client.UI.sceneLoaded, 60);
        for (var times = 0; times < 2; times++) Settle();
        Check(done: null);
    }

    [Fact]
    public void A_device_that_another_one_has_replaced_orders_nothing()
    {
        var other = new Device(server.Port) { Uuid = id, Name = name, Password = password };
        other.ShakeHands();
        Assert.NotNull(other.LogIn());
        GiveAll();
        client.Until(() => !game.r.globalStatus, 10);
        Assert.Equal(game.lng.getText("multiLogin"), game.r.maintenanceMsg);
        Assert.All(orders, order => Assert.Equal((order.Command, before[order.Stock], 0), (order.Command, Stored(order.Stock), Done(order))));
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

    /// <summary>Some of his soldiers march there.</summary>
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

    /// <summary>The one to which the way takes the least, for an hour or more.</summary>
    private static string OpenCity(DataEngine game) => game.cityXSON.keys
        .Where(id => game.getCityDeployTS(id) >= 0 && game.isCityDeployable(id, game.cityData.Int(id, "st")) && game.cityXSON[id].Long("pu2") > game.d.serverTime - 2_400_000).MinBy(game.getCityDeployTS);

    private void GiveAll()
    {
        foreach (var order in orders) order.Give(game);
    }

    /// <summary>Answers all orders in the server's place.</summary>
    private void Answer(string reason) => wire.Instead = request =>
    {
        var key = game.r.tempkeyArray;
        var (naked, secret) = Frame.Split(request.AsSpan(Frame.LengthSize));
        return naked["c"]?.str == "bluebird" && Frame.Open(secret, key).HasField("syncKey")
            ? Frame.Join(Row.Of(("c", "bluebird"), ("xioServerURI", game.r.xioServerURI)), Frame.Seal(Row.Of(("request", "failed"), ("failReason", reason)), key)) : null;
    };

    /// <summary>Until the server has heard of all, and all is answered.</summary>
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

    /// <param name="done">How often each order counts; null for once or never. What the device does alone is done in any case.</param>
    /// <param name="awaited">The same of those whose answer the player waits for.</param>
    private void Check(int? done, int? awaited = null)
    {
        Assert.Empty(db["playerInfo"]["orders"].keys);
        foreach (var order in orders)
        {
            var times = done is null ? Done(order) : order.Refused is null ? 1 : order.IsAwaited ? awaited ?? done.Value : done.Value;
            Assert.InRange(times, 0, 1);
            Assert.Equal((order.Command, times), (order.Command, Done(order)));
        }
        foreach (var takers in orders.GroupBy(static order => order.Stock))
        {
            var (price, asTablesSay) = (takers.Sum(order => order.Price * Done(order)), takers.Sum(order => order.Price == 0 ? Done(order) : 0));
            var device = takers.Key.Split('.').Aggregate(db, static (node, name) => node[name]).GetNumber();
            Assert.Equal((takers.Key, asTablesSay, asTablesSay), (takers.Key, More(device), More(Stored(takers.Key))));

            // Stores fill a little meanwhile.
            int More(long left) => before[takers.Key] - price - left is var more && asTablesSay > 0 ? Math.Sign(more) : (int)Math.Round(more / (double)takers.Max(static order => Math.Max(1, order.Price)));
        }
    }

    private long Stored(string path) => server.World.Do(() =>
    {
        var names = path.Split('.');
        return names.Skip(1).Aggregate(server.World.Players.Find(id)[names[0]], static (node, name) => node[name]).n;
    });

    private int Done(Order order) => server.World.Do(() => order.Done(server.World, server.World.Players.Find(id)));

    /// <param name="Command">The link's operation.</param>
    /// <param name="Give">What the player presses.</param>
    /// <param name="Stock">Where the price comes from, in his database.</param>
    /// <param name="Price">How much it is; 0 for whatever the tables say.</param>
    /// <param name="Done">How often the server has done it.</param>
    /// <param name="Refused">The text that tells him of a no; null for what the device does alone, and only tells.</param>
    private sealed record Order(string Command, Action<DataEngine> Give, string Stock, long Price, Func<World, Player, int> Done, string Refused)
    {
        public Order(string command, Action<DataEngine> give, string stock, long price, Func<Player, int> done, string refused) : this(command, give, stock, price, (_, own) => done(own), refused)
        {
        }

        /// <summary>The player waits for the answer: a server that couldn't give one has said no.</summary>
        public bool IsAwaited { get; init; }
    }
}
