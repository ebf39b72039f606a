/*
 * Lists the states in which the screens of the brotherhood's army, loans, bonuses and inventory
 * are shown. An entry names a screen and a state and may give two actions: the first edits the
 * game's records before the screen opens, the second works the open screen with presses and slider
 * moves. Without a first action, the records stay as the fixture has them. The extension methods
 * at the end are shared steps, and other test classes call ReturnLoan too.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public class BrotherhoodArmyLooks() : Looks(
[
    new("broBarrackUI", "leader", game => game.RankIn("president"), game =>
    {
        game.Slide("broBarrackUI/cavalryRow", 0.3f);
        game.Slide("broBarrackUI/navyRow", 0.1f);
    }),
    new("broBarrackUI", "member"),
    new("broBarrackUI", "poor", game =>
    {
        game.RankIn("president");
        game.d.db["brotherhood"].Set(("money", 1200), ("material", 0), ("timeSand", 0));
    }, game => game.Slide("broBarrackUI/lightInfantryRow", 1)),
    new("broBarrackUI", "full", game =>
    {
        game.RankIn("president");
        var barrack = game.d.db["brotherhood"]["barrack"];
        // Twenty above the limit rather than exactly at it, so the free places come out as -20,
        // not 0.
        barrack.SetField("currentPopulation", barrack.Int("maxPopulation") + 20);
    }),
    new("broBarrackUI", "just founded", game =>
    {
        game.RankIn("president");
        game.LockArmy();
    }),
    new("broBarrackUI", "camp", null, game => game.Press("broBarrackUI/campTab")),
    new("broBarrackUI", "camp of a new brotherhood", game => game.LockArmy(), game => game.Press("broBarrackUI/campTab")),
    new("broBarrackUI", "abilities", null, game => game.Press("broBarrackUI/infoTab")),
    new("broBarrackUI", "upgrade", game =>
    {
        game.RankIn("president");
        game.d.db["brotherhood"].SetField("barrackLv", 6);
        // The level is held twice, as barrackLv and as the barrack's currentLv, so both become 6.
        // 3600 - 1210 leaves 2390 free places.
        game.d.db["brotherhood"]["barrack"].Set(("currentLv", 6), ("maxPopulation", 3600), ("currentPopulation", 1210));
    }, game => game.Press("broBarrackUI/upgradeTab")),
    new("broBarrackUI", "upgrade too expensive", game =>
    {
        game.RankIn("president");
        game.d.db["brotherhood"].Set(("lv", 18), ("material", 2_899_999));
    }, game => game.Press("broBarrackUI/upgradeTab")),
    new("broBarrackUI", "upgrade, seen by a member", null, game => game.Press("broBarrackUI/upgradeTab")),
    new("broBarrackUI", "upgraded fully", game =>
    {
        game.RankIn("president");
        game.d.db["brotherhood"].SetField("barrackLv", 30);
    }, game => game.Press("broBarrackUI/upgradeTab")),

    new("broBorrowUI", "chosen", game => game.ReturnLoan(), game => game.Slide("broBorrowUI/longRangeUI", 0.6f)),
    new("broBorrowUI", "no camps", game =>
    {
        game.ReturnLoan();
        // Borrowed soldiers may fill a fifth of the player's places, and a fifth of 0 is 0,
        // whatever the stock.
        game.d.db["playerInfo"].SetField("maxPopulation", 0);
    }),
    new("broBorrowUI", "no soldiers to borrow", game =>
    {
        game.ReturnLoan();
        game.LockArmy();
        // Has to follow LockArmy, which sets this stock to 20.
        game.d.db["brotherhood"]["units"]["lightInfantry"].SetField("own", 0);
    }),
    new("broLoansUI", "loans"),
    new("broLoansUI", "none", game => game.d.db["brotherhood"].SetField("borrowHistory", XSONObject.arr)),

    new("broBuffUI", "leader", game => game.RankIn("president")),
    new("broBuffUI", "member"),
    new("broBuffUI", "locked", game =>
    {
        game.RankIn("president");
        game.d.db["buildings"].SetField("foreignMinistryLv", 1);
        game.d.db["brotherhood"]["memberBuff"]["1"].SetField("curLv", 10);
    }),

    new("inventoryUI", "of the brotherhood", game => game.u.ctlInventoryUI.mode = 1, game => game.Press("inventoryUI/itemTab")),
]);

internal static class BrotherhoodArmyParts
{
    public static void Slide(this DataEngine game, string row, float share) => game.Stage.Screens.Find(row).GetInChildren<Slider>().Value = share;

    /// <summary>Removes the player's borrowed soldiers.</summary>
    public static void ReturnLoan(this DataEngine game) => game.d.db["units"].SetField("broArmy", XSONObject.obj);

    /// <summary>Gives the brotherhood what a newly founded one has: 20 archers, and barracks of level 1.</summary>
    public static void LockArmy(this DataEngine game)
    {
        var own = game.d.db["brotherhood"];
        // Light infantry alone gets a stock and phase 1. Phase 0 marks the other types as not yet
        // trainable.
        foreach (var type in Names.Units) own["units"][type].Set(("own", type == "lightInfantry" ? 20 : 0), ("unitPhase", type == "lightInfantry" ? 1 : 0));
        own.SetField("barrackLv", 1);
        // A light infantry soldier takes one place, so a population of 20 matches the stock set
        // above and leaves 80 places free.
        own["barrack"].Set(("currentLv", 1), ("maxPopulation", 100), ("currentPopulation", 20));
    }
}
