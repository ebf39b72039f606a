using System.Runtime.CompilerServices;

namespace Quorvel.Client;

/// <summary>What the shop's packages give and cost. A package that isn't in the table gives and costs nothing.</summary>
public partial class DataEngine
{
    /// <summary>
    /// Returns how much a package gives. In the category "treasure", this is a number of gems, including the player's bonus. In "resource", it is
    /// the amount that fills a part of the free space in the store. The package says how large this part is.
    /// </summary>
    public virtual int getShopItemGoodNr(string category, string pkgName, bool isVIPOnly)
    {
        if (category is not ("treasure" or "resource") || shopPackage(category, pkgName) is not { } package) return 0;
        return category == "treasure" ? Round.ToInt((getCouncilShopBuff(pkgName, isVIPOnly) + 1) * package.Long("gem")) : refill(package);
    }

    public virtual int getShopItemGemPriceNr(string category, string pkgName) =>
        category == "resource" && shopPackage(category, pkgName) is { } package ? calcResourceToGem(refill(package), package.Text("goodType")) : 0;

    public virtual int getShopItemArenaPriceNr(string category, string pkgName) =>
        category == "arena" && shopPackage(category, pkgName) is { } package ? (int)getPackagePrice(package) : 0;

    public virtual int getShopItemBroPriceNr(string category, string pkgName) =>
        category == "brotherhood" && shopPackage(category, pkgName) is { } package ? (int)getPackagePrice(package) : 0;

    private int refill(XSONObject package) => Round.ToInt(package.Int("refill") / 100f * resourceVacancy(package.Text("goodType")));

    /// <summary>The amount in a package: a fixed one, or a share of what the city's stores can hold.</summary>
    internal long getPackageAmount(XSONObject package) =>
        package.Long("share") is > 0 and var share ? share * player.Long(package.Text("goodType"), "maxPoints") / 100 : package.Long("amount");

    /// <summary>
    /// The price of a package. If its amount grows with the stores, "perCoin" says how much one coin buys. A package with the field "gift" is more
    /// expensive for players with large stores, because they earn more coins by giving to the brotherhood. The field holds a number of points. If
    /// giving away full stores would bring a player more points than that, his price rises in proportion.
    /// </summary>
    internal long getPackagePrice(XSONObject package)
    {
        if (package.Long("perCoin") is > 0 and var each) return Math.Max(1, (getPackageAmount(package) + each - 1) / each);
        var price = package.Long("price");
        return package.Long("gift") is > 0 and var points ? Math.Max(price, price * GiftWorth.OfFullStores(this) / points) : price;
    }

    internal XSONObject shopPackage(string category, string pkgName, [CallerMemberName] string asked = "")
    {
        var packages = d.db.At("gameSettings", "shopControl", category ?? "");
        var package = packages.At(pkgName ?? "");
        if (packages is null) xDebug.LogError("unknown category @" + asked);
        else if (package is null) xDebug.LogError(pkgName + " unknown pkgName @" + asked);
        return package;
    }
}
