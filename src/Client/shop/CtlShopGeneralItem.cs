/*
 * Draws one package as a row and starts its purchase when pressed. A shop page calls show, which
 * binds the row to a category and a package; updateUI then rebuilds the row from fresh ShopTerms,
 * and showGoods fills in the part that depends on the category. A press checks the terms again and
 * hands over to the gem prompt for resources, or to a shop page's tryBuy for the rest. Pages reuse
 * rows for other packages, so each refresh must set or hide whatever an earlier category may have
 * left behind.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A package in the shop: what it gives, what it costs, and why the player can't buy it now.</summary>
public class CtlShopGeneralItem : LiveView, IPointerDown
{
    public string category = "", pkgName = "";

    [Scene] public Image itemIcon, bg2, unitIcon, buffIcon, goodIcon, priceIcon;
    [Scene] public Text buffNr, goodNr, goodDesc, itemCountdown, priceNr, origionalGemPrice, lacking, coverNotice;
    [Scene] public SceneObject unitInfo, good, coverUI;

    public CtlShopGeneralItem() => period = 1;

    /// <summary>The contents of the package, in words.</summary>
    public string goods => (good.Active ? "+" + goodNr.Value + " " : "") + (goodDesc.Instead ?? goodDesc.Value);

    public virtual void show(string newCategory, string newPkgName)
    {
        (category, pkgName) = (newCategory, newPkgName);
        // Both names are set before this point because updateUI reads them. A row that updateUI
        // has hidden is switched on again here, and the next refresh hides it again if its package
        // still isn't useful.
        if (Object.Active) updateUI();
        else Object.Active = true;
    }

    public override void updateUI()
    {
        var terms = new ShopTerms(i, category, pkgName);
        if (!terms.isUseful)
        {
            Object.Active = false;
            return;
        }
        showGoods(terms.hasRoom);
        priceIcon.Sprite = u.getResourceIcon(terms.currency);
        priceNr.Value = u.getNumberText(terms.price);
        priceNr.Color = terms.canPay ? Pressable.Available : Pressable.Unavailable;
        origionalGemPrice.Object.Active = category == "playerItemV2";
        if (category == "playerItemV2") origionalGemPrice.Value = u.getNumberText(i.getPlayerItemV2OrigionalPrice(pkgName));
        coverUI.Active = !terms.isOpen;
        if (coverUI.Active) coverNotice.Value = u.getShopItemObstacle(terms);
        lacking.Object.Active = !coverUI.Active && !terms.canPay;
        if (lacking.Object.Active)
            lacking.Value = i.lng.getText("Lacking").Replace("[1]", u.getNumberText(terms.lack));
        Get<Button>().ShowReady(terms.met);
        // Only the cover blocks the button. A player who merely can't pay can still press, and
        // learns of the shortage from a toast in tryBuy or, for a resource, from the gem prompt.
        Get<Button>().Interactable = !coverUI.Active;
    }

    /// <summary>
    /// Asks whether to buy the package, unless it is locked. A locked package's cover hides only part of the row, so the rest can still be pressed.
    /// </summary>
    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (!new ShopTerms(i, category, pkgName).isOpen) return;
        switch (category)
        {
            case "resource":
                // The request lowers the amount to the free room and prices that amount: with 1000
                // offered and room for 300, the prompt asks about 300.
                i.gemRequestBuyResource("refillResource", u.getShopItemGoodType(category, pkgName), i.getShopItemGoodNr(category, pkgName, false), i.lng.getText("RefillConfirm"));
                break;
            case "arena":
                u.ctlShopArenaUI.tryBuy(pkgName);
                break;
            case "brotherhood":
                u.ctlShopBrotherhoodUI.tryBuy(pkgName);
                break;
            default:
                u.ctlShopItemUI.tryBuy(category, pkgName);
                break;
        }
    }

    private void showGoods(bool hasRoom)
    {
        var item = i.d.db.At("gameSettings", "itemControl", pkgName);
        var isBooster = category == "playerItem" && item.Text("type") == "unitBuff";
        unitInfo.Active = isBooster;
        itemIcon.Object.Active = !isBooster;
        if (isBooster) u.showBooster(item, unitIcon, buffIcon, buffNr);
        else itemIcon.Sprite = category != "playerItem" ? u.getShopItemIcon(category, pkgName) : u.getSprite(pkgName == "ShadowCard" ? "illusion" : "TreasureChest");

        var quality = category == "brotherhood" ? i.d.db.Text("gameSettings", "shopControl", category, pkgName, "bg") : "";
        bg2.Object.Active = quality != "";
        if (quality != "") bg2.SpriteName = quality;

        good.Active = category is not ("playerItem" or "playerItemV2") && (category != "resource" || hasRoom);
        if (good.Active)
        {
            goodIcon.Sprite = u.getShopItemGoodIcon(category, pkgName);
            goodNr.Value = u.getShopItemGoodNr(category, pkgName, false);
        }
        goodDesc.Value = category switch
        {
            "resource" => u.getShopItemGoodDesc(category, pkgName),
            "item" => i.lng.getText("Exp"),
            "playerItem" => isBooster ? u.getPlayerItemDesc(pkgName) : u.getPlayerItemTitle(pkgName),
            "playerItemV2" => u.getPlayerItemV2Desc(pkgName),
            _ => "",
        };
        // Where Instead isn't null, goods prefers it to Value. The null in the last case also
        // clears the text that an earlier category left in a reused row.
        goodDesc.Instead = category switch
        {
            "playerItem" => u.drawnPlayerItemDesc(pkgName),
            "playerItemV2" => u.drawnPlayerItemV2Desc(pkgName),
            "arena" or "brotherhood" => u.getShopItemGoodName(category, pkgName),
            _ => null,
        };
        // Other categories get 0, which hides the countdown, as does an offer whose time has run
        // out.
        var left = category == "playerItemV2" ? i.getPlayerItemV2Countdown(pkgName) : 0;
        itemCountdown.Object.Active = left > 0;
        if (left > 0) u.showCountdown(itemCountdown, left);
    }
}
