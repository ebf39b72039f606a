using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>The server's battles follow the same rules as the device's, even if a game is running in the same process.</summary>
[Collection(ClientTrees.Name)]
public sealed class BattlefieldTests
{
    /// <summary>
    /// A rule that shows a toast, asks a screen or sends a command would break only the server's battles, and perhaps only one in a thousand. If this
    /// test finds such a rule, let the device do that part after the battle, or override the operation in Battlefield.
    /// </summary>
    [Fact]
    public void No_rule_of_a_battle_needs_screens_texts_or_connections()
    {
        var reach = new Reach(typeof(World).Assembly.GetType("Quorvel.Server.Battlefield", throwOnError: true));
        var ways = reach.WaysTo(
            [typeof(UIEngine), typeof(LngManager), typeof(RemoteDatabaseX), typeof(RTSX), typeof(ActiveX), typeof(Sync), typeof(FileIO), typeof(TimeService),
                typeof(BroadcastManager), typeof(HelpManager), typeof(SceneObject), typeof(Stage)],
            // The game's own thread may hold this lock while it waits for a battle to end. A battle that needed the lock would then never end.
            typeof(Database).GetField("gate"));
        Assert.True(ways.Count == 0, string.Join('\n', ways));
        Assert.True(reach.Count > 200);
    }

    /// <summary>A defender's boosters count even while he is away.</summary>
    [Fact]
    public void Boosters_count_for_both_sides()
    {
        using var server = new TestServer();
        var (attacker, defender) = (server.Guest(), server.Guest());
        var running = "\"buff\":{" + string.Join(',', new[] { "allAtk1Day", "allAtk7Day", "navyAtk1Day", "navyAtk7Day" }.Select(booster => $"\"{booster}\":{4_102_444_800_000}")) + "}";
        foreach (var player in new[] { attacker, defender })
            server.Arm(player, """
                "units":{"navy":{"own":400,"unitPhase":1,"atk":50,"health":1380,"atkSpeed":100,"atkAccuracy":50}}
                """);
        // An attacker fights on until he has lost a certain part of his army. The stronger he is, the more the defender has lost by then.
        var taken = Taken();
        attacker.Beat(running);
        Assert.InRange(Taken(), 1.3 * taken, 3 * taken);
        attacker.Beat("\"buff\":{}");
        defender.Beat(running);
        Assert.InRange(Taken(), 0.3 * taken, 0.8 * taken);

        long Taken() => Enumerable.Range(0, 40)
            .Sum(_ => server.Fight(attacker, defender.Uuid)["defenderUnitsLost"]["navy"].n);
    }

    /// <summary>The server decides which bonuses a player's cities give him, and whom his nation fights, whatever his device says.</summary>
    [Fact]
    public void The_server_itself_knows_who_holds_a_city_and_which_nations_are_at_war()
    {
        using var server = new TestServer();
        var (attacker, defender) = (server.Guest(), server.Guest());
        server.Arm(attacker, "\"units\":{\"navy\":{\"own\":4000,\"unitPhase\":1,\"atk\":500,\"health\":1380,\"atkSpeed\":100,\"atkAccuracy\":50}}");
        server.World.Do(() =>
        {
            foreach (var (device, nation) in new[] { (attacker, "FR"), (defender, "DE") }) server.World.Players.Find(device.Uuid).Nation = nation;
            server.World.Players.Find(defender.Uuid)["battles"].SetField("protectUntil", 0);
        });
        var (alone, loot) = Fight();
        Assert.Equal(0, alone);

        var cities = GeographyTables.Cities;
        var navyAttack = 2 * Names.Units.IndexOf("navy") + 2;
        Hold(attacker, "FR", [.. cities.keys.Where(id => cities[id]["buf"].n == navyAttack && id != GeographyTables.CapitalId("FR")).Take(3)]);
        var (strong, same) = Fight();
        Assert.InRange(strong, 1, 60);
        Assert.Equal(loot, same);
        Hold(defender, "DE", GeographyTables.CapitalId("FR"));
        Assert.Equal(strong, Fight().Bonus);
        Assert.True(Fight().Loot > loot);

        (long Bonus, long Loot) Fight()
        {
            server.World.Do(() => server.World.Players.Find(defender.Uuid)["playerInfo"]["money"].SetField("curPoints", 10_000));
            var report = server.Fight(attacker, defender.Uuid, "normal", "\"honorStage\":\"1\",\"isNationWarTarget\":true");
            return (report["attackerBuffList"]["navyAtkBuff"].n, report["oppLootMoney"].n);
        }

        void Hold(Device holder, string nation, params string[] held) => server.World.Do(() =>
        {
            foreach (var id in held) server.World.Store.Keep("city", id, new BSONObject($"{{\"lv\":10,\"ownerList3\":[\"{holder.Uuid}\"],\"ownerInfo3\":{{\"nation\":\"{nation}\"}}}}"));
        });
    }

    /// <summary>The game shows players a bonus of 9%, so their soldiers must be exactly 9% stronger.</summary>
    [Fact]
    public void The_councils_bonus_counts_exactly_once_for_soldiers_in_the_world_war()
    {
        using var server = new TestServer();
        var device = server.Guest();
        server.Arm(device, "\"units\":{\"navy\":{\"own\":400,\"unitPhase\":1,\"atk\":500,\"health\":1380,\"atkSpeed\":100,\"atkAccuracy\":50}}");
        device.Found("Oak");
        var fight = typeof(World).Assembly.GetType("Quorvel.Server.Battlefield", throwOnError: true).GetMethods().Single(method => method.IsStatic && method.Name == "Fight");
        var report = server.World.Do(() =>
        {
            var player = server.World.Players.Find(device.Uuid);
            var council = server.World.Store.Find("council", "");
            council["current"].SetField("brotherhoods", new BSONObject($"[{{\"ubid\":\"{player.Brotherhood}\",\"buff\":900}}]"));
            server.World.Store.Keep("council", "", council);
            return (BSONObject)fight.Invoke(null, [server.World, player, new BSONObject(server.World.Players.Shown(device.Uuid)), "worldWar", "town", BSONObject.obj, null]);
        });
        Assert.Equal(545, report["attackerUnits"]["navy"]["atk"].n);
    }

    /// <summary>The game masks its numbers in memory with a key. Each log-in changes the key for the whole process, including the server.</summary>
    [Fact]
    public void Battles_stay_correct_while_a_game_in_the_same_process_changes_its_key()
    {
        using var server = new TestServer();
        var player = server.Guest();
        server.Arm(player, """
            "units":{"navy":{"own":400,"unitPhase":1,"atk":500,"health":1380,"atkSpeed":100,"atkAccuracy":50}}
            """);
        var id = server.Weakest(player);
        var fighting = true;
        var game = new Thread(() =>
        {
            for (var key = 1L; Volatile.Read(ref fighting); key = key * 6364136223846793005 + 1442695040888963407)
            {
                XSONObject.memkey = key;
                Thread.Sleep(1);
            }
        });
        game.Start();
        try
        {
            for (var battle = 0; battle < 300; battle++)
            {
                var report = server.Fight(player, id);
                Assert.Equal((400, 3, 400_000), (report["attackerUnits"]["navy"]["own"].n, report["stars"].n, report["attackerTotalValue"].n));
                Assert.InRange(report["unitsLost"]["navy"].n, 0, 400);
            }
        }
        finally
        {
            Volatile.Write(ref fighting, false);
            game.Join();
            XSONObject.memkey = 0;
        }
    }

    /// <summary>Two equal armies, one of which has made preparations.</summary>
    [Fact]
    public void Strategies_save_soldiers_and_so_does_magic_until_it_ends()
    {
        using var server = new TestServer { Now = TestTime.Now };
        var (attacker, defender) = (server.Guest(), server.Guest());
        const string army = """
            "units":{"navy":{"own":400,"unitPhase":1,"atk":500,"health":1380,"atkSpeed":100,"atkAccuracy":50,"armor":100}}
            """;
        server.Arm(attacker, army);
        server.Arm(defender, army);
        // At least this many soldiers fall, whatever anybody prepares.
        var least = 4.0 * GameSettings.All["pvpControl"]["extraRoundMin"].n;
        var plain = Lost();
        attacker.Beat("\"strategies\":" + Row.Each(Names.Strategies, _ => Row.Of(("raw", 500), ("strength", 500), ("valid", 1))));
        Assert.InRange(Lost(), 0, least + (plain - least) * 0.7);

        attacker.Beat("\"strategies\":{}");
        attacker.Beat("\"buff\":" + Row.Each(Names.Magics, _ => Row.Of(("valid", 1), ("until", server.Now.Value + 4 * 3_600_000))));
        Assert.InRange(Lost(), 0, least + (plain - least) * 0.7);
        // Three kinds of magic strengthen the attack.
        Assert.Equal((90, 0), (Fight()["attackerBuffList"]["navyAtkBuff"].n, Fight()["defenderBuffList"]["navyAtkBuff"].n));
        server.Now += 4 * 3_600_000;
        Assert.InRange(Lost(), plain * 0.8, plain * 1.25);

        double Lost() => Enumerable.Range(0, 60).Average(_ => Fight()["unitsLost"]["navy"].n);
        BSONObject Fight() => server.Fight(attacker, defender.Uuid);
    }
}
