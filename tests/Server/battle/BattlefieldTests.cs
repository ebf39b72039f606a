using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>The server fights by the device's rules, in a process where a game may be running, too.</summary>
[Collection(ClientTrees.Name)]
public sealed class BattlefieldTests
{
    /// <summary>
    /// A rule that toasts, asks a screen or sends a command would end the server's battles alone, perhaps only one in a thousand.
    /// Whoever reads this because of it: let the device do that after the battle, or override the operation in Battlefield.
    /// </summary>
    [Fact]
    public void No_rule_of_a_battle_needs_a_screen_a_text_or_a_link()
    {
        var reach = new Reach(typeof(World).Assembly.GetType("Quorvel.Server.Battlefield", throwOnError: true));
        var ways = reach.WaysTo(
            [typeof(UIEngine), typeof(LngManager), typeof(RemoteDatabaseX), typeof(RTSX), typeof(ActiveX), typeof(Sync), typeof(FileIO), typeof(TimeService),
                typeof(BroadcastManager), typeof(HelpManager), typeof(SceneObject), typeof(Stage)],
            // The game's own thread may hold this one while it waits for a battle to end.
            typeof(Database).GetField("gate"));
        Assert.True(ways.Count == 0, string.Join('\n', ways));
        Assert.True(reach.Count > 200);
    }

    /// <summary>A log-in changes the key of all masked numbers in the process, the server's among them.</summary>
    [Fact]
    public void Battles_are_right_while_the_game_changes_its_key()
    {
        using var server = new TestServer();
        var player = server.Guest();
        player.Beat("""
            "units":{"navy":{"own":400,"unitPhase":1,"atk":500,"health":1380,"atkSpeed":100,"atkAccuracy":50}}
            """);
        var id = player.Ask("ServiceRandomMatch", "\"winRate\":65")["oppPlayers"].keys[0];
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
                var report = player.Ask("ServiceBattle", $"\"mode\":\"arena\",\"defenderID\":\"{id}\"")["battleFinale"];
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
}
