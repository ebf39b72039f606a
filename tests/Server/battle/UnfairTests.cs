using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>What is tried beside the game brings nobody anything, and costs nobody else more than a fair battle.</summary>
[Collection(ClientTrees.Name)]
public sealed class UnfairTests : IDisposable
{
    private const int Soldiers = 100, Money = 10_000;

    private readonly TestServer server = new(now: 1_900_000_000_000);
    private readonly Device victim, raider;
    private int beats;

    public UnfairTests()
    {
        (victim, raider) = (server.Guest(), server.Guest());
        server.Arm(raider, "\"units\":{\"navy\":{\"own\":400,\"unitPhase\":1,\"atk\":500,\"health\":1380,\"atkSpeed\":100,\"atkAccuracy\":50}}");
        Upload(victim, Soldiers, Money);
        server.World.Do(() => server.World.Players.Find(victim.Uuid)["battles"].SetField("protectUntil", 0));
    }

    public void Dispose() => server.Dispose();

    /// <summary>Whichever way the owner hears of it.</summary>
    [Theory]
    [InlineData("heartbeat")]
    [InlineData("log-in")]
    [InlineData("log-in that ends at once")]
    [InlineData("restart before the next upload")]
    public void What_attackers_take_is_gone_at_once_and_once(string way)
    {
        server.Arm(raider, "\"units\":{\"lightInfantry\":{\"own\":60,\"unitPhase\":1,\"atk\":50,\"health\":138,\"atkSpeed\":100,\"atkAccuracy\":50}}");
        var reports = Enumerable.Range(0, 5).Select(_ => server.Fight(raider, victim.Uuid, "normal")).ToList();
        var left = (Soldiers - reports.Sum(report => report["defenderUnitsLost"]["lightInfantry"]?.n ?? 0), Money - reports.Sum(report => report["oppLootMoney"].n));
        Assert.InRange(left.Item1, 1, Soldiers - 5);
        Assert.InRange(left.Item2, 1, Money - 5);
        Assert.Equal(left, Stored());

        if (way.StartsWith("log-in"))
        {
            var next = new Device(server.Port) { Uuid = victim.Uuid, Name = victim.Name, Password = victim.Password };
            next.ShakeHands();
            var database = next.LogIn();
            Assert.Equal(left, Of(database["playerInfo"], database["units"]));
            Assert.All(database["battles"]["defenseReports"].list, report => Assert.True(report["handled"].b));
            Assert.Equal(5, database["battles"]["defenseReports"].Count);
            if (way == "log-in")
            {
                Assert.Equal(0, Upload(next, left.Item1, left.Item2, database["playerInfo"]["syncKeys"].Print(), enters: true).Count);
                Assert.Equal(left, Stored());
                return;
            }
            // The first device goes on, and knows nothing.
            victim.ShakeHands();
        }
        var told = Upload(victim, Soldiers, Money, enters: way != "heartbeat");
        Assert.Equal(left, Stored());
        Assert.Equal(5, told.Count);
        if (way.StartsWith("restart"))
        {
            victim.ShakeHands();
            Assert.Equal(5, Upload(victim, Soldiers, Money, enters: true).Count);
            Assert.Equal(left, Stored());
        }
        Assert.Equal(0, Upload(victim, left.Item1, left.Item2, Row.Each(told.list.Select(report => report["urid"].str), _ => 1).Print()).Count);
        Assert.Equal(left, Stored());
    }

    [Fact]
    public void Only_who_was_offered_is_attacked_and_no_faster_than_anybody_could_order_it()
    {
        using var log = new LogLines();
        foreach (var mode in new[] { "normal", "target", "arena", "broWar" })
            for (var times = 0; times < 20; times++) Assert.Equal("verificationFailed", Attack(victim.Uuid, mode)["failReason"].str);
        Assert.Equal("verificationFailed", raider.Ask("ServiceTargetMatch", $"\"targetUUID\":\"{victim.Uuid}\",\"urid\":\"any\",\"isRevenge\":true")["failReason"].str);
        Assert.Equal((Soldiers, Money), Stored());
        Assert.Single(log.Infos, line => line.Contains(raider.Name) && line.Contains("weren't offered"));

        var won = 0;
        for (var search = 0; search < 10; search++)
            foreach (var id in raider.Ask("ServiceRandomMatch", "\"winRate\":65")["oppPlayers"].keys.SkipLast(1))
                if (Attack(id, "normal")["request"].str == "success") won++;
        Assert.InRange(won, 5, 8);
        server.Now += 60_000;
        Assert.Equal("success", Attack(raider.Ask("ServiceRandomMatch", "\"winRate\":65")["oppPlayers"].keys[0], "normal")["request"].str);
    }

    [Fact]
    public void A_city_holds_no_more_than_the_tables_allow_whatever_its_device_tells()
    {
        using var log = new LogLines();
        victim.Beat("""
            "units":{"lightInfantry":{"own":2000000000,"unitPhase":1,"atk":2000000000,"health":2000000000},"navy":{"own":2000000000,"unitPhase":3,"atk":2000000000}},
            "money":{"curPoints":9000000000000,"maxPoints":9000000000000},"maxPopulation":2000000000
            """);
        var (info, units) = server.World.Do(() => (server.World.Players.Find(victim.Uuid)["playerInfo"].Copy(), server.World.Players.Find(victim.Uuid)["units"].Copy()));
        Assert.InRange(units["lightInfantry"]["own"].n + 5 * units["navy"]["own"].n, 100, 600);
        Assert.InRange(units["lightInfantry"]["atk"].n, 50, 1000);
        Assert.InRange(info["money"]["curPoints"].n, 50_000, 200_000);
        Assert.InRange(info["maxPopulation"].n, 100, 300);
        Assert.Contains(log.Infos, line => line.Contains(victim.Name) && line.Contains("soldiers"));
    }

    /// <summary>Soldiers who come home find a place in full camps, but only so many as have left them.</summary>
    [Fact]
    public void Who_comes_home_finds_a_place_once()
    {
        server.World.Do(() => server.World.Players.Find(victim.Uuid).Send(new BSONObject("""{"hide":1,"syncKey":"home","reduceData":{"units":{"lightInfantry":{"own":-150}}}}""")));
        var most = Claimed(100_000, "{}");
        Assert.Equal(most + 150, Claimed(most + 150, "{\"home\":1}"));
        Assert.Equal(most + 150, Claimed(100_000, "{\"home\":1}"));
        Assert.Equal(most, Claimed(most, "{\"home\":1}"));
        Assert.Equal(most, Claimed(100_000, "{\"home\":1}"));

        long Claimed(long soldiers, string keys)
        {
            Upload(victim, soldiers, Money, keys);
            return Stored().Soldiers;
        }
    }

    /// <summary>Each reserves eight of 300.</summary>
    [Fact]
    public void Every_player_finds_opponents()
    {
        for (var player = 0; player < 60; player++)
            Assert.Equal(9, server.Guest().Ask("ServiceRandomMatch", "\"winRate\":65")["oppPlayers"].Count);
        // Nobody is left: all recover from their battles.
        server.World.Do(() =>
        {
            foreach (var player in server.World.Players.Computers().Select(server.World.Players.Find))
            {
                player["battles"].SetField("protectUntil", long.MaxValue);
                player.Keep("battles");
            }
        });
        Assert.Equal(9, raider.Ask("ServiceRandomMatch", "\"winRate\":65")["oppPlayers"].Count);
    }

    [Fact]
    public void A_founder_pays_even_if_his_device_never_hears_of_it()
    {
        victim.Ask("ServiceBrotherhoodRegister", "\"brotherhoodName\":\"Oak\",\"brotherhoodIcon\":\"bro1\",\"brotherhoodDesc\":\"d\",\"syncKey\":\"k\"");
        Assert.Equal(0, server.World.Do(() => server.World.Players.Find(victim.Uuid)["playerInfo"]["material"]["curPoints"].n));
        var charge = victim.Beat($"\"gem\":{++beats}")["playerUpdate"]["messages"].list.Single(message => message["syncKey"]?.str == "k");
        Assert.Equal(20_000, charge["reduceData"]["resource"]["material"].n);
    }

    /// <summary>An upload that names the record first has taken its soldiers off already.</summary>
    [Fact]
    public void No_army_sets_out_that_the_camps_never_held()
    {
        Upload(victim, Soldiers, Money, "{\"k\":1,\"l\":1,\"m\":1}");
        Assert.Equal("verificationFailed", Leave("k", 2_000_000_000)["failReason"]?.str);
        Assert.Equal("success", Leave("l", 50)["request"].str);
        Assert.Equal("verificationFailed", Leave("m", 400)["failReason"]?.str);
        Assert.Equal(50, server.World.Do(() => server.World.Players.Find(victim.Uuid)["away"]["Cities"]["units"]["lightInfantry"].n));

        BSONObject Leave(string key, long soldiers) =>
            victim.Ask("ServiceUploadSyncData", $"\"syncKey\":\"{key}\",\"reduceData\":{{\"tsCost\":1,\"units\":{{\"lightInfantry\":{{\"own\":{soldiers}}}}}}}");
    }

    private BSONObject Attack(string id, string mode) => raider.Ask("ServiceBattle", $"\"mode\":\"{mode}\",\"defenderID\":\"{id}\"");

    /// <summary>What the device believes to have, with the keys of what it has booked. Returns the attacks that it is told of.</summary>
    private BSONObject Upload(Device device, long soldiers, long money, string keys = "{}", bool enters = false)
    {
        var data = $$$"""
            "gem":{{{++beats}}},"syncKeys":{{{keys}}},"money":{"curPoints":{{{money}}},"maxPoints":50000},
            "units":{"lightInfantry":{"own":{{{soldiers}}},"unitPhase":1,"atk":50,"health":138,"atkSpeed":100,"atkAccuracy":50}}
            """;
        var reply = enters ? device.Ask("ServiceHeartbeat", $"\"playerData\":{{{data}}},\"brotherhoodData\":{{}},\"heartbeatInitSession\":\"{device.Session}\"") : device.Beat(data);
        return reply["playerUpdate"]["newBattles"];
    }

    private (long Soldiers, long Money) Stored() => server.World.Do(() => Of(server.World.Players.Find(victim.Uuid)["playerInfo"], server.World.Players.Find(victim.Uuid)["units"]));

    private static (long, long) Of(BSONObject info, BSONObject units) => (units["lightInfantry"]["own"].n, info["money"]["curPoints"].n);
}
