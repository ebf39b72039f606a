/*
 * Copies the entrance's open and upcoming arenas into a fixed set of rows whenever the screen is
 * enabled; each row's updateUI then fills or hides it.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Lists the arenas that are open or about to begin.</summary>
public class RTSArenaList : GameBehaviour
{
    [Scene("arenaList")] public List<RTSArenaListElement> arenaItemList;
    [Scene] public SceneObject countdownList;
    [Scene("countdownList")] public List<RTSArenaCountdownElement> countdownItemList;

    public override void OnEnabled()
    {
        fillList();
        fillCountdownList();
    }

    public virtual void fillList()
    {
        var arenas = u.ctlRTSEntranceUI.arenaList;
        for (var at = 0; at < arenaItemList.Count; at++)
        {
            // With 3 arenas and 5 rows, the last two get null and hide; arenas beyond the last row
            // aren't shown.
            arenaItemList[at].sourceData = at < arenas.Count ? arenas[at] : null;
            arenaItemList[at].updateUI();
        }
    }

    public virtual void fillCountdownList()
    {
        var arenas = u.ctlRTSEntranceUI.countdownArenas;
        countdownList.Active = arenas.Count > 0;
        for (var at = 0; at < countdownItemList.Count; at++)
        {
            // The key names the arena, its value is the start in server milliseconds; a null key
            // hides the row.
            var row = countdownItemList[at];
            (row.arenaKey, row.startUntil) = at < arenas.Count ? (arenas.keys[at], (long)arenas[at].GetNumber()) : (null, 0L);
            row.updateUI();
        }
    }
}
