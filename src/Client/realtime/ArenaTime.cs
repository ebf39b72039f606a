using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Shows the arena's name and the time until its war ends. After the end, a button that leads home appears.</summary>
public class ArenaTime : GameBehaviour
{
    /// <summary>How many milliseconds the screen waits after the countdown, to give the server time to end the war.</summary>
    private const long Ending = 1000;

    [Scene] public Text arenaTitle, timeLeft;
    [Scene] public SceneObject goHome;

    /// <summary>The arena whose name is shown, and whether its war was still going on in the last frame.</summary>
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
        var runs = left > (isRunning && !isNew ? -Ending : 0);
        if (runs) u.showCountdown(timeLeft, Math.Max(0, left));
        else if (isNew || isRunning)
        {
            timeLeft.Value = i.lng.getText("ArenaOver");
            // The reply to the next heartbeat brings the player's rank, his prize, and his returning soldiers.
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
