using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>What a brotherhood owns: members fill its stores, the president spends them on army, barrack, scrolls and buffs.</summary>
internal sealed class BrotherhoodStoreServices(World world)
{
    private static readonly string[] funds = ["money", "material", "timeSand", "civilizationRes"];

    public void Enter(Services services)
    {
        services.ForPlayers("ServiceBrotherhoodDonation2", Donate);
        services.ForPlayers("ServiceBrotherhoodTrain", Train);
        services.ForPlayers("ServiceBrotherhoodBarrackUpgrade", UpgradeBarrack);
        services.ForPlayers("ServiceBrotherhoodActivateScroll2", ActivateScroll);
        services.ForPlayers("ServiceBrotherhoodUpgradeInventory", UpgradeInventory);
        services.ForPlayers("ServiceBrotherhoodSellItem", Sell);
        services.ForPlayers("ServiceBrotherhoodUpgradeBuff", UpgradeBuff);
    }

    private void Donate(Request request, BSONObject reply)
    {
        var brotherhood = request.Brotherhood(world);
        var gift = request.Tree("donationInfo");
        if (request.Player.IsNew(gift["syncKey"]?.str))
        {
            var points = 0L;
            foreach (var fund in funds) points += Give(fund + "Multi", Amount(gift["resource"], fund), amount => brotherhood.Add(fund, amount));
            foreach (var (kind, counter) in new[] { ("scroll", "lv1Count"), ("compoundScroll", "lv1Count"), ("item", "count") })
                foreach (var id in gift[kind]?.keys ?? BSONObject.obj.keys)
                    if (brotherhood.Tree[kind + "s"][id] is { } stock)
                        points += Give(kind == "item" ? "itemMulti" : "scrollMulti", Amount(gift[kind], id), amount => stock.SetField(counter, stock[counter].n + amount));

            var member = brotherhood.Members[request.Player.Id];
            foreach (var field in new[] { "contribution", "totalContribution" }) member.SetField(field, member[field].n + points);
            member.SetField("lv", BrotherhoodTables.Level(member["totalContribution"].n));
            brotherhood.Add("totalContribution", points);
            brotherhood.Tree.SetField("lv", BrotherhoodTables.Level(brotherhood.Tree["totalContribution"].n));
            brotherhood.Keep();
        }
        reply.AddField("brotherhood", brotherhood.Tree);
    }

    private static long Give(string factor, long amount, Action<long> add)
    {
        add(amount);
        var control = GameSettings.All["broControl"];
        return amount * (control[factor == "civilizationResMulti" ? "civResMulti" : factor]?.n ?? 0);
    }

    private void Train(Request request, BSONObject reply)
    {
        var brotherhood = request.Brotherhood(world, president: true);
        var order = request.Tree("trainCostData");
        var barrack = brotherhood.Tree["barrack"];
        var places = Amount(order, "totalPopulationCost");
        if (barrack["currentPopulation"].n + places > barrack["maxPopulation"].n) throw new Refusal("verificationFailed");
        brotherhood.Pay(("money", Amount(order, "totalResourceCost")), ("timeSand", Amount(order, "totalTimeSandCost")));
        barrack.SetField("currentPopulation", barrack["currentPopulation"].n + places);
        foreach (var name in Names.Units)
        {
            var unit = brotherhood.Tree["units"][name];
            unit.SetField("own", unit["own"].n + Amount(order, name + "Amount"));
        }
        brotherhood.Keep();
        reply.AddField("brotherhood", brotherhood.Tree);
    }

    private void UpgradeBarrack(Request request, BSONObject reply)
    {
        var brotherhood = request.Brotherhood(world, president: true);
        var (tree, upgrade) = (brotherhood.Tree, request.Tree("upgradeData"));
        var level = tree["barrackLv"].n + 1;
        if (Amount(upgrade, "newLv") == level - 1) return;
        if (Amount(upgrade, "newLv") != level || BrotherhoodTables.All["Barrack"]["lv" + level] is not { } row || tree["lv"].n < row["unlockBrotherhoodLv"].n)
            throw new Refusal("verificationFailed");
        brotherhood.Pay(("material", row["buildMaterial"].n), ("timeSand", row["buildTime"].n));
        tree.SetField("barrackLv", level);
        tree["barrack"].SetField("currentLv", level);
        tree["barrack"].SetField("maxPopulation", row["maxPopulation"].n);
        tree["barrack"].SetField("currentPopulation", Amount(upgrade, "currentPopulation"));
        Troops.Unlock(tree["units"], row["unlockUnit"].str);
        brotherhood.Keep();
    }

    private void ActivateScroll(Request request, BSONObject reply)
    {
        var brotherhood = request.Brotherhood(world, president: true);
        var (tree, use) = (brotherhood.Tree, request.Tree("scrollActivateData"));
        var isPlain = use["type"]?.str == "scroll";
        var needed = Amount(use, "scrollNeed");
        if (isPlain) Take(tree["scrolls"][Text(use, "scrollIndex")], "lv1Count", needed);
        else
            foreach (var part in new[] { "com1ID", "com2ID" }) Take(tree["scrolls"][Text(use, part)], "lv1Count", needed);
        foreach (var part in new[] { "itemPart1", "itemPart2" }) Take(tree["items"][Text(use, part + "ID")], "count", Amount(use, part + "Nr"));
        brotherhood.Pay(("money", Amount(use, "money")), ("timeSand", Amount(use, "timeSand")));

        var scroll = isPlain ? tree["scrolls"][Text(use, "scrollIndex")] : tree["compoundScrolls"][Text(use, "compoundScrollIndex")];
        var unit = tree["units"][Text(use, "unitType")];
        if (scroll is null || unit is null) throw new Refusal("verificationFailed");
        foreach (var grown in new[] { scroll, unit }) grown.SetField("power", grown["power"].n + Amount(use, "powerInc"));
        foreach (var stat in Names.Stats) unit.SetField(stat, unit[stat].n + Amount(use, stat));
        unit.SetField("star", Amount(use, "star"));
        Troops.Price(unit);
        brotherhood.Keep();
    }

    private void UpgradeInventory(Request request, BSONObject reply)
    {
        var brotherhood = request.Brotherhood(world);
        brotherhood.Tree.SetField("inventoryV2", 1);
        brotherhood.Keep();
    }

    private void Sell(Request request, BSONObject reply)
    {
        var brotherhood = request.Brotherhood(world, president: true);
        var sale = request.Tree("sellInventoryItem");
        var kind = Text(sale, "itemType");
        if (kind is not ("scroll" or "compoundScroll" or "item")) throw new Refusal("verificationFailed");
        Take(brotherhood.Tree[kind + "s"][Text(sale, "itemIndex")], kind == "item" ? "count" : $"lv{Amount(sale, "itemLv")}Count", Amount(sale, "sellAmount"));
        brotherhood.Add("money", Amount(sale, "sellMoney"));
        brotherhood.Keep();
    }

    private void UpgradeBuff(Request request, BSONObject reply)
    {
        var brotherhood = request.Brotherhood(world, president: true);
        if (brotherhood.Tree["memberBuff"][Text(request.Tree("upgradeBuff"), "buffIndex")] is not { } buff || buff["curLv"].n >= buff["maxLv"].n) throw new Refusal("verificationFailed");
        var level = buff["curLv"].n + 1;
        brotherhood.Pay((buff["resType"].n == 0 ? "money" : "material", level * level * level * 12_500), ("timeSand", level * level * level * 1250));
        buff.SetField("curLv", level);
        brotherhood.Keep();
    }

    private static void Take(BSONObject stock, string counter, long amount)
    {
        if (stock?[counter] is not { } held || held.n < amount) throw new Refusal("verificationFailed");
        stock.SetField(counter, held.n - amount);
    }

    private static string Text(BSONObject tree, string field) => tree[field]?.str ?? "";

    private static long Amount(BSONObject tree, string field) => Math.Max(0, tree?[field]?.n ?? 0);
}
