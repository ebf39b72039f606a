namespace Quorvel.Client;

/// <summary>The commands that open the link, and those that fetch files and keys. Also builds the requests of all commands.</summary>
public partial class RemoteDatabaseX
{
    public virtual void pelmo(BSONObject par = null) => EnqueueOnce(nameof(pelmo), cloneRequest(par));

    public virtual void handshake(BSONObject par = null) => EnqueueOnce(nameof(handshake), cloneRequest(par));

    public virtual void buildtrust(BSONObject par = null) => EnqueueOnce(nameof(buildtrust), cloneRequest(par));

    public virtual void secureTunnelTest(BSONObject par = null) => EnqueueOnce(nameof(secureTunnelTest), cloneRequest(par));

    /// <summary>Asks the server for the account's permanent key and memory key.</summary>
    public virtual void getKeys(BSONObject par) => EnqueueOnce(nameof(getKeys), cloneRequest(par));

    /// <summary>Asks the server for the file that "fileName" names, even if the same request is already waiting.</summary>
    public virtual void getFile(BSONObject par) => Enqueue(nameof(getFile), cloneRequest(par));

    private RequestData Request(Exchange talk)
    {
        var stage = talk.command switch
        {
            nameof(pelmo) => "pelmo",
            nameof(handshake) => "bluemoon",
            nameof(buildtrust) => "sandbird",
            _ => "bluebird",
        };
        var naked = Row.Of(("c", stage));
        if (stage is "sandbird" or "bluebird") naked.SetField("i", sessionID);
        if (talk.command == nameof(getFile)) naked.SetField("b", true);
        naked.SetField("v", i.clientVersion);
        if (stage == "bluemoon")
        {
            naked.Set(("platform", "Android"), ("storeID", i.activeGoogleID), ("internalID", i.activeGoogleInternalID));
        }

        if (stage == "sandbird") naked.SetField("r", encryptAESKeyByRSA());
        var secret = Secret(talk);
        if (i.allowDebug && secret != null) xDebug.LogR("encoded request going to send: " + secret.ToLogString());
        return new RequestData(this, naked, secret, talk.number);
    }

    private BSONObject Secret(Exchange talk)
    {
        try
        {
            var request = socketEncode(talk.command + "EncodeRequest", talk.param);
            // Orders, such as attacks, are also stored in the player's record, where the server finds them by this key.
            if (talk.param["syncKey"] is { } key && request?.HasField("syncKey") == false) request.SetField("syncKey", key);
            return request;
        }
        catch (Exception exception)
        {
            throw new UnsendableException(talk.command, exception);
        }
    }

    /// <summary>Stores the account's keys or, if the server refused to send them, lets the player choose an account again.</summary>
    private void TakeKeys(BSONObject reply)
    {
        if (reply["request"]?.str is null or "success") setKeys(reply["permKey"].str, reply["memKey"].n);
        else i.Stage.Post(() => i.refuseStoredAccount(reply));
    }

    /// <summary>Called when the server doesn't send a file. If it is one of the world's tables, the game can't start.</summary>
    private void MissFile(string name)
    {
        xDebug.LogRError("The server has no file " + name);
        if (i.fio.files.Contains(name)) FileIO.exitCtl = true;
    }
}
