/*
 * Prepares states of the quest screen, the daily task dialog and the main screen, and hands them
 * to the base class Looks. Each entry has a screen, a label and a function that writes straight
 * into the game's data or its UI objects; the missionUI entries also press the quest tab. Several
 * of them share Open, which sets the guide's tasks to a chosen stage before the entry changes
 * anything else.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class QuestsLooks() : Looks(
[
    new("missionUI", "quests", game => Open(game, 9), game => game.Press("missionUI/questTab")),
    new("missionUI", "guide", game => Open(game, 0, 0), game => game.Press("missionUI/questTab")),
    new("missionUI", "empty", game =>
    {
        /// <summary>
        /// Only rewarded changes here, so a task can be marked as paid without being assigned or
        /// done.
        /// </summary>
        foreach (var task in game.d.db["tasks"].list) task.SetField("rewarded", 1);
    }, game => game.Press("missionUI/questTab")),
    new("dailyTaskUI", "waiting", game => game.d.db["tasks"]["task13"].SetField("assigned", 1)),
    new("dailyTaskUI", "nothing left to do", game =>
    {
        // Scrolls without a power field are skipped, so none gains that field here.
        foreach (var scroll in game.d.db["scrolls"].list.Concat(game.d.db["compoundScrolls"].list).Where(static scroll => scroll.HasField("power"))) scroll.SetField("power", 100);
        game.arenaMatchData = new XSONObject("""{"arenaRank":1}""");
        game.d.db["playerInfo"]["dailyTask"]["task8"].SetField("rewarded", true);
        game.d.db["battles"].SetField("defenseReports", XSONObject.arr);
        game.d.db["brotherhood"].SetField("wantedList", XSONObject.arr);
    }),
    new("dailyTaskUI", "claimed", game =>
    {
        game.d.db["tasks"]["task13"].SetField("assigned", 0);
        game.setDailyTaskNumber("task3", 5);
        game.setDailyTaskNumber("task1", 40);
        // This task is written directly because it needs rewarded beside its count, while the
        // calls above pass only a number.
        game.d.db["playerInfo"]["dailyTask"]["task4"].Set(("current", 7), ("rewarded", true));
    }),
    new("mainUI", "quest", game =>
    {
        Open(game, 12);
        game.u.ctlNormal.questKey = null;
        game.u.ctlNoticeSystem.taskNoticeObj.Active = true;
    }),
    new("mainUI", "full treasury", game =>
    {
        Open(game, 12);
        game.d.db["tasks"]["task13"].SetField("assigned", 0);
        // Copying the limit fills the treasury whatever maxPoints is in the data.
        game.d.db["playerInfo"]["money"].SetField("curPoints", game.d.db.Long("playerInfo", "money", "maxPoints"));
        game.u.ctlNormal.taskKey = "task13";
    }),
])
{
    /// <summary>
    /// Sets how many of the guide's tasks are done, and for how many of them the player has taken the reward. If all 12 are done, quests of other
    /// kinds are open, too.
    /// </summary>
    private static void Open(DataEngine game, int paid, int done = 12)
    {
        var tasks = game.d.db["tasks"];
        // One task more than those done is assigned, so Open(game, 0, 0) assigns only task1 and
        // leaves it unfinished. Open(game, 9) makes all 12 done, with the rewards of task10 to
        // task12 still to be taken.
        for (var at = 1; at <= 12; at++) tasks["task" + at].Set(("assigned", at <= done + 1 ? 1 : 0), ("done", at <= done ? 1 : 0), ("rewarded", at <= paid ? 1 : 0));
        // With done below 12, these tasks keep the state they had before the call.
        if (done == 12)
            foreach (var key in new[] { "task120", "task205", "task304", "task313", "task402", "task502", "task602", "task708", "task812", "task901" }) tasks[key].Set(("assigned", 1), ("done", 0), ("rewarded", 0));
    }
}
