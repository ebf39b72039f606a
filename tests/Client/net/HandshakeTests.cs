/*
 * Leads a client through the handshake with two scripted servers, a gateway and a game server, and
 * checks what they heard and what the client's link knows afterwards. The gateway answers with its
 * Place, the address of the game server, where the client goes through the stages bluemoon,
 * sandbird and bluebird. Tests that need other replies set Naked, which alters the unencrypted
 * part of a reply, or Serve, which answers a request, before they let the client run with Until or
 * Step.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>
/// The keys end up in static fields that the whole process shares. Classes of one xUnit collection
/// don't run at the same time, so they can't disturb each other's keys.
/// </summary>
[Collection(ClientTrees.Name)]
public sealed class HandshakeTests : IDisposable
{
    private readonly ScriptedServer gateway = new();
    private readonly ScriptedServer server = new();
    private readonly LinkedClient client;

    public HandshakeTests()
    {
        // The client is told only the gateway's port and has to learn the game server's address
        // from the reply.
        gateway.Place = server.Address;
        client = new LinkedClient(gateway.Port);
    }

    /// <summary>
    /// Static keys would outlive this test and change how the next one reads its data, so they are
    /// reset here.
    /// </summary>
    public void Dispose()
    {
        gateway.Dispose();
        server.Dispose();
        FileIO.key = null;
        FileIO.svrkey = XSONObject.memkey = 0;
    }

    [Fact]
    public void The_gateway_gets_only_the_first_request_and_the_game_server_gets_the_session_key()
    {
        client.Until(() => client.Link.cmds.Count == 0);

        Assert.Equal(["pelmo"], gateway.Stages);
        Assert.Equal(["bluemoon", "sandbird", "bluebird"], server.Stages);
        // The unencrypted fields are compared by name and order. The session key travels as "r" in
        // the second request only, and the service's name doesn't appear here because it is in the
        // secret part.
        Assert.Equal(
            ["c,v,platform,storeID,internalID", "c,i,v,r", "c,i,v"],
            server.Heard.Select(request => string.Join(',', Enumerable.Range(0, request.Naked.Count).Select(at => request.Naked.keys[at]))));
        // The server has unpacked the same key that the client made up for this session.
        Assert.Equal(client.Link.tempkey, server.SessionKey);
        Assert.Equal("""{"serviceClass":"ServiceTunnelTest"}""", server.Heard.Last().Secret.ToString());
        Assert.True(client.Link.sessionStarted);
        Assert.Equal((77L, "FILEKEYFILEKEYFI", "3"), (FileIO.svrkey, FileIO.key, FileIO.hashTable["countriesHashMD5"]));
    }

    [Fact]
    public void A_failed_exchange_of_keys_is_repeated()
    {
        var replies = 0;
        // The counter rises only for replies of the stage sandbird, because && skips it for
        // others. So just the first exchange of keys fails, and the list of stages shows that the
        // client repeats this stage without going back to bluemoon.
        server.Naked = reply =>
        {
            if (reply["c"].str == "sandbird" && replies++ == 0) reply.SetField("c", "error");
        };

        client.Until(() => client.Link.failedTimes == 1);
        Assert.False(client.Link.sessionStarted);
        client.Until(() => client.Link.cmds.Count == 0);
        Assert.Equal(["bluemoon", "sandbird", "sandbird", "bluebird"], server.Stages);
    }

    /// <summary>
    /// The refusal comes with the first reply of the game server. It isn't counted as a failure, so
    /// nothing is retried.
    /// </summary>
    [Fact]
    public void If_the_server_refuses_the_games_version_the_link_stops_and_knows_where_the_new_version_is()
    {
        // Set beforehand so that the test can see the link clear it.
        client.UI.waiting = true;
        server.Naked = reply =>
        {
            reply.SetField("versionAllow", false);
            reply.SetField("lastestURL", "store");
        };

        client.Until(() => !client.Link.globalStatus);
        // Further steps give the client the chance to send something more, which it must not do.
        client.Step(300);

        Assert.Equal((true, "store", false, 0), (client.Link.needUpgrade, client.Link.lastestURL, client.UI.waiting, client.Link.failedTimes));
        Assert.Equal(client.Game.lng.getText("ClientVersionError"), client.Link.maintenanceMsg);
        Assert.Equal(["bluemoon"], server.Stages);
    }

    [Fact]
    public void Without_a_game_server_the_player_is_told_to_come_back_later()
    {
        // An empty Place is the gateway's way to say that there is no game server.
        gateway.Place = "";

        client.Until(() => client.UI.Toasts.Count > 0);

        Assert.False(client.Link.globalStatus);
        Assert.Equal(["red " + client.Game.lng.getText("MaintenanceHint")], client.UI.Toasts);
    }

    [Fact]
    public void A_silent_name_service_doesnt_block_the_game_and_after_six_tries_the_player_is_told_to_come_back_later()
    {
        // A name has to be looked up, unlike a numeric address, and the reset event holds the
        // lookup back until Set is called below.
        client.Game.gatewayAddr = "gateway";
        client.Link.NameService.Reset();
        var tries = new List<(int, bool, string)>();
        // Each step is as long as the longest exchange, so one try fails per round. The limit of
        // ten ends the loop if the link never gives up.
        while (client.Link.globalStatus && tries.Count < 10)
        {
            client.Step(RemoteDatabaseX.LongestExchange);
            tries.Add((client.Link.handshakeRetry, client.Game.ipv6Force, client.Game.gatewayAddr));
        }

        client.Step();
        // Releases the lookup that is still waiting.
        client.Link.NameService.Set();
        // After the second failure the name gives way to the numeric address. The flag ipv6Force
        // changes with each try, except at the sixth, where the link gives up. These tries have
        // their own counter, so failedTimes stays 0 below.
        Assert.Equal(
            [(1, true, "gateway"), (2, false, "127.0.0.1"), (3, true, "127.0.0.1"), (4, false, "127.0.0.1"), (5, true, "127.0.0.1"), (6, true, "127.0.0.1")],
            tries);
        Assert.Equal(["red " + client.Game.lng.getText("MaintenanceHint")], client.UI.Toasts);
        Assert.Equal(client.Game.lng.getText("ServerUnavailable"), client.Link.maintenanceMsg);
        Assert.Equal(0, client.Link.failedTimes);
    }

    [Fact]
    public void The_game_gets_its_keys_for_the_right_password_and_returns_to_the_account_screens_after_a_wrong_one()
    {
        // Requests for other services get an empty tree, so only the request for the keys depends
        // on the password.
        server.Serve = request => ScriptedServer.Tree(request["serviceClass"].str != "ServiceGetKey" ? "{}"
            : request["password"].str == "secret" ? """{"request":"success","permKey":"PERMKEYPERMKEYPE","memKey":123456789012}"""
            : """{"request":"failed","failReason":"authenticationFailed"}""");
        client.Game.d.password = "wrong";
        client.Link.getKeys(null);
        client.Until(() => client.UI.AccountScreens);
        // After the refusal the account is remembered and there is still no key, which the second
        // half relies on when it waits for one.
        Assert.Equal((client.Game.d.username, ""), (client.Game.d.refusedAccount, client.Link.aeskey));

        client.Game.d.password = "secret";
        client.Link.getKeys(null);
        client.Until(() => client.Link.aeskey != "");
        // The memory key has to reach both the link and the static field of XSONObject.
        Assert.Equal(("PERMKEYPERMKEYPE", 123456789012, 123456789012), (client.Link.aeskey, client.Link.memkey, XSONObject.memkey));
        Assert.Equal("Zürich 東京", client.Link.decryptByAESx3(client.Link.encryptByAESx3("Zürich 東京")));
    }

    [Fact]
    public void Only_the_file_that_was_requested_is_accepted()
    {
        // The first reply names another file than the one requested, and the second names the
        // right one. The client must refuse the first, count one failure and ask again.
        var names = new Queue<string>(["../auth", "song"]);
        server.Naked = reply =>
        {
            // Replies to the handshake and to requests without a file name stay as they are and
            // take no name from the queue.
            if (reply["c"].str != "bluebird" || server.Heard.Last().Secret["fileName"] is null) return;
            reply.SetField("b", true);
            reply.SetField("fileName", names.Dequeue());
        };
        client.Link.getFile(ScriptedServer.Tree("""{"fileName":"song"}"""));

        client.Until(() => client.Game.Files.Count > 0);

        Assert.StartsWith("song ", Assert.Single(client.Game.Files));
        Assert.Equal(1, client.Link.failedTimes);
    }

    /// <summary>
    /// The columns are the settings, whether the game is open, the hours in the maintenance text
    /// and the announcement for a German player. Without maintainHours the text says 3, and without
    /// a German text the English one is shown.
    /// </summary>
    public static TheoryData<string, bool, string, string> GlobalSettings => new()
    {
        { """{"globalStatus":false,"maintainHours":"2"}""", false, "2", "" },
        { """{"globalStatus":false}""", false, "3", "" },
        { """{"globalStatus":true,"announcement":{"announcementVersion":4,"announcementValid":1790000000000,"announcementMsgEN":"Hello","announcementMsgDE":"Hallo"}}""", true, null, "Hallo" },
        { """{"globalStatus":true,"announcement":{"announcementVersion":4,"announcementValid":1790000000000,"announcementMsgEN":"Hello"}}""", true, null, "Hello" },
    };

    [Theory, MemberData(nameof(GlobalSettings))]
    public void The_servers_settings_open_or_close_the_game(string settings, bool open, string hours, string announced)
    {
        // With two dollar signs, double braces insert the value and single ones remain part of the
        // tree.
        client.Link.updateGlobalSettings(ScriptedServer.Tree($$"""{"globalSettings":{{settings}}}"""));
        // Once the city has loaded, the player's language is known, and the announcement can be translated.
        client.Game.preferLng = "DE";
        client.Link.translateAnnouncement();

        Assert.Equal(open, client.Link.globalStatus);
        if (hours != null) Assert.Equal(client.Game.lng.getText("MaintenanceGlobalStatus").Replace("[1]", hours), client.Link.maintenanceMsg);
        Assert.Equal((announced, announced == "" ? 0 : 1790000000000), (client.Link.announcementMsg, client.Link.announcementValid));
    }
}
