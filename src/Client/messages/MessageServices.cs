/*
 * Passes the given record to Once, and builds the request that carries it as "confirmedMessages";
 * a successful reply needs no further action.
 */
namespace Quorvel.Client;

/// <summary>Tells the server which messages the player has received.</summary>
public partial class RemoteDatabaseX
{
    public virtual void confirmMessage(BSONObject par) => Once(par);
}

public partial class SocketCallbackHandler
{
    public virtual BSONObject confirmMessageEncodeRequest(BSONObject par) =>
        Request("ServiceConfirmMessage", par, Uuid, Password, ("confirmedMessages", par));
    public virtual void confirmMessageSucceeded(BSONObject reply) { }
}
