/*
 * Checks that a guest's registration and a purchase survive cut messages, a server restart and a
 * forgotten session. The tests connect a LinkedClient to a real GameServer, break something, give
 * a command once and leave the retries to the client. They then compare the reply, or what the
 * server's World holds, with what one successful command would give. The server's data lies in a
 * temporary folder, so a second server can carry on where the first one stopped.
 */
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>The client's link with the game's own server, and what happens when messages between the two are lost.</summary>
[Collection(ClientTrees.Name)]
public sealed class LiveServerTests : IDisposable
{
    private readonly TemporaryFolder folder = new();
    private GameServer server;

    public LiveServerTests() => server = new GameServer(new ServerSettings { Folder = folder.Path, ReadyCities = true });

    public void Dispose()
    {
        // The server goes before the folder that holds its data. The keys are static, so they
        // would otherwise stay set for the next test.
        server.Dispose();
        folder.Dispose();
        FileIO.key = null;
        FileIO.svrkey = XSONObject.memkey = 0;
    }

    private int Accounts => server.World.Do(() => server.World.Store.Ids("account").Count);

    /// <summary>
    /// int.MaxValue lets everything through. With (200, int.MaxValue) the request stops after 200
    /// bytes; with (int.MaxValue, 3) the server gets the whole request, but only three bytes of its
    /// reply come back.
    /// </summary>
    [Theory]
    [InlineData(3, int.MaxValue)]
    [InlineData(200, int.MaxValue)]
    [InlineData(int.MaxValue, 0)]
    [InlineData(int.MaxValue, 3)]
    [InlineData(int.MaxValue, 5000)]
    public void A_guest_gets_only_one_account_no_matter_what_is_lost_on_the_way(int requestBytes, int replyBytes)
    {
        using var wire = new Wire(server.Addresses.Game);
        var client = Connect(server.Addresses.Game);
        var before = Accounts;
        // Only now does the client go through the wire, so its handshake is undisturbed and the
        // first failure belongs to the registration.
        client.Link.xioServerPort = wire.Port;
        wire.RequestBytes = requestBytes;
        wire.Reply = reply => [reply[..Math.Min(replyBytes, reply.Length)]];

        client.Link.autoRegister();
        client.Until(() => client.Link.failedTimes == 1);
        wire.RequestBytes = int.MaxValue;
        wire.Reply = reply => [reply];
        client.Until(() => client.Link.reginResultStr != null);

        var reply = ScriptedServer.Tree(client.Link.reginResultStr);
        Assert.Equal("success", reply["request"].str);
        Assert.Equal(client.Link.aeskey, reply["player"]["playerInfo"]["permKey"].str);
        // If only the reply was cut, the server may already have made the account, and the
        // client's second attempt must not make another.
        Assert.Equal(before + 1, Accounts);
    }

    [Fact]
    public void A_server_that_was_restarted_still_knows_the_client()
    {
        var client = Connect(server.Addresses.Game);
        // The ports are noted while the first server still runs, because the client will look for
        // the second one there.
        var (game, chat, realTime) = (server.Addresses.Game, server.Addresses.Chat, server.Addresses.RealTime);
        server.Dispose();
        client.Link.autoRegister();
        client.Until(() => client.Link.failedTimes == 2);

        server = SamePort.Start(() => new GameServer(new ServerSettings { Folder = folder.Path, GamePort = game, ChatPort = chat, RealTimePort = realTime }));
        client.Until(() => client.Link.reginResultStr != null);

        Assert.Equal("success", ScriptedServer.Tree(client.Link.reginResultStr)["request"].str);
    }

    /// <summary>
    /// If nobody logs in during a session, the server forgets it after a day, or when a
    /// thousand others have been opened from the same address.
    /// </summary>
    [Fact]
    public void A_player_whose_session_the_server_has_forgotten_notices_nothing()
    {
        var client = Connect(server.Addresses.Game);
        Forget();
        client.Link.autoRegister();
        client.Until(() => client.Link.reginResultStr != null);
        var reply = ScriptedServer.Tree(client.Link.reginResultStr);
        Assert.Equal("success", reply["request"].str);

        Forget();
        var info = reply["player"]["playerInfo"];
        (client.Game.d.uuid, client.Game.d.password) = (info["uuid"].str, info["password"].str);
        client.Link.uploadSyncData(ScriptedServer.Tree("""{"syncKey":"a purchase","reduceData":{"gem":30}}"""));
        client.Until(() => client.Link.cmds.Count == 0);
        Assert.Equal(info["gem"].n - 30, server.World.Do(() => server.World.Players.Find(info["uuid"].str)["playerInfo"]["gem"].n));

        // Reads the session's ID anew at each call, so the second call removes the session that
        // the client has by then.
        void Forget() => server.World.Do(() => server.World.Store.Remove("session", client.Link.sessionID));
    }

    private static LinkedClient Connect(int port)
    {
        var client = new LinkedClient(port);
        client.Until(() => client.Link.cmds.Count == 0);
        Assert.True(client.Link.sessionStarted);
        return client;
    }
}
