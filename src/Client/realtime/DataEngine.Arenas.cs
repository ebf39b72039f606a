namespace Quorvel.Client;

/// <summary>
/// The real-time arenas, as the server has sent them. Each is a war on a battle map of its own. An arena's data is
/// replaced as a whole after each request for it. Between two requests, the server's updates keep it current.
/// </summary>
public partial class DataEngine
{
    /// <summary>Whether the list of arenas has arrived.</summary>
    public bool initRTSDataReceieved;

    /// <summary>The real-time arenas by id.</summary>
    public XSONObject rtsArenaData = XSONObject.obj;

    /// <summary>The arena that the player looks at. Its data may still be on its way.</summary>
    public string activeUAID;

    /// <summary>Whether the server has answered the request for an arena.</summary>
    public bool rtsPollFinished;

    /// <summary>The server's time for everything that moves on the map.</summary>
    public readonly GlidingClock rtsClock = new();

    /// <summary>The arena that the player looks at, or null until its data is there.</summary>
    public XSONObject activeArena => activeUAID is null ? null : rtsArenaData[activeUAID];

    /// <summary>The record of the quick war that the player has left by going home or ending the game. It says when the war ends.</summary>
    private XSONObject leftWar;

    /// <summary>How many milliseconds the quick war will go on without the player.</summary>
    internal long warLeft => Math.Max(0, leftWar.Long("until") - d.serverTime);

    internal void returnToWar() => u.returnToArena(leftWar.Text("uaid"));

    /// <summary>Whether the war in the active arena has ended. The player can then still look at the map, but can't give orders.</summary>
    internal bool isArenaOver => activeArena.Long("ctl", "until") is > 0 and var until && until <= u.rtsMap.now;
}
