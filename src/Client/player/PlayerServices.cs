/*
 * Pairs each sending method of RemoteDatabaseX with an EncodeRequest method of the same name,
 * which turns the argument into a server request, and a Succeeded method that ignores the reply.
 */
namespace Quorvel.Client;

/// <summary>Reports to the server what the player spends and gains.</summary>
public partial class RemoteDatabaseX
{
    public virtual void uploadSyncData(BSONObject par) => Each(par);
    public virtual void updateGem(BSONObject par) => Each(par);
    public virtual void updateTimesand(BSONObject par) => Once(par);
    /// <summary>
    /// The argument may be left out, because the encoder takes the points from i.getVIPPoints().
    /// </summary>
    public virtual void updateVIPPoints(BSONObject par = null) => Each(par);
}

public partial class SocketCallbackHandler
{
    /// <summary>
    /// Read from the local database while the request is encoded, so change the balance there
    /// before that.
    /// </summary>
    private int Gems => i.d.db["playerInfo"]["gem"].GetNumber();

    public virtual BSONObject uploadSyncDataEncodeRequest(BSONObject par) => par.HasField("syncKey")
        ? Request("ServiceUploadSyncData", par, Uuid, Password, "syncKey", ("reduceData", par["reduceData"]), ("prizes", par["prizes"]))
        : Request("ServiceUploadSyncData", par, Uuid, Password);
    public virtual void uploadSyncDataSucceeded(BSONObject reply) { }

    /// <summary>
    /// The "gem" sent is the balance, not the caller's "gem". With a "syncKey", the caller's amount
    /// is required and goes out as "usedGem".
    /// </summary>
    public virtual BSONObject updateGemEncodeRequest(BSONObject par) => par.HasField("syncKey")
        ? Request("ServiceUpdateGem", par, Uuid, Password, ("gem", Gems), "syncKey", ("usedGem", Required(par, "gem")))
        : Request("ServiceUpdateGem", par, Uuid, Password, ("gem", Gems));
    public virtual void updateGemSucceeded(BSONObject reply) { }

    public virtual BSONObject updateTimesandEncodeRequest(BSONObject par) => Request("ServiceUpdateTimesand", par, Uuid, Password, "newTime");
    public virtual void updateTimesandSucceeded(BSONObject reply) { }

    public virtual BSONObject updateVIPPointsEncodeRequest(BSONObject par) =>
        Request("ServiceUpdateVIPPoints", par, Uuid, Password, ("currentPoints", i.getVIPPoints()));
    public virtual void updateVIPPointsSucceeded(BSONObject reply) { }
}
