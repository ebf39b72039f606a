namespace Quorvel.Client;

/// <summary>Commands for the arenas of the battle map. "uaid" is the id of an arena, and "umid" the id of a march.</summary>
public partial class RemoteDatabaseX
{
    public virtual void initRTSSession(BSONObject par = null) => Once(par);
    public virtual void initRTSData(BSONObject par = null) => Once(par);
    public virtual void joinRTSArena(BSONObject par) => Once(par);
    public virtual void getRTSArenaStandardData(BSONObject par) => Once(par);
    public virtual void rtsDeploy(BSONObject par) => Once(par);

    /// <summary>Makes a march arrive sooner, for gems. "key" names the offer in "RTSControl".</summary>
    public virtual void rtsAccelerate(BSONObject par) => Once(par);

    /// <summary>Calls back the soldiers of a march.</summary>
    public virtual void rtsRecall(BSONObject par) => Each(par);

    /// <summary>Strikes a place ("targetCity"). The server uses the player's weapon that has been ready the longest.</summary>
    public virtual void rtsStrike(BSONObject par) => Once(par);

    /// <summary>Sets the text ("memo") that the holder of a place ("targetCity") shows to everybody who looks at it.</summary>
    public virtual void rtsMemo(BSONObject par) => Each(par);
}

public partial class SocketCallbackHandler
{
    public virtual BSONObject initRTSSessionEncodeRequest(BSONObject par) => Extend(par, "ServiceInitRTSSession", Uuid, ("sessionKey", i.r.tempkey));
    public virtual void initRTSSessionSucceeded(BSONObject reply) => Queue(reply, nameof(i.initRTSSessionCallback));

    public virtual BSONObject initRTSDataEncodeRequest(BSONObject par) => inArenas("getAvailableArenaList", par);
    public virtual void initRTSDataSucceeded(BSONObject reply) => Queue(reply, nameof(i.initRTSDataCallback));

    public virtual BSONObject joinRTSArenaEncodeRequest(BSONObject par) => inArenas("joinArena", par, "uaid");
    public virtual void joinRTSArenaSucceeded(BSONObject reply) => Queue(reply, nameof(i.joinRTSArenaCallback));

    public virtual BSONObject getRTSArenaStandardDataEncodeRequest(BSONObject par) => inArenas("getRTSArenaStandardData", par, "uaid");
    public virtual void getRTSArenaStandardDataSucceeded(BSONObject reply) => Queue(reply, nameof(i.getRTSArenaStandardDataCallback));

    public virtual BSONObject rtsDeployEncodeRequest(BSONObject par) => inArenas("rtsDeploy", par, ("marchData", par));
    public virtual void rtsDeploySucceeded(BSONObject reply) => Queue(reply, nameof(i.rtsDeployCallback));

    public virtual BSONObject rtsAccelerateEncodeRequest(BSONObject par) => inArenas("accelerate", par, "uaid", "umid", "key", "syncKey");
    public virtual void rtsAccelerateSucceeded(BSONObject reply) => Queue(reply, nameof(i.rtsAccelerateCallback));

    public virtual BSONObject rtsRecallEncodeRequest(BSONObject par) => inArenas("recall", par, "uaid", "umid");
    public virtual void rtsRecallSucceeded(BSONObject reply) => Queue(reply, nameof(i.rtsRecallCallback));

    public virtual BSONObject rtsStrikeEncodeRequest(BSONObject par) => inArenas("strike", par, "uaid", "targetCity");
    public virtual void rtsStrikeSucceeded(BSONObject reply) => Queue(reply, nameof(i.rtsStrikeCallback));

    public virtual BSONObject rtsMemoEncodeRequest(BSONObject par) => inArenas("memo", par, "uaid", "targetCity", "memo");
    public virtual void rtsMemoSucceeded(BSONObject reply) => Queue(reply, nameof(i.rtsMemoCallback));

    private BSONObject inArenas(string cmd, BSONObject par, params ReadOnlySpan<ServiceField> fields) =>
        Request("ServiceRTSOperation", par, [("cmd", cmd), Uuid, Password, .. fields]);
}
