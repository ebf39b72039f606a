/*
 * Lists the states in which the inventory's look is checked, and holds the helpers that create
 * them, which other tests use as well. In an entry, the first function changes the game's data,
 * and the second, if there is one, works on the open screen by pressing tabs, soldiers and
 * scrolls. The numbers are computed without chance, so a state looks the same in each run.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class InventoryLooks() : Looks(
[
    new("inventoryUI", "scrolls", game => game.FindScrolls()),
    new("inventoryUI", "newcomer", game =>
    {
        /// <summary>
        /// Only the light infantry is left with a phase above 0, whatever the sample game contains.
        /// </summary>
        foreach (var type in Names.Units) game.d.db["units"][type].SetField("unitPhase", type == "lightInfantry" ? 1 : 0);
    }),
    new("inventoryUI", "no soldiers", game =>
    {
        foreach (var soldiers in game.d.db["units"].list) soldiers.SetField("unitPhase", 0);
    }),
    new("inventoryUI", "ready", game => game.FindScrolls(), game => game.Choose("lightInfantry", "scroll18")),
    new("inventoryUI", "no such scrolls", null, game => game.Choose("lightInfantry", "scroll22")),
    new("inventoryUI", "too little money", game =>
    {
        game.FindScrolls();
        // Comes after FindScrolls, which provides copies and parts, so that money is what is
        // missing.
        game.d.db["playerInfo"]["money"].SetField("curPoints", 12);
    }, game => game.Choose("lightInfantry", "scroll18")),
    new("inventoryUI", "compound", game => game.FindScrolls(), game => game.Choose("heavyInfantry", "compoundScroll1")),
    new("inventoryUI", "activating", game =>
    {
        game.FindScrolls();
        // In milliseconds, so the countdown starts at a little over 12 minutes and 14 seconds.
        game.d.db["scrolls"]["scroll18"].Set(("activating", true), ("activatingUntil", game.d.serverTime + 734_560));
    }, game => game.Choose("lightInfantry", "scroll18")),
    new("inventoryUI", "mastered", game => game.d.db["scrolls"]["scroll18"].SetField("power", 100), game => game.Choose("lightInfantry", "scroll18")),
    new("inventoryUI", "selling", game => game.FindScrolls(), game =>
    {
        // The scroll is chosen before the tab is pressed, so that there is something to sell when
        // the slider is moved.
        game.Choose("lightInfantry", "scroll18");
        game.Press("inventoryUI/sellTab");
        game.u.ctlInventoryOperate.Object.GetInChildren<CtlInventorySell>().slider.Value = 0.7f;
        game.Stage.Advance(0.1);
    }),
    new("inventoryUI", "nothing to use", game => game.Hold(0), game => game.u.jumpToShopInventory()),
    new("inventoryUI", "much to use", game =>
    {
        game.Hold(12);
        // About 5.8 days from now, so this booster is shown as running.
        game.d.db["buff"].SetField("allAtk7Day", game.d.serverTime + 500_000_000);
    }, game => game.u.jumpToShopInventory()),
    new("inventoryUI", "used up", game => game.Hold(1), game =>
    {
        game.u.jumpToShopInventory();
        foreach (var item in game.On<CtlPlayerItemUI>("inventoryUI/playerItemUI").playerItemItemList)
            if (item.Object.Active && item.itemType == "unitBuff") item.activate();
    }),
    new("inventoryUI", "no items", game =>
    {
        foreach (var item in game.d.db["items"].list) item.SetField("count", 0);
    }, game => game.Press("inventoryUI/itemTab")),
    new("inventoryUI", "items", game => game.FindScrolls(), game =>
    {
        game.Press("inventoryUI/itemTab");
        game.u.ctlInventoryUI.itemElementList[3].OnPointerDown(null);
        game.Stage.Advance(0.1);
    }),
    new("inventoryUI", "crafting", game => game.FindScrolls(), game =>
    {
        game.Press("inventoryUI/craftTab");
        game.Choose("heavyInfantry", "compoundScroll1");
    }),
    new("inventoryUI", "brotherhood", game =>
    {
        game.FindScrolls();
        // Copies what FindScrolls has just handed out, so it must come second. The deep clone
        // keeps the brotherhood's stock separate from the player's.
        foreach (var part in new[] { "scrolls", "compoundScrolls", "items", "units" }) game.d.db["brotherhood"].SetField(part, game.d.db[part].deepClone());
        game.d.db["brotherhood"].Set(("money", 21_000), ("timeSand", 3000), ("members", XSONObject.obj));
        // The player needs an entry among the members, here as president, and the list was emptied
        // just before.
        game.d.db["brotherhood"]["members"].SetField(game.d.uuid, XSONObject.obj.With(("president", 1)));
        game.u.ctlInventoryUI.mode = 1;
    }, game => game.Choose("heavyInfantry", "scroll24")),
]);

public static class Inventories
{
    /// <summary>Gives the player different numbers of scrolls and items, as after many battles.</summary>
    public static void FindScrolls(this DataEngine game)
    {
        // Runs on through both kinds of scrolls and the items, so that neighbours get different
        // numbers.
        var at = 0;
        foreach (var section in new[] { "scrolls", "compoundScrolls" })
            foreach (var id in game.d.db[section].keys.Where(key => game.d.db[section][key].IsObject))
                game.d.db[section][id].Set(("lv1Count", at * 7 % 23), ("power", at++ * 13 % 101));
        foreach (var item in game.d.db["items"].list) item.SetField("count", at++ * 5 % 19);
        // Overrides the computed numbers, because many states choose this scroll and need enough
        // copies and parts, with its power still below 100.
        game.d.db["scrolls"]["scroll18"].Set(("lv1Count", 12), ("power", 16));
        foreach (var part in new[] { "item1", "item2", "item3" }) game.d.db["items"][part].SetField("count", 8);
    }

    /// <summary>Gives the player this many of each booster and box.</summary>
    public static void Hold(this DataEngine game, int count)
    {
        // The entries are plain numbers and not objects with a count, so the number itself is
        // replaced.
        foreach (var item in game.d.db["playerInfo"]["items"].list) item.SetNumber(count);
    }

    /// <summary>Presses a type of soldiers in the open inventory, and then one of their scrolls.</summary>
    public static void Choose(this DataEngine game, string unitType, string id)
    {
        var screen = game.u.ctlInventoryUI;
        // Must come first, because the list shows the scrolls of the chosen soldiers.
        screen.categories.Find(category => category.unitType == unitType).OnPointerDown(null);
        // Cells that are switched off stay in the list and may carry an old id, so only active
        // ones count. The scroll has to be listed, since the result is pressed without a check.
        screen.scrollElementList.Find(cell => cell.Object.Active && cell.itemIndex == id).OnPointerDown(null);
        // Gives the panel a few frames to follow the choice.
        for (var frame = 0; frame < 3; frame++) game.Stage.Advance(Quorvel.Engine.Clock.FrameLength);
    }
}
