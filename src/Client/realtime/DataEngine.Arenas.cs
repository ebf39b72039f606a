namespace Quorvel.Client;

/// <summary>The real-time arenas, as the server has sent them. Each is replaced whole when it is asked for, and changed by updates in between.</summary>
public partial class DataEngine
{
    /// <summary>The list of arenas is there.</summary>
    public bool initRTSDataReceieved;

    /// <summary>The real-time arenas by id.</summary>
    public XSONObject rtsArenaData = XSONObject.obj;

    /// <summary>The arena that the player looks at. Its data may still be on its way.</summary>
    public string activeUAID;

    /// <summary>The server has answered the request for an arena.</summary>
    public bool rtsPollFinished;

    /// <summary>The server's time, for what moves.</summary>
    public readonly GlidingClock rtsClock = new();

    /// <summary>The arena that the player looks at, or null until its data is there.</summary>
    public XSONObject activeArena => activeUAID is null ? null : rtsArenaData[activeUAID];

    /// <summary>The quick war that the player has left, for his city or with the game, and when it ends.</summary>
    private XSONObject leftWar;

    /// <summary>How long that war still goes on without him.</summary>
    internal long warLeft => Math.Max(0, leftWar.Long("until") - d.serverTime);

    internal void returnToWar() => u.returnToArena(leftWar.Text("uaid"));

    /// <summary>The war of the active arena has ended: the map is still there to be looked at, but takes no orders.</summary>
    internal bool isArenaOver => activeArena.Long("ctl", "until") is > 0 and var until && until <= u.rtsMap.now;
}
