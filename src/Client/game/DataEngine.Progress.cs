namespace Quorvel.Client;

/// <summary>How far the start-up has come, and which parts of the game are running. Some of these flags are set by other threads.</summary>
public partial class DataEngine
{
    /// <summary>Whether the game state has been set up.</summary>
    public bool enableFinished;

    /// <summary>Which of these are running: the game's rules, the heartbeat, and the links to the game server, the chat and the battle maps.</summary>
    public bool enableFrameUpdate, enableHeartbeat, enableRUpdate, enableAUpdate, enableRTSUpdate;

    /// <summary>Whether the link to the game server has been created.</summary>
    public bool remoteInited;

    /// <summary>Whether the world's tables have been copied to the account's folder, and whether all of them have been found there.</summary>
    public bool fileUpdateChecked, fileExistChecked;

    /// <summary>
    /// Whether the game has begun to compare the world's tables with the server's. <see cref="FileIO"/> clears this flag to have them compared again.
    /// </summary>
    public bool fileMD5Checked;

    /// <summary>Whether all tables match the server's, whether the game has begun to read them, and whether it uses them now.</summary>
    public bool fileMD5AllPassed, fileLoadRequested, fileLoaded;

    /// <summary>Whether the game has looked for a stored account, whether it can continue with one, and whether the account's file has been read.</summary>
    public bool dbExistChecked, dbAuthExist, dbFirstPartLoaded;

    /// <summary>Whether the game has begun to read the stored database, and whether it has finished, even if that failed.</summary>
    public volatile bool dbSecondPartLoadRequested, dbSecondPartLoaded;

    /// <summary>Whether the game has begun to send the first heartbeat, whether it has sent it, and whether the reply to a heartbeat has been applied.</summary>
    public volatile bool syncFirstInit, syncInited, continueInit;

    /// <summary>Whether the start-up has ended, successfully or not.</summary>
    public volatile bool initAsyncFinished;

    /// <summary>Whether the last registration or log-in succeeded, and whether the last attempt to give a guest's account a name did.</summary>
    public volatile bool reginResult, bindResult;

    /// <summary>Set this to log in again with the stored name and password, which fetches the whole database from the server.</summary>
    public volatile bool needReLogin;

    /// <summary>Set this to end the session and start the game again.</summary>
    public volatile bool needRestart;

    /// <summary>Whether the stored database can't be read, and can't be fetched from the server either, because its account isn't known.</summary>
    public volatile bool localDBBroken;

    /// <summary>Whether the database may be stored. This is true from the start of a session until its end.</summary>
    public volatile bool allowLocalSync;

    /// <summary>Whether the session's last heartbeat has been sent, but not answered yet.</summary>
    public volatile bool finalHBRunning;

    /// <summary>Seconds since the game last did the work that is due every second, every 5 seconds, and every 30 seconds.</summary>
    public float tick, slowTick, slow2Tick;

    /// <summary>Seconds since the game last looked for cities with outdated records, and the number of seconds after which it looks again.</summary>
    public float turtleTick, turtleTickMax = 200;

    /// <summary>
    /// Seconds since the lists of possible loot were last built, and the number of seconds
    /// after which they are built again. The first lists are built in the first frame.
    /// </summary>
    public float itemCacheTimer = 201, itemCacheTimerMax = 200;

    /// <summary>Seconds since the lists of great cities and of nearby cities were last sorted.</summary>
    public float sortMajorTimer = 121, sortNearbyTimer = 60;
}
