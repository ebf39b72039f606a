/*
 * Puts the king's windows into states from a new king to one with finished items. The helpers work
 * on the player's record and mostly return the game, so that they can be nested. Rule has to run
 * before Fill and before Own with a real count, because it empties the slots and sets all
 * materials to 0. Show and Exchange come last: they only tell a window what to display.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class KingLooks() : Looks(
[
    new("kingUI", "new king", game => Rule(game, 2, levels: 1)),
    new("kingUI", "full", game => Fill(Rule(game, 10, levels: 25))),
    new("kingUI", "ready", game =>
    {
        Own(Fill(Rule(game, 5, levels: 9)), 40);
        /// <summary>
        /// Leaves 1 and 0 of two green materials while all others stay at 40, so that the stock
        /// isn't the same everywhere.
        /// </summary>
        King(game)["policyItems"].Set(("grainGreen", 1), ("leatherGreen", 0));
    }),
    new("kingUI", "choosing", game => Fill(Rule(game, 6, levels: 4)), game => game.u.ctlKingAdvantageUI2.ctlPolicyUI.beginChange(1)),
    new("kingUI", "main bonus being raised", game => Fill(Rule(game, 6, levels: 7)).d.db["playerInfo"]["king"]["policy"]
        .Set(("upgrading", true), ("harvestID", "usCiv"), ("upgradeUntil", game.d.serverTime + 9_000_000))),
    new("kingUI", "second bonus being raised", game => Fill(Rule(game, 6, levels: 7, extras: 10)).d.db["playerInfo"]["king"]["policy"]
        .Set(("attachUpgrading", true), ("attachHarvestID", "usCiv"), ("attachUpgradeUntil", game.d.serverTime + 9_000_000))),
    new("kingUI", "equipment", game => Fill(Rule(game, 8, levels: 18)), game => game.Press("kingUI/equipmentTab")),
    new("kingUI", "no materials", game => Rule(game, 2, levels: 1), game => game.Press("kingUI/itemTab")),
    new("kingUI", "materials", game => Own(Rule(game, 5, levels: 5), 1234), game => game.Press("kingUI/itemTab")),
    new("kingAdvantageUpgradeUI", "poor", game => Show(Rule(game, 2, levels: 1), "policy", "usCiv")),
    new("kingAdvantageUpgradeUI", "ready", game => Show(Own(Rule(game, 4, levels: 6), 40), "equipment", "fanaticsArmor")),
    new("kingAdvantageUpgradeUI", "drawn", game => Show(Own(Fill(Rule(game, 6, levels: 12)), 2), "policy", "germanyCiv")),
    new("kingAdvantageUpgradeUI", "too early", game => Show(Own(Fill(Rule(game, 6, levels: 6)), 2), "policy", "germanyCiv")),
    new("kingAdvantageUpgradeUI", "finished", game => Show(Fill(Rule(game, 10, levels: 25, extras: 5)), "equipment", "billowTomahawk")),
    new("kingItemExchangeUI", "some", game => Exchange(Own(game, 100)), game =>
    {
        game.On<Quorvel.Engine.InputField>("kingItemExchangeUI/exchangeCount").Value = "80";
        // Called by hand after the text is in the field, so that the window works with 80 instead
        // of its former number.
        game.u.ctlKingAdvantageUI2.ctlExchangeUI.OnSetExchangeValue();
    }),
    new("kingItemExchangeUI", "none", game => Exchange(Own(game, 0))),
])
{
    private static XSONObject King(DataEngine game) => game.d.db["playerInfo"]["king"];

    // Gives every policy and equipment item the same levels and stops all upgrades. Returns the
    // game for the next helper.
    private static DataEngine Rule(DataEngine game, int palace, int levels, int extras = 1)
    {
        game.d.db["buildings"].SetField("palaceLv", palace);
        foreach (var type in new[] { "policy", "equipment" })
        {
            King(game)[type].Set(("upgrading", false), ("attachUpgrading", false), ("slotData", XSONObject.arr));
            foreach (var id in game.kingItemNames(type)) King(game)[type].SetField(id, XSONObject.obj.With(("mainLv", levels), ("attachLv", extras), ("attachBuffType", "")));
        }
        Own(game, 0);
        // Runs after the palace level is set and the slots are emptied, because the slots that it
        // opens depend on that level.
        game.checkKingSlotUnlock();
        return game;
    }

    /// <summary>Fills all slots. Each item also gets a second bonus: the one with the longest name.</summary>
    private static DataEngine Fill(DataEngine game)
    {
        foreach (var type in new[] { "policy", "equipment" })
        {
            var items = game.kingItemNames(type);
            // Puts the first items into the open slots, one each. The number of slots comes from
            // the palace level, so Rule must have set it before.
            for (var slot = 0; slot < game.getKingUnlockedSlotCount(type); slot++) game.changeSlotData(type, slot, items[slot]);
            // Covers all items, including those that are in no slot, because other windows show
            // them too.
            foreach (var id in items) King(game)[type][id].SetField("attachBuffType", type == "policy" ? "trainSpyMaterialBuff" : "heavyInfantryAtk");
        }
        return game;
    }

    // Sets the same count for materials and scepters. It changes only the materials that the
    // record already lists, so a name missing there stays missing.
    private static DataEngine Own(DataEngine game, int count)
    {
        foreach (var type in new[] { "policyItems", "equipmentItems" })
            foreach (var thing in King(game)[type].keys) King(game)[type].SetField(thing, count);
        foreach (var quality in Names.Qualities) King(game).SetField("sceptre" + quality, count);
        return game;
    }

    private static void Show(DataEngine game, string type, string id) => (game.u.ctlKingAdvantageUpgradeUI.type, game.u.ctlKingAdvantageUpgradeUI.advantageID) = (type, id);

    private static void Exchange(DataEngine game)
    {
        // The window keeps its choice in fields. Here they select blue leather, one of the king's
        // policy materials.
        var screen = game.u.ctlKingAdvantageUI2.ctlExchangeUI;
        (screen.type, screen.itemPrefix, screen.itemQuality) = ("policyItem", "leather", "Blue");
    }
}
