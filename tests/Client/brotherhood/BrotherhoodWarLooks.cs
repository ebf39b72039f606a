/*
 * Gives the base class a table of screens to look at: each row has a screen, a label and a change
 * to the game's data, or null for none. Rows that show a tab add a second action, which presses
 * it. GoToWar runs before the lines that alter single fields of the war.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class BrotherhoodWarLooks() : Looks(
[
    new("broWarUI", "no war", game => game.RankIn("member")),
    new("broWarUI", "president", game => game.RankIn("president")),
    new("broWarUI", "searching", game => game.d.db["brotherhood"].SetField("warStatus", 1)),
    new("broWarUI", "at war", game => game.GoToWar()),
    new("broWarUI", "ending", game =>
    {
        game.GoToWar();
        /// <summary>
        /// The time is in milliseconds, so the war has five minutes left.
        /// </summary>
        game.d.db["brotherhood"].SetField("warUntil", game.d.serverTime + 300_000);
    }),
    new("broWarUI", "all battles fought", game =>
    {
        game.GoToWar();
        game.d.db["brotherhood"]["members"][game.d.uuid].SetField("chanceLeft", 0);
    }),
    new("broWarUI", "joined since it began", game =>
    {
        game.GoToWar();
        // No battles are left here either, so only warBlock sets this row apart from the one
        // before.
        game.d.db["brotherhood"]["members"][game.d.uuid].Set(("chanceLeft", 0), ("warBlock", true));
    }),
    new("broWarUI", "history", null, game => game.Press("broWarUI/historyTab")),
    new("broWarUI", "no history", game => game.d.db["brotherhood"].SetField("warReports", XSONObject.arr), game => game.Press("broWarUI/historyTab")),
    new("broWantedUI", "wanted and avenged", null, game => game.Press("broInfoUI/wantedTab")),
    new("broWantedUI", "failed attempt and new member", game =>
    {
        var wanted = game.d.db["brotherhood"]["wantedList"];
        wanted[6].SetField("tried", XSONObject.obj.With((game.d.uuid, 1)));
        // The player himself becomes the raider in this entry, so the list names a member of the
        // brotherhood.
        wanted[5]["attackerPlayerInfo"].SetField("uuid", game.d.uuid);
    }, game => game.Press("broInfoUI/wantedTab")),
    new("broWantedUI", "empty", game => game.d.db["brotherhood"].SetField("wantedList", XSONObject.arr), game => game.Press("broInfoUI/wantedTab")),
    new("battleEntranceUI", "at war", game => game.GoToWar()),
]);
