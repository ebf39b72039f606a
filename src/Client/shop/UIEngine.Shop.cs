using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Texts and pictures of the shop's packages.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject shopEntranceUI;
    [Scene("shopEntranceUI/shopItemUI")] public CtlShopItemUI ctlShopItemUI;
    [Scene("shopEntranceUI/shopArenaUI")] public CtlShopArenaUI ctlShopArenaUI;
    [Scene("shopEntranceUI/shopBrotherhoodUI")] public CtlShopBrotherhoodUI ctlShopBrotherhoodUI;
    [Scene("inventoryUI/shopInventoryTab")] public SceneObject shopInventoryTab;

    /// <summary>Opens the inventory and shows the player's consumables.</summary>
    public virtual void jumpToShopInventory()
    {
        // The inventory always opens on its scrolls tab, so the tab has to be changed after that.
        goOnTo(inventoryUI, activePopupUI);
        shopInventoryTab.Get<CtlMutexElement>().OnPointerDown(null);
    }

    public virtual Sprite getShopItemIcon(string category, string pkgName) =>
        category == "playerItemV2" ? getSprite(pkgName) : spriteOf(i.shopPackage(category, pkgName).Text("icon"));

    public virtual string getShopItemGoodType(string category, string pkgName) =>
        isPlayerItem(category) ? "" : i.shopPackage(category, pkgName).Text("goodType");

    public virtual Sprite getShopItemGoodIcon(string category, string pkgName)
    {
        if (isPlayerItem(category)) return getSprite("arrow green");
        return i.shopPackage(category, pkgName) is { } package ? getResourceIcon(package.Text("goodType")) : getSprite(SpriteLibrary.None);
    }

    /// <summary>The name of the good in a package that costs coins. If the good has a quality, a second line names it.</summary>
    public string getShopItemGoodName(string category, string pkgName)
    {
        var (type, quality) = (getShopItemGoodType(category, pkgName), i.shopPackage(category, pkgName).Text("goodQuality"));
        if (quality == "") return getResourceShowName(type);
        var colour = text("Quality" + quality);
        // White text would be unreadable on the paper.
        return text(type + "Name") + "\n" + (quality == "White" ? colour : getQualityText(quality, colour));
    }

    /// <summary>How much a package contains. In the category "resource", that depends on how much more the player can store.</summary>
    public virtual string getShopItemGoodNr(string category, string pkgName, bool isVIPOnly)
    {
        if (isPlayerItem(category)) return "1";
        if (category is not ("resource" or "arena" or "brotherhood" or "item")) return "";
        if (i.shopPackage(category, pkgName) is not { } package) return category == "item" ? "1" : "";
        return getNumberText(category == "resource" ? i.getShopItemGoodNr(category, pkgName, isVIPOnly) : i.getPackageAmount(package));
    }

    public virtual string getShopItemGoodDesc(string category, string pkgName) => text(pkgName + "Desc");

    /// <summary>The reason why the player can't have a package now.</summary>
    public string getShopItemObstacle(ShopTerms terms) =>
        !terms.hasVIP ? "VIP Lv. " + terms.vipLv : !terms.hasPalace ? getBuildingNameByType("Palace") + " Lv. " + terms.palaceLv : text(terms.isFree ? "ResouceFull" : "PalaceAtWork");

    /// <summary>
    /// True only for resources and shields. The name is misleading: shields cost time sand instead of gems, and the category "item" does cost gems.
    /// </summary>
    public virtual bool isShopItemGemItem(string category) => category is "resource" or "shield";

    public virtual string getShopItemGemPriceNr(string category, string pkgName) => getNumberText(i.getShopItemGemPriceNr(category, pkgName));
    public virtual string getShopItemArenaPriceNr(string category, string pkgName) => getNumberText(i.getShopItemArenaPriceNr(category, pkgName));
    public virtual string getShopItemBroPriceNr(string category, string pkgName) => getNumberText(i.getShopItemBroPriceNr(category, pkgName));

    private static bool isPlayerItem(string category) => category is "playerItem" or "playerItemV2";
}
