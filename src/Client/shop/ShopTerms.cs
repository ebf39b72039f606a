namespace Quorvel.Client;

/// <summary>
/// What a package in the shop costs, and whether the player may have it now. The package's row in the shop shows this, and a purchase checks it
/// again before it takes the price.
/// </summary>
/// <param name="most">The price that the player has been shown. He never pays more, even if the package has become more expensive since.</param>
public readonly struct ShopTerms(DataEngine i, string category, string pkgName, long most = long.MaxValue)
{
    private readonly XSONObject row = i.d.db.At("gameSettings").At(category switch
    {
        "playerItem" => ["itemControl", pkgName],
        "playerItemV2" => ["itemControlV2", pkgName],
        _ => ["shopControl", category, pkgName],
    });

    public string currency => category switch { "arena" => "arenaCoin", "brotherhood" => "broCoin", _ => "gem" };

    public long price => Math.Min(most, category switch
    {
        "resource" => i.getShopItemGemPriceNr(category, pkgName),
        "playerItemV2" => i.getPlayerItemV2SalePrice(pkgName),
        "playerItem" when pkgName == "ShadowCard" => i.getShadowCardPrice(),
        "playerItem" when row.Text("scope") == "all" => i.getPlayerItemPrice(pkgName),
        "playerItem" => row.Long("gemPrice"),
        _ => i.getPackagePrice(row),
    });

    /// <summary>How much the player still needs before he can pay the price; 0 or less if he can pay it now.</summary>
    public long lack => price + i.promised(currency) - i.getPurse(currency).Long();
    public bool canPay => lack <= 0;

    public int vipLv => Math.Max(1, row.Int("vipLv"));
    public bool hasVIP => i.getVIPLevel() >= vipLv;

    /// <summary>The lowest level of the palace at which the package is sold.</summary>
    public int palaceLv => row.Int("palaceLv");
    public bool hasPalace => i.d.db.Int("buildings", "palaceLv") >= palaceLv;

    /// <summary>Whether the package has any effect. One that raises the palace to a level is useful only below that level.</summary>
    public bool isUseful => DataEngine.palaceLevelOf(pkgName) is var palace && (palace == 0 || i.d.db.Int("buildings", "palaceLv") < palace);

    /// <summary>
    /// Whether no upgrade is in the way. While the palace is being upgraded, no package that raises it can be bought, because the player has
    /// already paid for the upgrade.
    /// </summary>
    public bool isFree => DataEngine.palaceLevelOf(pkgName) == 0 || !i.isPalaceUpgrading();

    /// <summary>Whether the stores have space for the whole package. A refill needs only some free space, because it never brings more than fits.</summary>
    public bool hasRoom => category == "resource" ? i.getShopItemGoodNr(category, pkgName, false) > 0
        : new StoreRoom(i, row.Text("goodType")).free >= i.getPackageAmount(row);

    /// <summary>Whether the player can have the package if he can pay for it.</summary>
    public bool isOpen => hasVIP && hasPalace && isFree && hasRoom;

    public bool met => row is not null && isOpen && isUseful && canPay;
}
