using Quorvel.Client;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class MagicAtServerTests
{
    /// <summary>
    /// Battles are fought on the server, so magic must take effect there as soon as the player casts it, and end on time even if he has quit the
    /// game.
    /// </summary>
    [Fact]
    public void The_server_hears_of_magic_at_once_and_ends_it_by_itself()
    {
        using var server = new TestServer { Now = TestTime.Now };
        using var client = new TestClient(server: server);
        client.PlayAsGuest();
        client.Until(() => client.UI.sceneLoaded, 30);
        client.Game.d.db["playerInfo"].SetField("gem", 300);
        var other = server.Guest();
        // Here, a heartbeat is already under way when the player casts the magic, so only the next heartbeat can report it.
        client.Game.sync.hurry();
        client.Until(() => !client.Game.sync.allowHeartbeat, 5);
        client.Game.useScroll("scroll8");
        client.Until(() => Works("WarofGod"), 3);
        client.Advance(5);
        client.Game.useScroll("scroll9");
        client.Until(() => Works("FanaticsArmor"), 3);
        server.Now += 4 * 3_600_000 + 1000;
        Assert.False(Works("WarofGod") || Works("FanaticsArmor"));

        // Asks for the player's record as an opponent would before an attack.
        bool Works(string magic) => server.Revenge(other, on: client.Game.d.uuid)["buff"][magic]["valid"].n == 1;
    }

    /// <summary>The game must report that the magic has ended, even though the player hasn't pressed anything.</summary>
    [Fact]
    public void The_server_hears_when_the_magic_that_doubles_time_sand_ends()
    {
        using var server = new TestServer { Now = TestTime.Now };
        using var client = new TestClient(server: server);
        client.PlayAsGuest();
        client.Until(() => client.UI.sceneLoaded, 30);
        client.Game.d.db["playerInfo"]["timeSand"].SetField("doubleUntil", client.Game.d.serverTime + 2000);
        client.Beat();
        Assert.NotEqual(0, Known());
        client.Until(() => Known() == 0, 6);

        long Known() => server.World.Do(() => server.World.Players.Find(client.Game.d.uuid)["playerInfo"].Long("timeSand", "doubleUntil"));
    }
}
