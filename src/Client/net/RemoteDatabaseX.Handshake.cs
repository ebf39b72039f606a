namespace Quorvel.Client;

/// <summary>The commands that open the link, and the two that fetch files and keys.</summary>
public partial class RemoteDatabaseX
{
    public virtual void pelmo(BSONObject par = null) => EnqueueOnce(nameof(pelmo), cloneRequest(par));

    public virtual void handshake(BSONObject par = null) => EnqueueOnce(nameof(handshake), cloneRequest(par));

    public virtual void buildtrust(BSONObject par = null) => EnqueueOnce(nameof(buildtrust), cloneRequest(par));

    public virtual void secureTunnelTest(BSONObject par = null) => EnqueueOnce(nameof(secureTunnelTest), cloneRequest(par));

    /// <summary>Asks the server for the account's permanent key and memory key.</summary>
    public virtual void getKeys(BSONObject par) => EnqueueOnce(nameof(getKeys), cloneRequest(par));

    /// <summary>Asks the server for the file that "fileName" names; every call asks anew.</summary>
    public virtual void getFile(BSONObject par) => Enqueue(nameof(getFile), cloneRequest(par));
}
