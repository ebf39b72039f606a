namespace Quorvel.Client;

/// <summary>What the program is started with.</summary>
public partial class DataEngine
{
    /// <summary>The server that knows where the game server is.</summary>
    public volatile string gatewayAddr = "127.0.0.1";
    public int gatewayPort;

    /// <summary>Replaces the gateway's address when the gateway doesn't answer over IPv6.</summary>
    public string gatewayAddrIPV4 = "127.0.0.1";

    /// <summary>The next connections use IPv6, whatever the name service says.</summary>
    public volatile bool ipv6Force;

    public string clientVersion = typeof(DataEngine).Assembly.GetName().Version.ToString(3);

    /// <summary>The program's id in its store, and the key under which the server keeps settings for this edition of the program.</summary>
    public string activeGoogleID = "";
    public string activeGoogleInternalID = "";

    /// <summary>The address of a program's page in the store, without the program's id at the end.</summary>
    public string storePage = "https://play.google.com/store/apps/details?id=";

    /// <summary>The start-up begins by itself, without a call.</summary>
    public bool allowInit = true;

    /// <summary>The real-time mode is available.</summary>
    public bool isRTSOk = true;

    /// <summary>Seconds between two heartbeats to the game server, the chat server and the real-time server.</summary>
    public float heartbeatInterval = 33, activeXHeartbeatInterval = 33, rtsXHeartbeatInterval = 33;

    /// <summary>Draw as often as the display shows pictures, not only 30 times a second.</summary>
    public bool allowMaxFPS = true;
    public bool showFPS;

    /// <summary>What is written to the log: the game's lines and the link's.</summary>
    public bool allowLog, allowRLog;

    /// <summary>Write more lines to the log.</summary>
    public bool allowDebug;

    /// <summary>An account whose id contains this text turns on <see cref="allowDebug"/>.</summary>
    public string debugMarker = "vorpex";

    public bool showResponse;

    /// <summary>Save a readable copy next to the stored database.</summary>
    public bool allowDebugDB;

    public bool allowShareDebug, allowReviewDebug, wwDebug;

    /// <summary>Sharing is not offered.</summary>
    public bool disableShare;

    /// <summary>Stop the game if its clock is found ahead of the server's too often.</summary>
    public bool allowTimeDetect;

    /// <summary>Draw the ground in a single green.</summary>
    public bool isGreenBG;

    /// <summary>Play on while the server says that it is closed.</summary>
    public bool ignoreMaintain;
}
