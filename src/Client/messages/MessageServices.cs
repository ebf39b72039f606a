namespace Quorvel.Client;

/// <summary>Which messages the player has got.</summary>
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
