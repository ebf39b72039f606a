/*
 * Runs a client through 180 idle seconds in steps of 0.2 and counts rewrites of the purse file
 * against replacements of the heartbeat data.
 */
namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class RestTests
{
    [Fact]
    public void An_idle_city_is_saved_after_each_heartbeat_and_never_in_between()
    {
        using var client = TestClient.InCity();
        // Wait until everything that happens by itself in the first minutes is over.
        client.Advance(120);
        var purse = Path.Combine(client.Platform.DataFolder, "pi.bytes");
        var (saves, heartbeats) = (0, 0);
        for (var (saved, told, second) = (File.GetLastWriteTimeUtc(purse), client.Game.sync.syncData, 0.0); second < 180; second += 0.2)
        {
            client.Advance(0.2);
            if (File.GetLastWriteTimeUtc(purse) is var now && now != saved) (saved, saves) = (now, saves + 1);
            // The reference is compared, so a heartbeat with equal contents still counts.
            if (!ReferenceEquals(client.Game.sync.syncData, told)) (told, heartbeats) = (client.Game.sync.syncData, heartbeats + 1);
        }
        Assert.InRange(heartbeats, 5, 6);
        // A save and its heartbeat may fall on different sides of the window's edge, hence the
        // tolerance of one.
        Assert.InRange(saves, heartbeats - 1, heartbeats + 1);
    }
}
