using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The arena's name, and the time until its war ends.</summary>
public class ArenaTime : GameBehaviour
{
    [Scene] public Text arenaTitle, timeLeft;

    /// <summary>The arena whose name stands here, and whether its war goes on.</summary>
    private string shown;
    private bool isRunning;

    public override void OnEnabled() => shown = null;

    public override void OnFrame()
    {
        if (i.activeArena is not { } arena) return;
        var (left, isNew) = (arena.Long("ctl", "until") - u.rtsMap.now, shown != i.activeUAID);
        if (isNew)
        {
            shown = i.activeUAID;
            arenaTitle.Value = u.getArenaTitle(arena["ctl"]);
        }
        if (left > 0) u.showCountdown(timeLeft, left);
        else if (isNew || isRunning)
        {
            timeLeft.Value = i.lng.getText("ArenaOver");
            // Whoever comes later has read it in his mail.
            if (!isNew) u.celebrate(i.lng.getText("ArenaOverLong"), "btnRank", "success");
        }
        if (isNew || isRunning != left > 0) u.rtsMap.showMarches(left > 0);
        isRunning = left > 0;
    }
}
