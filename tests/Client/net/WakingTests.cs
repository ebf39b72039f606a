using System.Reflection;
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>The machine has slept for ten hours with the game open. The player goes on playing right after it has woken up.</summary>
public sealed class WakingTests : PlayedGame
{
    private const long Hour = 3_600_000;

    private XSONObject palace => db["buildings"]["1"];

    private int OldCities => game.tsLocationPointer.keys.Count(game.isCityNeedUpdate);

    public WakingTests() => game.clock = new MachineClock(server);

    [Fact]
    public void Within_two_seconds_the_city_and_the_world_are_up_to_date()
    {
        client.Until(() => game.initCitiesDataReceieved, 60);
        client.Advance(10);
        var old = OldCities;
        palace.Set(("upgrading", true), ("upgradeUntil", game.d.serverTime + 9 * Hour));
        game.syncLocalDB();
        client.Beat();
        server.Now += 10 * Hour;
        client.Advance(2);
        Assert.Equal((false, 0, false), (palace.Flag("upgrading"), (server.Now - game.d.serverTime) / 1000, client.UI.waiting));
        Assert.InRange(OldCities, 0, old + 100);
    }

    /// <summary>Otherwise he could pay gems for a building that is already finished, and whatever he begins would be finished at once.</summary>
    [Fact]
    public void The_player_can_do_nothing_before_the_game_knows_the_time()
    {
        client.Beat();
        server.Restart(() =>
        {
            server.Now += 10 * Hour;
            client.Advance(5);
            Assert.True(client.UI.waiting);
        });
        client.Until(() => !client.UI.waiting, 30);
        Assert.Equal(0, (server.Now - game.d.serverTime) / 1000);
    }

    [Fact]
    public void A_reply_from_before_the_sleep_doesnt_end_the_wait()
    {
        client.Beat();
        server.Restart(() =>
        {
            game.sync.allowHeartbeat = false;
            var old = game.d.serverTime + 100;
            server.Now += 10 * Hour;
            client.Advance(0.1);
            Assert.True(client.UI.waiting);
            lock (Database.gate) typeof(Sync).GetMethod("takeTime", BindingFlags.NonPublic | BindingFlags.Instance).Invoke(game.sync, [old]);
            Assert.True(client.UI.waiting);
        });
    }

    /// <summary>A machine's clock, which continues while the game sleeps.</summary>
    private sealed class MachineClock(TestServer server) : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => DateTimeOffset.FromUnixTimeMilliseconds(server.Now.Value);
    }
}
