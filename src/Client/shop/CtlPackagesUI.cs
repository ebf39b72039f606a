using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A page of the shop. A press on a package asks whether to buy it, and "yes" buys it at once.</summary>
public abstract class CtlPackagesUI : GameBehaviour
{
    [Scene] public SceneObject shopList;

    /// <summary>The rows that were made so far. They are reused.</summary>
    public List<CtlShopGeneralItem> shopItemList = [];

    /// <summary>The category and the name of the package that the player is about to buy.</summary>
    public string activeCategory = "", activePkg = "";

    private long asked;

    public override void OnEnabled() => fillShopList();

    public abstract void fillShopList();

    public virtual void tryBuy(string category, string pkgName)
    {
        (activeCategory, activePkg, asked) = (category, pkgName, long.MaxValue);
        if (canPay()) openConfirmUI();
    }

    public virtual void openConfirmUI()
    {
        asked = terms.price;
        var words = i.lng.getText(question).Replace("[1]", u.getNumberText(asked));
        u.ctlConfirmUI.ask(row is null ? words : row.goods + "\n" + words, confirmBuy, answer: deed);
    }

    public virtual void confirmBuy()
    {
        // The player may have run out of storage space for the goods since he was asked.
        if (!terms.isOpen) u.toast(u.getShopItemObstacle(terms), "red");
        else if (canPay() && i.buyPackage(terms, activeCategory, activePkg))
        {
            u.toast(i.lng.getText("RewardsClaimed"), "green");
            if (row is not null) u.flyGoods(row.Object, u.getShopItemGoodType(activeCategory, activePkg));
        }
        activePkg = "";
    }

    protected abstract string question { get; }

    /// <summary>The key of the text on the button that buys the package.</summary>
    protected virtual string deed => "BtnBuy";

    /// <summary>The key of the text for a player who can't pay the price.</summary>
    protected abstract string shortage { get; }

    protected void fill(IEnumerable<(string Category, string Package)> offers)
    {
        var at = 0;
        foreach (var (category, package) in offers)
        {
            if (at == shopItemList.Count) shopItemList.Add(Stage.Templates.Instantiate("ShopRow", shopList).Get<CtlShopGeneralItem>());
            shopItemList[at++].show(category, package);
        }
        for (; at < shopItemList.Count; at++) shopItemList[at].Object.Active = false;
    }

    private CtlShopGeneralItem row => shopItemList.Find(row => row.category == activeCategory && row.pkgName == activePkg);

    private ShopTerms terms => new(i, activeCategory, activePkg, asked);

    private bool canPay()
    {
        if (terms.canPay) return true;
        u.toast(i.lng.getText(shortage), "red");
        return false;
    }
}
