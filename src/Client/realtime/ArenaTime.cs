using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The arena's name, and the time until its war ends. Then it shows the way home.</summary>
public class ArenaTime : GameBehaviour
{
    /// <summary>Milliseconds after which the server has ended the war, too.</summary>
    private const long Ending = 1000;

    [Scene] public Text arenaTitle, timeLeft;
    [Scene] public SceneObject goHome;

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
        var runs = left > (isNew ? 0 : -Ending);
        if (runs) u.showCountdown(timeLeft, Math.Max(0, left));
        else if (isNew || isRunning)
        {
            timeLeft.Value = i.lng.getText("ArenaOver");
            // The player's place, his prize and his soldiers come with the next heartbeat.
            if (!isNew) i.sync.hurry();
        }
        if (isNew || isRunning != runs)
        {
            u.rtsMap.showMarches(runs);
            goHome.Active = !runs;
        }
        isRunning = runs;
    }
}
