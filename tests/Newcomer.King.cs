using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>The newcomer opens chests, and raises the king's policies and equipment with what he finds in them.</summary>
public sealed partial class Newcomer
{
    /// <summary>What the king's items are worth, in hundredths of a gem. Pearls and obsidian have no price, so they aren't counted.</summary>
    public long KingWorth
    {
        get
        {
            var (king, prices, sum) = (player["king"], db["gameSettings"]["shopControl"]["gemAddon"], 0L);
            foreach (var quality in Names.Qualities)
            {
                sum += king.Long("sceptre" + quality) * prices.Long("sceptre" + quality);
                foreach (var items in new[] { king["policyItems"], king["equipmentItems"] })
                    sum += items.keys.Where(name => name.EndsWith(quality, StringComparison.Ordinal)).Sum(name => items.Long(name)) * prices.Long("kingItem" + quality);
            }
            return sum;
        }
    }

    /// <summary>Empties an unlocked chest. If there is none, begins to unlock the chest that takes the least time.</summary>
    private string OpenChest()
    {
        var chests = player["king"]["chest"];
        if (isCounted || chests.Flag("openingChest") || chests["slotData"].Count == 0) return null;
        var next = Enumerable.Range(0, chests["slotData"].Count).OrderBy(place => game.isChestReadyToActivate(place) ? 0 : 1).ThenBy(game.getChestPrepareTime).First();
        var kind = chests["slotData"][next].Text("type");
        if (!game.isChestReadyToActivate(next))
        {
            game.prepareChest(next);
            return "unlocks a " + kind;
        }
        if (kind == "specialChest")
        {
            game.activateSpecialChest(next);
            // Each tap gives a reward, and he taps three times a second.
            for (var taps = client.UI.specialChestClaimUI.Get<CtlSpecialChestClaim>(); taps.Object.Active; client.Advance(0.33)) taps.click();
            return "empties a " + kind;
        }
        game.activateChest(next);
        client.UI.ctlRewardUI.close();
        return "empties a " + kind;
    }

    /// <summary>
    /// Gets the things that he lacks for the next level of a policy or a piece of equipment. He exchanges things of the next higher or lower quality for them.
    /// </summary>
    private void Exchange(string type, string id)
    {
        if (!game.checkKingAdvantageMainAttrPalace(type, id) || game.getKingAdvantageMainAttrLv(type, id) == game.getKingAdvantageMainAttrNextLv(type, id)) return;
        var quality = game.getKingAdvantageMainAttrNextQuality(type, id);
        var needs = new[] { "1", "2", "3" }.Select(place => (Type: type + "Item", Id: game.getKingAdvantageMainAttrNeedItemID(type, id, place), Count: game.getKingAdvantageMainAttrNeedItemNumber(type, id, place)))
            .Append((Type: "sceptre", Id: "sceptre", Count: game.getKingAdvantageMainAttrNeedSceptreNumber(type, id)));
        foreach (var need in needs)
            foreach (var neighbour in new[] { -1, 1 })
            {
                if (game.qualityStrToInt(quality) + neighbour is var other && other is < 1 or > 5) continue;
                var (from, missing) = (game.qualityIntToStr(other), need.Count - stock(need.Type, need.Id + quality));
                if (missing > 0 && stock(need.Type, need.Id + from) is > 0 and var there && game.getExchangeEstimate(Sort(need.Type), need.Id, from, there).Long(quality) is var most && most >= missing)
                    game.exchangeItem(Sort(need.Type), need.Id, from, (int)((there * missing + most - 1) / most), quality, 0);
            }

        int stock(string kind, string key) => kind == "sceptre" ? player.Int("king", key) : player.Int("king", kind + "s", key);
        static string Sort(string type) => type.Replace("Item", "");
    }

    /// <summary>The sum of the levels of all policies, or of all equipment, in the king's slots.</summary>
    public int KingLevels(string type) => Enumerable.Range(0, game.getKingUnlockedSlotCount(type)).Select(slot => game.getSlotID(type, slot)).Where(id => id != "")
        .Sum(id => game.getKingAdvantageMainAttrLv(type, id));

    /// <summary>
    /// Whether he has everything needed to raise the second bonus of a policy or a piece of equipment. If it has no second bonus yet, he pays gems
    /// for a random one.
    /// </summary>
    private bool CanRaiseExtra(string type, string id)
    {
        if (game.getKingAdvantageAttachAttrLv(type, id) == game.getKingAdvantageAttachAttrNextLv(type, id) || !game.checkKingAdvantageRandomBuffMinLv(type, id)
            || !game.checkKingAdvantageAttachAttrUpgradeItem(type, id)) return false;
        if (game.isKingAdvantageAttachAttrInited(type, id)) return true;
        game.gemRequestRandomAdvantageAttr("randomAttr", type, id, "");
        if (game.doGemUsage()) return true;
        game.gemUsageUI.Active = false;
        return false;
    }

    /// <summary>
    /// Fills the king's slots, first with the policy that earns money, and raises what is in them as soon as he can pay for it. Of the upgrades that will
    /// be finished when he comes back, he prefers the longest. If there are none, he chooses the shortest.
    /// </summary>
    private string Rule()
    {
        if (Level("palace") < db.Int("gameSettings", "pvpControl", "kingshipUnlockPalaceLv")) return null;
        var pause = double.IsFinite(end) ? (end - Minute) * 60 + away.TotalSeconds : 0;
        foreach (var type in new[] { "policy", "equipment" })
        {
            var slots = Enumerable.Range(0, game.getKingUnlockedSlotCount(type)).Select(slot => game.getSlotID(type, slot)).ToList();
            if (slots.IndexOf("") is >= 0 and var free)
            {
                var item = game.kingItemNames(type).Except(slots).OrderBy(id => id == "usCiv" ? 0 : 1).First();
                game.changeSlotData(type, free, item);
                return "rules with " + item;
            }
            if (!game.isKingAdvantageAllowUpgrade(type)) continue;
            if (!isCounted)
            {
                if (slots.Find(id => game.getKingAdvantageAttachAttrUpgradeTime(type, id) <= pause && CanRaiseExtra(type, id)) is { } other)
                {
                    game.upgradeKingAdvantageAttachAttr(type, other);
                    return $"raises {other}'s second bonus";
                }
                slots.ForEach(id => Exchange(type, id));
            }
            if (slots.Where(id => game.upgradeKingAdvantageMainAttrCheck(type, id)).MinBy(wait) is not { } raised) continue;
            game.upgradeKingAdvantageMainAttr(type, raised);
            return "raises " + raised;

            int wait(string id) => game.getKingAdvantageMainAttrUpgradeTime(type, id) is var seconds && seconds <= pause ? -seconds : seconds;
        }
        return null;
    }
}
