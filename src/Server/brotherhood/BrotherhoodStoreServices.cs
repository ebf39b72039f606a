using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// What a president does with his brotherhood's property: train soldiers, upgrade barracks and buffs, use scrolls, sell items. A request only says what he
/// wants. To find out whether it is allowed and what it costs, the server runs the same rules as the device, on the record that the server has stored.
/// </summary>
internal sealed class BrotherhoodStoreServices(World world)
{
    public void Enter(Services services)
    {
        services.ForPlayers("ServiceBrotherhoodTrain", Train);
        services.ForPlayers("ServiceBrotherhoodBarrackUpgrade", UpgradeBarrack);
        services.ForPlayers("ServiceBrotherhoodActivateScroll2", ActivateScroll);
        services.ForPlayers("ServiceBrotherhoodUpgradeInventory", UpgradeInventory);
        services.ForPlayers("ServiceBrotherhoodSellItem", Sell);
        services.ForPlayers("ServiceBrotherhoodUpgradeBuff", UpgradeBuff);
    }

    private void Train(Request request, BSONObject reply)
    {
        var own = request.Brotherhood(world, president: true);
        var wanted = Row.Each(Names.Units.Select(type => type + "Amount"), name => Amount(request.Tree("trainCostData"), name));
        Steward.Do(own, request.Player.Id, game =>
        {
            // Soldiers whom the barracks haven't unlocked yet have no price, so they would be free.
            if (Names.Units.Any(type => wanted.Long(type + "Amount") > 0 && !game.isBroUnitTypeUnlocked(type))) return false;
            var cost = XSONObject.obj;
            game.getBroTrainCost(wanted.ToXSONObject(), cost);
            return game.broTrain(cost);
        });
        reply.AddField("brotherhood", own.Sent);
    }

    /// <summary>Upgrades the barracks to the requested level. If they already have that level, the request has come twice.</summary>
    private void UpgradeBarrack(Request request, BSONObject reply)
    {
        var own = request.Brotherhood(world, president: true);
        var level = Amount(request.Tree("upgradeData"), "newLv");
        if (level == own.Tree.Long("barrackLv")) return;
        Steward.Do(own, request.Player.Id, game =>
        {
            if (game.getBroBarrackLv() + 1 != level) return false;
            game.upgradeBroBarrack();
            return game.getBroBarrackLv() == level;
        });
    }

    private void ActivateScroll(Request request, BSONObject reply)
    {
        var use = request.Tree("scrollActivateData");
        Steward.Do(request.Brotherhood(world, president: true), request.Player.Id, game =>
            (use.Text("type") == "scroll" ? game.useBroScroll(use.Text("scrollIndex")) : game.useBroCompoundScroll(use.Text("compoundScrollIndex"))).Flag("res"));
    }

    private void UpgradeInventory(Request request, BSONObject reply)
    {
        var own = request.Brotherhood(world);
        own.Tree.SetField("inventoryV2", 1);
        own.Keep();
    }

    private void Sell(Request request, BSONObject reply)
    {
        var sale = request.Tree("sellInventoryItem");
        Steward.Do(request.Brotherhood(world, president: true), request.Player.Id, game =>
            game.sellBroInventoryItem(sale.Text("itemType"), sale.Text("itemIndex"), (int)Amount(sale, "itemLv"), (int)Amount(sale, "sellAmount")));
    }

    /// <summary>Upgrades a buff. If the request names the price of the level that the buff already has, the request has come twice.</summary>
    private void UpgradeBuff(Request request, BSONObject reply)
    {
        var (own, wanted) = (request.Brotherhood(world, president: true), request.Tree("upgradeBuff"));
        var index = wanted.Text("buffIndex");
        if (BrotherhoodTables.Buffs[index] is null) throw new Refusal("verificationFailed");
        if (own.Tree.Long("memberBuff", index, "curLv") is > 0 and var level && Amount(wanted, "resNeeded") == DataEngine.BroBuffPrice((int)level)) return;
        Steward.Do(own, request.Player.Id, game => game.broUpgradeBuff(index));
    }

    private static long Amount(BSONObject tree, string field) => Math.Clamp(tree.Long(field), 0, int.MaxValue);
}
