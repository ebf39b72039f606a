/*
 * Checks how a world's server starts: which fault it reports if it can't, how its clock continues
 * from one start to the next, and how the client shows a fault to the player. The worlds lie in
 * temporary folders.
 */
using Quorvel.Desktop;
using Quorvel.Server;

namespace Quorvel.Tests;

public sealed class LocalServerTests
{
    [Theory]
    [InlineData("WorldDamaged")]
    [InlineData("FolderClosed")]
    [InlineData("WorldInUse")]
    public void A_server_that_cant_start_says_why(string fault)
    {
        using var folder = new TemporaryFolder();
        var world = Path.Combine(folder.Path, "world");
        // A file in the place of the world's folder keeps the server from using it.
        if (fault == "FolderClosed") File.WriteAllText(world, "");
        if (fault == "WorldDamaged") File.WriteAllText(Path.Combine(Directory.CreateDirectory(world).FullName, "world.db"), new string('x', 5000));
        using var other = fault == "WorldInUse" ? new GameServer(new ServerSettings { Folder = world }) : null;

        using var server = new LocalServer(folder.Path);
        // The server reports its result later, either a fault or an address, so the test waits for
        // whichever comes first.
        SpinWait.SpinUntil(() => server.Fault is not null || server.Address is not null, Device.Patience);
        Assert.Equal((fault, null), (server.Fault, server.Address));
    }

    [Fact]
    public void The_clock_of_a_world_can_be_set_ahead_but_never_back()
    {
        using var folder = new TemporaryFolder();
        const long Hour = 3_600_000, start = 1_000_000 * Hour;
        // At one of the starts, the machine's clock is an hour behind.
        foreach (var (clock, ahead, hours) in new[] { (0, 0, 0), (0, 4, 4), (0, 0, 4), (0, 4, 8), (0, -3, 8), (-1, 2, 10), (0, 0, 10) })
        {
            using var server = new GameServer(new ServerSettings { Folder = folder.Path, Clock = () => start + clock * Hour, Ahead = TimeSpan.FromHours(ahead) });
            Assert.Equal(start + hours * Hour, server.World.Now);
        }
    }

    [Fact]
    public void The_player_is_told_at_once_why_the_server_cant_start()
    {
        using var client = new TestClient();
        client.Platform.Options["serverFault"] = "FolderClosed";
        client.Advance(0.1);
        Assert.True(client.Shows("maintenanceUI"));
        Assert.EndsWith(client.Platform.DataFolder.Replace('\\', '/'), client.Text("maintenanceUI/info"));
    }
}
