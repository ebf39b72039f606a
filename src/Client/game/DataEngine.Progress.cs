namespace Quorvel.Client;

/// <summary>How far the start-up has come, and which parts of the game are running. Other threads set some of these flags for the main thread.</summary>
public partial class DataEngine
{
    /// <summary>The game state is ready.</summary>
    public bool enableFinished;

    /// <summary>Which of these are running: the game's rules, the heartbeat, the link, the chat link, the real-time link.</summary>
    public bool enableFrameUpdate, enableHeartbeat, enableRUpdate, enableAUpdate, enableRTSUpdate;

    /// <summary>The link to the game server exists.</summary>
    public bool remoteInited;

    /// <summary>The world's tables have been copied to the account's folder; all of them exist there.</summary>
    public bool fileUpdateChecked, fileExistChecked;

    /// <summary>
    /// The comparison of the world's tables with the server's has begun. The file service clears this flag to have them compared again.
    /// </summary>
    public bool fileMD5Checked;

    /// <summary>All tables match the server's; the tables are being read; the game has taken them over.</summary>
    public bool fileMD5AllPassed, fileLoadRequested, fileLoaded;

    /// <summary>The game has looked for an account file; there is one; it has been read.</summary>
    public bool dbExistChecked, dbAuthExist, dbFirstPartLoaded;

    /// <summary>The database is being read; it has been read, or can't be.</summary>
    public volatile bool dbSecondPartLoadRequested, dbSecondPartLoaded;

    /// <summary>The first heartbeat is on its way; it has been sent; a heartbeat was answered.</summary>
    public volatile bool syncFirstInit, syncInited, continueInit;

    /// <summary>The start-up has nothing more to do.</summary>
    public volatile bool initAsyncFinished;

    /// <summary>The last registration or log-in succeeded; the last attempt to give a guest's account a name succeeded.</summary>
    public volatile bool reginResult, bindResult;

    /// <summary>Asks for a new log-in with the stored name and password, which fetches the whole database from the server.</summary>
    public volatile bool needReLogin;

    /// <summary>Asks for the end of the session and a new start.</summary>
    public volatile bool needRestart;

    /// <summary>The stored database can't be read, and no account is known that could fetch it again.</summary>
    public volatile bool localDBBroken;

    /// <summary>The database may be stored: from the start of a session until its end.</summary>
    public volatile bool allowLocalSync;

    /// <summary>The last heartbeat of the session is on its way.</summary>
    public volatile bool finalHBRunning;

    /// <summary>Seconds counted toward the work that is done every second, every 5 and every 30 seconds.</summary>
    public float tick, slowTick, slow2Tick;

    /// <summary>Seconds since the game last looked for outdated cities, and after how many seconds it looks again.</summary>
    public float turtleTick, turtleTickMax = 200;

    /// <summary>
    /// Seconds since the list of possible loot was last built, and how many pass until it
    /// is built again. The first list is built in the first frame.
    /// </summary>
    public float itemCacheTimer = 201, itemCacheTimerMax = 200;

    /// <summary>Seconds since the lists of great cities and of near cities were last sorted.</summary>
    public float sortMajorTimer = 121, sortNearbyTimer = 60;
}
