namespace Quorvel.Client;

/// <summary>The arenas of the real-time mode.</summary>
public partial class RemoteDatabaseX
{
    public virtual void initRTSSession(BSONObject par = null) => Once(par);
    public virtual void initRTSData(BSONObject par = null) => Once(par);
    public virtual void joinRTSArena(BSONObject par) => Once(par);
    public virtual void getRTSArenaStandardData(BSONObject par) => Once(par);
    public virtual void rtsDeploy(BSONObject par) => Once(par);
}

public partial class SocketCallbackHandler
{
    public virtual BSONObject initRTSSessionEncodeRequest(BSONObject par) => Extend(par, "ServiceInitRTSSession", Uuid, ("sessionKey", i.r.tempkey));
    public virtual void initRTSSessionSucceeded(BSONObject reply) => Queue(reply, nameof(i.initRTSSessionCallback));

    public virtual BSONObject initRTSDataEncodeRequest(BSONObject par) =>
        Request("ServiceRTSOperation", par, ("cmd", "getAvailableArenaList"), Uuid, Password);
    public virtual void initRTSDataSucceeded(BSONObject reply) => Queue(reply, nameof(i.initRTSDataCallback));

    public virtual BSONObject joinRTSArenaEncodeRequest(BSONObject par) =>
        Request("ServiceRTSOperation", par, ("cmd", "joinArena"), Uuid, Password, "uaid");
    public virtual void joinRTSArenaSucceeded(BSONObject reply) => Queue(reply, nameof(i.joinRTSArenaCallback));

    public virtual BSONObject getRTSArenaStandardDataEncodeRequest(BSONObject par) =>
        Request("ServiceRTSOperation", par, ("cmd", "getRTSArenaStandardData"), Uuid, Password, "uaid");
    public virtual void getRTSArenaStandardDataSucceeded(BSONObject reply) => Queue(reply, nameof(i.getRTSArenaStandardDataCallback));

    public virtual BSONObject rtsDeployEncodeRequest(BSONObject par) =>
        Request("ServiceRTSOperation", par, ("cmd", "rtsDeploy"), Uuid, Password, ("marchData", par));
    public virtual void rtsDeploySucceeded(BSONObject reply) => Queue(reply, nameof(i.rtsDeployCallback));
}
