/*
 * Runs a real server on a temporary folder and restarts it on the same folder and port, to check
 * that accounts outlast it.
 */
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

public sealed class ServerAccountTests : IDisposable
{
    private readonly TemporaryFolder folder = new();
    private GameServer server;

    public ServerAccountTests() => server = Start();

    [Fact]
    public void A_guest_gets_a_whole_database_and_finds_his_keys_after_the_server_s_end()
    {
        var device = new Device(server.Addresses.Game);
        var player = device.Register();
        Assert.Equal(DatabasePart.All.Select(part => part.Name).Order(), player.keys.Order());
        Assert.All(player.list, section => Assert.False(section.IsNull));
        Assert.Equal("FR", player["playerInfo"]["nation"].str);

        server.Dispose();
        // The old server must have ended first, since it holds the folder and the port. The device
        // doesn't shake hands again, so its old session must still be valid too.
        server = Start(server.Addresses.Game);
        var keys = device.Ask("ServiceGetKey");
        Assert.Equal("ABCDEFGHIJKLMNOP", keys["permKey"].str);
        Assert.Equal(77, keys["memKey"].n);
    }

    public void Dispose()
    {
        // The server goes first, because it uses files in the folder.
        server.Dispose();
        folder.Dispose();
    }

    private GameServer Start(int port = 0) => new(new ServerSettings { Folder = folder.Path, GamePort = port });
}
