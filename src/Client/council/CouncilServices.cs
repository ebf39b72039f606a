/*
 * Sends the council's three requests and passes on their replies. RemoteDatabaseX hands the
 * parameters to Each, while SocketCallbackHandler names the service and the fields to send, then
 * queues the reply with the name of its callback. The methods for one request share the beginning
 * of their names.
 */
namespace Quorvel.Client;

/// <summary>Requests that give something to the council or activate a policy.</summary>
public partial class RemoteDatabaseX
{
    public virtual void donateCivToCouncil(BSONObject par) => Each(par);
    public virtual void payRespectToCouncil(BSONObject par) => Each(par);
    public virtual void councilActivatePolicy(BSONObject par) => Each(par);
}

public partial class SocketCallbackHandler
{
    /// <summary>
    /// The donation screen passes its amount as "count", so the name has to stay the same in both
    /// places.
    /// </summary>
    public virtual BSONObject donateCivToCouncilEncodeRequest(BSONObject par) =>
        Request("ServiceCouncilDonateCiv", par, Uuid, Ubid, Username, Password, "count");
    /// <summary>
    /// With nameof, renaming the callback without changing this line fails to compile.
    /// </summary>
    public virtual void donateCivToCouncilSucceeded(BSONObject reply) => Queue(reply, nameof(i.donateCivToCouncilCallback));

    public virtual BSONObject payRespectToCouncilEncodeRequest(BSONObject par) =>
        Request("ServiceCouncilDonateRespect", par, Uuid, Ubid, Username, Password, "count");
    public virtual void payRespectToCouncilSucceeded(BSONObject reply) => Queue(reply, nameof(i.payRespectToCouncilCallback));

    public virtual BSONObject councilActivatePolicyEncodeRequest(BSONObject par) =>
        Request("ServiceCouncilActivatePolicy", par, Uuid, Ubid, Username, Password, "policyID");
    public virtual void councilActivatePolicySucceeded(BSONObject reply) => Queue(reply, nameof(i.councilActivatePolicyCallback));
}
