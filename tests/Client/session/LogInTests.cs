/*
 * Checks when an account's keys change and when its stored file may change. The constructor
 * connects a stored account's link to a callback handler, so that a test can hand a server's reply
 * straight to loginSucceeded. The link holds the key and the mask, but the mask must also appear
 * in the static XSONObject.memkey, so the tests compare both places.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>An account's keys come with the reply to a log-in. For a registration, the client makes them.</summary>
[Collection(ClientTrees.Name)]
public sealed class LogInTests : IDisposable
{
    private readonly TemporaryFolder folder = new();
    private readonly StoredAccount account;
    private readonly RemoteDatabaseX link;
    private readonly SocketCallbackHandler handler;

    public LogInTests()
    {
        account = new StoredAccount(folder.Path);
        link = account.Engine.r;
        handler = link.socketCallbackHandler = new SocketCallbackHandler { i = account.Engine };
    }

    public void Dispose()
    {
        account.Dispose();
        folder.Dispose();
    }

    [Fact]
    public void A_log_in_brings_the_keys_but_nothing_is_stored_until_the_new_database_is_in_place()
    {
        account.Register();
        account.Save();
        var before = folder.Read("pi.bytes");
        var (key, mask) = (link.aeskey, link.memkey);

        handler.loginSucceeded(new BSONObject("""{"request":"failed","failReason":"authenticationFailed"}"""));
        Assert.Equal((key, mask), (link.aeskey, link.memkey));
        Assert.Contains("authenticationFailed", link.reginResultStr);

        handler.loginSucceeded(new BSONObject("""{"request":"success","player":{"playerInfo":{"permKey":"ABCDEFGHIJKLMNOP","memKey":99}}}"""));
        Assert.Equal(("ABCDEFGHIJKLMNOP", 99, 99), (link.aeskey, link.memkey, XSONObject.memkey));
        // Without this, an unchanged file could simply mean that Save had nothing to write.
        XSONObject.setAllWritable();
        account.Save();
        Assert.Equal(before, folder.Read("pi.bytes"));

        // Once Register has put a database in place, Save writes again, and the link's current
        // keys must be able to read the result.
        account.Register();
        account.Save();
        Assert.Contains("安娜", link.decryptByAESx3(folder.Read("pi.bytes")));
    }

    [Fact]
    public void A_second_request_to_register_keeps_the_keys_of_the_first()
    {
        link.register(new BSONObject("""{"username":"anna"}"""));
        var (key, mask) = (link.aeskey, link.memkey);
        link.register(new BSONObject("""{"username":"anna"}"""));

        Assert.Matches("^[A-Y]{16}$", key);
        Assert.NotEqual("QWERTYUIOPASDFGH", key);
        Assert.Equal((key, mask, mask), (link.aeskey, link.memkey, XSONObject.memkey));
        // Two calls leave one command in the queue, so the second does not ask for another
        // registration.
        Assert.Single(link.cmds);
    }
}
