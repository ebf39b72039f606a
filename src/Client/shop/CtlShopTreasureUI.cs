using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The gifts of gems from the server: how many gems, when they come, and which gifts have already come.</summary>
public class CtlShopTreasureUI : LiveView
{
    [Scene] public SceneObject giftList, hint, none;

    public List<CtlGemGift> gifts = [];

    public CtlShopTreasureUI() => period = 1;

    public override void updateUI()
    {
        var packages = i.d.db.Keys("gameSettings", "shopControl", "treasure");
        // Only a server that gives gifts says when the next one comes.
        var any = i.d.db.Long("playerInfo", "treasureNext") > 0;
        (hint.Active, none.Active) = (any, !any);
        gifts.Show(giftList, "Gift", any ? packages.Count : 0, (gift, at) => gift.show(packages[at]));
    }
}

/// <summary>A gift of gems.</summary>
public class CtlGemGift : GameBehaviour
{
    [Scene] public Text amount, comes;
    [Scene] public SceneObject came;

    public virtual void show(string pkgName)
    {
        var palaceLv = i.d.db.Int("gameSettings", "shopControl", "treasure", pkgName, "palaceLv");
        came.Active = palaceLv > 0 && i.d.db.Flag("playerInfo", pkgName + "Purchased");
        // No amount is shown for a gift that has already come. The gift included a one-time bonus, which the amount calculated here no longer contains.
        amount.Value = came.Active ? "" : "+" + u.getNumberText(i.getShopItemGoodNr("treasure", pkgName, false));
        comes.Value = palaceLv > 0 ? i.lng.getText("GemGiftPalace").Replace("[1]", palaceLv.ToString())
            : pkgName == "gemPkg2" ? i.lng.getText("GemGiftSeventh")
            : i.d.db.Long("playerInfo", "treasureNext") - i.d.serverTime is > 0 and var left ? i.lng.getText("GemGiftNext").Replace("[1]", u.getReadableCountdownText(left))
            : i.lng.getText("GemGiftSoon");
    }
}
