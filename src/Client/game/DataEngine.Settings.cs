namespace Quorvel.Client;

/// <summary>The settings with which the program starts.</summary>
public partial class DataEngine
{
    /// <summary>The server that knows where the game server is.</summary>
    public volatile string gatewayAddr = "127.0.0.1";
    public int gatewayPort;

    /// <summary>Replaces the gateway's address when the gateway doesn't answer over IPv6.</summary>
    public string gatewayAddrIPV4 = "127.0.0.1";

    /// <summary>Whether the next connections use IPv6, whatever the name service says.</summary>
    public volatile bool ipv6Force;

    public string clientVersion = typeof(DataEngine).Assembly.GetName().Version.ToString(3);

    /// <summary>The program's id in the app store, and the key under which the server keeps settings for this edition of the program.</summary>
    public string activeGoogleID = "";
    public string activeGoogleInternalID = "";

    /// <summary>The address of a program's page in the app store, without the program's id at the end.</summary>
    public string storePage = "https://play.google.com/store/apps/details?id=";

    /// <summary>Whether the start-up begins by itself.</summary>
    public bool allowInit = true;

    /// <summary>Whether the real-time mode is available.</summary>
    public bool isRTSOk = true;

    /// <summary>Seconds between two heartbeats to the game server, the chat server and the real-time server.</summary>
    public float heartbeatInterval = 33, activeXHeartbeatInterval = 33, rtsXHeartbeatInterval = 33;

    /// <summary>Whether to draw as often as the display refreshes, and not only 30 times a second.</summary>
    public bool allowMaxFPS = true;
    public bool showFPS;

    /// <summary>Whether the log contains the game's own lines, and whether it contains those of the link to the server.</summary>
    public bool allowLog, allowRLog;

    /// <summary>Whether to write more lines to the log, and to skip some waiting times, such as the wait for the arena's rewards.</summary>
    public bool allowDebug;

    /// <summary>An account whose id contains this text turns on <see cref="allowDebug"/>.</summary>
    public string debugMarker = "vorpex";

    public bool showResponse;

    /// <summary>Whether to save a readable copy next to the stored database, and to load the game from that copy.</summary>
    public bool allowDebugDB;

    public bool allowShareDebug, allowReviewDebug, wwDebug;

    public bool disableShare;

    /// <summary>Whether to stop the game if its clock has too often been ahead of the server's.</summary>
    public bool allowTimeDetect;

    /// <summary>Whether to draw the ground in a single shade of green.</summary>
    public bool isGreenBG;

    /// <summary>Whether the game goes on even while the server reports that it is closed for maintenance.</summary>
    public bool ignoreMaintain;
}
