namespace Quorvel.Client;

/// <summary>What the program is started with.</summary>
public partial class DataEngine
{
    /// <summary>The server that knows where the game server is.</summary>
    public volatile string gatewayAddr = "127.0.0.1";
    public int gatewayPort;

    /// <summary>Takes the gateway's place when it can't be reached over IPv6.</summary>
    public string gatewayAddrIPV4 = "127.0.0.1";

    /// <summary>The next connections use IPv6, whatever the name service says.</summary>
    public volatile bool ipv6Force;

    public string clientVersion = typeof(DataEngine).Assembly.GetName().Version.ToString(3);

    /// <summary>The store this program came from, and its product code there.</summary>
    public string activeGoogleID = "";
    public string activeGoogleInternalID = "";

    /// <summary>Where that store shows a program, whose id follows.</summary>
    public string storePage = "https://play.google.com/store/apps/details?id=";

    /// <summary>The link starts by itself.</summary>
    public bool allowInit = true;

    /// <summary>The game has its real-time mode.</summary>
    public bool isRTSOk = true;

    /// <summary>Seconds between two heartbeats to the game server, the chat server and the real-time server.</summary>
    public float heartbeatInterval = 33, activeXHeartbeatInterval = 33, rtsXHeartbeatInterval = 33;

    /// <summary>Draw as often as the display shows pictures, not only 30 times a second.</summary>
    public bool allowMaxFPS = true;
    public bool showFPS;

    /// <summary>What is written to the log: the game's lines and the link's.</summary>
    public bool allowLog, allowRLog;

    /// <summary>More lines in the log.</summary>
    public bool allowDebug;

    /// <summary>An account with this in its id gets them.</summary>
    public string debugMarker = "vorpex";

    public bool showResponse;

    /// <summary>The stored database has a readable copy beside it.</summary>
    public bool allowDebugDB;

    public bool allowShareDebug, allowReviewDebug, wwDebug;

    /// <summary>Sharing is not offered.</summary>
    public bool disableShare;

    /// <summary>A device whose clock runs wrong is noticed.</summary>
    public bool allowTimeDetect;

    /// <summary>The ground is one green.</summary>
    public bool isGreenBG;

    /// <summary>Play on while the server says that it is closed.</summary>
    public bool ignoreMaintain;
}
