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

    public string clientVersion = "1.0.0";

    /// <summary>The store this program came from, and its product code there.</summary>
    public string activeGoogleID = "";
    public string activeGoogleInternalID = "";

    /// <summary>The language that the player chose, if any.</summary>
    public string preferLng = "";

    /// <summary>More lines in the log.</summary>
    public bool allowDebug;
    public bool showResponse;

    /// <summary>Play on while the server says that it is closed.</summary>
    public bool ignoreMaintain;
}
