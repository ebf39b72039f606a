/*
 * Builds the request for an expedition's opponents, to which it adds the player's nation, and
 * queues a successful reply with the name of the callback that stores them.
 */
namespace Quorvel.Client;

/// <summary>Asks the server for the opponents of an expedition.</summary>
public partial class RemoteDatabaseX
{
    public virtual void getExpeditionMatch(BSONObject par = null) => Once(par);
}

public partial class SocketCallbackHandler
{
    public virtual BSONObject getExpeditionMatchEncodeRequest(BSONObject par) =>
        Request("ServiceGetExpeditionMatch", par, Uuid, Password, ("nation", i.getPlayerNation()));
    public virtual void getExpeditionMatchSucceeded(BSONObject reply) => Queue(reply, nameof(i.getExpeditionMatchCallback));
}
