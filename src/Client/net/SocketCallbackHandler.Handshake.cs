/*
 * Builds the requests and takes the replies for the commands that open a session, and for fetching
 * keys and files. When the link starts, it queues pelmo, handshake, buildtrust and
 * secureTunnelTest in that order. ResponseData has already stored addresses and session values
 * when it decoded the reply, so the first two handlers only log.
 */
namespace Quorvel.Client;

public partial class SocketCallbackHandler
{
    /// <summary>
    /// Each name is both a field of the buildtrust reply and the key in FileIO.hashTable.
    /// </summary>
    private static readonly string[] tableSums = ["citiesHashMD5", "countriesArrayMD5", "countriesHashMD5", "countryCityMapMD5", "countryCapitalMapMD5"];

    // The requests of these three commands have no secret part.
    public virtual BSONObject pelmoEncodeRequest(BSONObject param) => null;
    public virtual BSONObject handshakeEncodeRequest(BSONObject param) => null;
    public virtual BSONObject buildtrustEncodeRequest(BSONObject param) => null;

    public virtual BSONObject secureTunnelTestEncodeRequest(BSONObject param) => Row.Of(("serviceClass", "ServiceTunnelTest"));

    public virtual BSONObject getFileEncodeRequest(BSONObject param)
    {
        var request = Request("ServiceGetFile");
        request.SetField("fileName", Required(param, "fileName"));
        return request;
    }

    public virtual BSONObject getKeysEncodeRequest(BSONObject param)
    {
        // The parameter is ignored; the account is read when the request is built.
        var request = Request("ServiceGetKey");
        request.Set(("uuid", i.d.uuid), ("password", i.d.password));
        return request;
    }

    /// <summary>Empty, because the link itself has already taken the keys.</summary>
    public virtual void getKeysSucceeded(BSONObject result) { }

    public virtual void pelmoSucceeded(BSONObject result) => xDebug.Log("pelmo 完成 @ SocketCallbackHandler");

    public virtual void handshakeSucceeded(BSONObject result) => xDebug.Log("handshake 完成 @ SocketCallbackHandler");

    /// <summary>Gives <see cref="FileIO"/> its keys and checksums. The game's start waits until this is done.</summary>
    public virtual void buildtrustSucceeded(BSONObject result)
    {
        xDebug.Log($"收到服务器Trust包：{result.ToLogString()}");
        FileIO.svrkey = result["svrkey"].n;
        FileIO.key = result["fileKey"].str;
        foreach (var name in tableSums) FileIO.hashTable[name] = result[name].str;
        // Set last, so that a thread that sees true also finds the keys and checksums.
        i.r.sessionStarted = true;
        i.timeTrace("buildtrust 完成 @ SocketCallbackHandler");
    }

    public virtual void getFileSucceeded(ResponseData response)
    {
        // A file has no secret tree, so the naked part carries the handler's name.
        response.naked.SetField("cmd", "getFileCallback");
        i.r.nonBlockingBinaryResults.Enqueue(response);
    }
}
