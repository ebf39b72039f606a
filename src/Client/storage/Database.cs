namespace Quorvel.Client;

/// <summary>The player database: the tree, the account it belongs to, the server's clock, and its files on this device.</summary>
public partial class Database
{
    /// <summary>
    /// The lock on the player database. The main thread holds it while the game works on a frame. Any other thread must hold it while it
    /// changes the tree. This way, all changes of one action are stored together. A thread that holds the lock may enter it again.
    /// </summary>
    public static readonly Lock gate = new();

    /// <summary>Seconds since the last heartbeat; a large number makes the next one start at once.</summary>
    public float timer;

    public string username = "";
    public string uuid = "";

    /// <summary>The plain password; stored only in protected form.</summary>
    public string password = "";

    /// <summary>Milliseconds since 1970, UTC, by the server's clock.</summary>
    public long serverTime;

    public XSONObject db;

    public DataEngine i;

    /// <summary>The text that was made last: the whole database (see <see cref="writeToCon"/>) or the account file.</summary>
    public string str;

    public virtual void init(DataEngine engine)
    {
        i = engine;
        initParts();
        initVault();
    }

    public virtual void writeToCon() => str = db.ToString();

    public virtual void fileIO()
    {
    }

    public virtual void displayServertime()
    {
    }
}
