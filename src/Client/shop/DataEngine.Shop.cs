namespace Quorvel.Client;

/// <summary>Purchases. A single call delivers the package, takes its price, marks the change for upload and saves it.</summary>
public partial class DataEngine
{
    /// <summary>The field that holds the player's "gem", "arenaCoin" or "broCoin".</summary>
    internal XSONObject getPurse(string currency) => currency == "arenaCoin" ? player.At("arena", currency) : player.At(currency);

    /// <summary>Buys a package. If the player can't have it now, returns false and takes nothing.</summary>
    public virtual bool buyPackage(string category, string pkgName) => buyPackage(new ShopTerms(this, category, pkgName), category, pkgName);

    internal bool buyPackage(ShopTerms terms, string category, string pkgName)
    {
        var price = terms.price;
        if (!terms.met || !deliver(category, pkgName)) return false;
        if (terms.currency == "gem") incGem(-price);
        else getPurse(terms.currency).IncNumber(-price);
        if (category == "arena") sync.setArenaData();
        if (category is "item" or "playerItem" or "playerItemV2")
            analysisEvent(category switch { "item" => "gemBuyExp", "playerItem" => "gemBuyBuffItem", _ => "gemBuyItemV2" }, "", pkgName, -price);
        syncLocalDB();
        return true;
    }

    private bool deliver(string category, string pkgName)
    {
        switch (category)
        {
            case "playerItem":
                // An older city has no record of a new item.
                player["items"].SetField(pkgName, player["items"].Int(pkgName) + 1);
                sync.setPlayerItems();
                u.ctlNoticeSystem?.newInventoryAdded = true;
                return true;
            case "playerItemV2" when palaceLevelOf(pkgName) is > 0 and var lv:
                directUpgardePalaceToLv(lv);
                return true;
            case "playerItemV2":
                return prolong(pkgName);
            case "brotherhood" when d.db.At("gameSettings", "shopControl", category, pkgName) is var package && package.Text("goodType") == "sceptre":
                player["king"]["sceptre" + package.Text("goodQuality")].IncNumber(package.Long("amount"));
                sync.setKingData();
                return true;
            case "arena" or "brotherhood" or "item":
                var good = d.db.At("gameSettings", "shopControl", category, pkgName);
                return (category == "item") == (good.Text("goodType") == "exp") && incResource(good.Text("goodType"), getPackageAmount(good));
            default:
                return false;
        }
    }

    /// <summary>Starts an advantage or, if it is still active, extends it.</summary>
    private bool prolong(string pkgName)
    {
        if (!Names.AdvancedBuffs.Contains(pkgName)) return false;
        var end = Math.Max(player.Long("advancedBuff", pkgName), d.serverTime) + d.db.Long("gameSettings", "itemControlV2", pkgName, "time") * 1000;
        player["advancedBuff"].SetField(pkgName, end);
        if (pkgName == "DoubleGold") player["money"].SetField("doubleUntil", end);
        if (pkgName == "DoubleMaterial") player["material"].SetField("doubleUntil", end);
        return true;
    }
}
