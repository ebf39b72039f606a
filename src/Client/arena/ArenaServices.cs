/*
 * Links the arena's two requests to the server with the DataEngine callbacks that take their
 * replies. Callbacks are queued by name, so those methods must keep matching signatures. The match
 * screen also checks by name whether getArenaMatch is queued, before it requests again.
 */
namespace Quorvel.Client;

/// <summary>Requests the arena's opponents, and reports how a battle with one of them ended.</summary>
public partial class RemoteDatabaseX
{
    public virtual void getArenaMatch(BSONObject par = null) => Once(par);
    public virtual void updateArenaBattleResult(BSONObject par) => Once(par);
}

public partial class SocketCallbackHandler
{
    public virtual BSONObject getArenaMatchEncodeRequest(BSONObject par) => Request("ServiceArenaMatch", par, Uuid, Password);
    public virtual void getArenaMatchSucceeded(BSONObject reply) => Queue(reply, nameof(i.getArenaMatchCallback));

    public virtual BSONObject updateArenaBattleResultEncodeRequest(BSONObject par) =>
        Request("ServiceUploadArenaBattleFinale", par, Uuid, Password, ("battleFinale", par));
    public virtual void updateArenaBattleResultSucceeded(BSONObject reply) => Queue(reply, nameof(i.updateArenaBattleResultCallback));
}
