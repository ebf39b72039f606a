using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The arena's name, and the time until its war ends.</summary>
public class ArenaTime : GameBehaviour
{
    [Scene] public Text arenaTitle, timeLeft;

    /// <summary>The arena whose end the player has seen coming.</summary>
    private string watched;

    public override void OnFrame()
    {
        if (i.activeArena is not { } arena) return;
        arenaTitle.Value = u.getArenaTitle(arena["ctl"]);
        var left = arena.Long("ctl", "until") - u.rtsMap.now;
        if (left > 0)
        {
            watched = i.activeUAID;
            u.showCountdown(timeLeft, left);
            return;
        }
        timeLeft.Value = i.lng.getText("ArenaOver");
        if (watched != i.activeUAID) return;
        watched = null;
        u.celebrate(i.lng.getText("ArenaOverLong"), "btnRank", "success");
    }
}
