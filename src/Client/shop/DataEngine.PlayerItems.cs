namespace Quorvel.Client;

/// <summary>What items and temporary advantages cost in gems.</summary>
public partial class DataEngine
{
    public virtual int getShadowCardPrice() => d.db.Int("gameSettings", "itemControl", "shadowCard", "gemPriceMax");

    /// <summary>The price of a booster for all soldiers: the higher the level of the barracks, the lower the price. For other items, 0.</summary>
    public virtual int getPlayerItemPrice(string pkgName) => pkgName is "allAtk1Day" or "allAtk7Day" or "allHealth1Day" or "allHealth7Day"
        ? Round.ToInt(d.db.Int("gameSettings", "itemControl", pkgName, "gemPrice") / (float)barrackLvToPalaceLv()) : 0;

    public virtual int getPlayerItemV2OrigionalPrice(string pkgName) => advantagePrice(pkgName, "normalPrice");
    public virtual int getPlayerItemV2SalePrice(string pkgName) => advantagePrice(pkgName, "gemPrice");

    /// <summary>The price of an advantage. It rises with the palace's level.</summary>
    private int advantagePrice(string pkgName, string price)
    {
        if (!Names.AdvancedBuffs.Contains(pkgName) && palaceLevelOf(pkgName) == 0) xDebug.LogError(" 位置 pkgName " + pkgName);
        var item = d.db.At("gameSettings", "itemControlV2", pkgName);
        return Round.ToInt(Math.Max(1, d.db.Int("buildings", "palaceLv") * (item.Int("palaceRatio") / 100f)) * item.Int(price));
    }

    /// <summary>The level to which a package raises the palace; 0 if the package doesn't raise it.</summary>
    internal static int palaceLevelOf(string pkgName) => pkgName switch { "PalacePkgLv5" => 5, "PalacePkgLv7" => 7, "PalacePkgLv9" => 9, _ => 0 };
}
