using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The game state and its operations.</summary>
public partial class DataEngine : Behaviour
{
    /// <summary>The player database of the present account.</summary>
    public Database d;

    /// <summary>The link to the game server.</summary>
    public RemoteDatabaseX r;

    public FileIO fio;

    /// <summary>The texts in the player's language.</summary>
    public LngManager lng;

    public UIEngine u;

    /// <summary>The present comparison of the world's tables with the server's has begun; the file service asks for another by taking it back.</summary>
    public bool fileMD5Checked;

    /// <summary>The program's own data folder, where the first account's files lie and the other accounts have a folder each.</summary>
    public string dataFolder;

    /// <summary>The folder of the present account's files.</summary>
    public string persistentPath;

    /// <summary>The keys of changes sent since the last save, each with the server time at which it was made.</summary>
    public BSONObject ramSynckeys = BSONObject.obj;

    /// <summary>The start-up machine has nothing more to do.</summary>
    public volatile bool initAsyncFinished;

    /// <summary>Asks for a new log-in with the stored name and password, which brings the whole database from the server.</summary>
    public volatile bool needReLogin;

    /// <summary>The stored database can't be read, and no account is known that could fetch it again.</summary>
    public volatile bool localDBBroken;

    public virtual void ExceptionHandler(Exception exception) =>
        xDebug.LogError("ExceptionHandler " + exception + " StackTrace " + Environment.StackTrace);
}
