/*
 * Builds the request for the rankings, which carries the player's nation, and queues a successful
 * reply for getRankCallback in DataEngine.
 */
namespace Quorvel.Client;

/// <summary>The request for the rankings.</summary>
public partial class RemoteDatabaseX
{
    public virtual void getRank(BSONObject par = null) => Once(par);
}

public partial class SocketCallbackHandler
{
    public virtual BSONObject getRankEncodeRequest(BSONObject par) =>
        Request("ServiceGetRank", par, Uuid, ("v3", true), Password, ("nation", i.getPlayerNation()));
    public virtual void getRankSucceeded(BSONObject reply) => Queue(reply, nameof(i.getRankCallback));
}
