using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>The machine has slept for ten hours with the game open. The player goes on playing right after it has woken up.</summary>
public sealed class WakingTests : PlayedGame
{
    private XSONObject palace => db["buildings"]["1"];

    private int OldCities => game.tsLocationPointer.keys.Count(game.isCityNeedUpdate);

    private long Late => (server.Now.Value - game.d.serverTime) / 1000;

    public WakingTests()
    {
        game.clock = new MachineClock(() => server.Now.Value);
        // The game may take the change of clocks for a sleep.
        client.Beat();
    }

    private void Sleep() => server.Now += 10 * Spans.Hour;

    [Fact]
    public void Within_two_seconds_the_city_and_the_world_are_up_to_date()
    {
        client.Until(() => game.initCitiesDataReceieved, 60);
        client.Advance(10);
        var old = OldCities;
        palace.Set(("upgrading", true), ("upgradeUntil", game.d.serverTime + 9 * Spans.Hour));
        game.syncLocalDB();
        client.Beat();
        Sleep();
        client.Advance(2);
        Assert.Equal((false, 0, false), (palace.Flag("upgrading"), Late, client.Shows("waitUI")));
        Assert.InRange(OldCities, 0, old + 100);
    }

    /// <summary>
    /// Otherwise he could pay gems for a building that is already finished, and whatever he begins would be finished at once. The player may also be waiting
    /// for the reply to a command. Neither of the two waits ends the other. If the player does nothing, a short wait doesn't disturb him.
    /// </summary>
    [Fact]
    public void The_player_can_do_nothing_before_the_game_knows_the_time()
    {
        client.UI.waiting = true;
        server.Restart(() =>
        {
            Sleep();
            client.Advance(0.1);
            client.UI.waiting = false;
            client.Advance(1);
            Assert.Equal((true, false), (client.Shows("waitUI"), client.Shows("waitUI/sign")));
            client.Advance(5);
            Assert.True(client.Shows("waitUI/sign"));
            client.UI.waiting = true;
        });
        client.Until(() => Late == 0, 30);
        client.Advance(1);
        Assert.True(client.Shows("waitUI"));
        client.UI.waiting = false;
        client.Advance(0.1);
        Assert.False(client.Shows("waitUI"));
    }

    /// <summary>Otherwise it would take half a minute to notice that the old connections are dead, and the map would show old marches until then.</summary>
    [Fact]
    public void The_chat_and_the_battle_map_get_new_connections_at_once()
    {
        client.Until(() => game.a.isConnected && game.rtsX.isConnected, 30);
        client.Advance(10);
        var (chat, map) = (game.a.client, game.rtsX.client);
        Sleep();
        client.Advance(2);
        Assert.Equal((true, true), (game.a.isConnected && game.a.client != chat, game.rtsX.isConnected && game.rtsX.client != map));
    }

    /// <summary>During the night, the world was restored from a copy, so the player has to log in again. But then the server's disk is full.</summary>
    [Fact]
    public void The_start_screen_doesnt_wait_for_the_time()
    {
        server.World.Do(() => server.World.Players.Find(game.d.uuid).Session = "");
        server.DiskIsFull = true;
        Sleep();
        client.Until(() => client.Shows("startUI") && !client.UI.waiting, 60);
        client.Advance(1);
        Assert.False(client.Shows("waitUI"));
    }

    [Fact]
    public void A_player_whose_network_is_still_off_can_wait_for_it_as_long_as_it_takes()
    {
        client.Until(() => game.r.isIdle, 30);
        // No way leads to this address.
        game.r.xioServerAddr = "255.255.255.255";
        client.UI.maxWaitTime = 1;
        Sleep();
        client.Advance(4.5);
        // Otherwise the game would end after fifteen failures.
        Assert.Equal((true, 0), (client.Shows("waitUI"), game.r.failedTimes));
    }

    /// <summary>The server can't store anything, so it refuses each heartbeat.</summary>
    [Fact]
    public void The_player_doesnt_wait_forever_for_a_server_that_cant_tell_the_time()
    {
        Forbid(writing: true);
        Sleep();
        client.Advance(2);
        Assert.True(client.Shows("waitUI"));
        client.Until(() => !client.Shows("waitUI"), 60);
        Forbid(writing: false);

        // On a full disk, what the server removes after such a long time could make room for a heartbeat.
        void Forbid(bool writing) => server.World.Do(() => server.World.Store.Run($"PRAGMA query_only = {writing}"));
    }
}
