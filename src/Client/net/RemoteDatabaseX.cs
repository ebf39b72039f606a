namespace Quorvel.Client;

/// <summary>The link to the game server.</summary>
public partial class RemoteDatabaseX
{
    public DataEngine i;

    /// <summary>Asks the server for the account's permanent key and memory key.</summary>
    public virtual void getKeys(BSONObject par)
    {
    }

    /// <summary>Asks the server for the file that "fileName" names; every call asks anew.</summary>
    public virtual void getFile(BSONObject par)
    {
    }
}
