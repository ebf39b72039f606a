using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A page of the shop whose packages are bought at once: a press asks, and yes pays.</summary>
public abstract class CtlPackagesUI : GameBehaviour
{
    [Scene] public SceneObject shopList;

    /// <summary>The rows made so far, which are used again.</summary>
    public List<CtlShopGeneralItem> shopItemList = [];

    /// <summary>What the player is asked about.</summary>
    public string activeCategory = "", activePkg = "";

    private long asked;

    public override void OnEnabled() => fillShopList();

    /// <summary>Shows what is on offer, in its order.</summary>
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
        // Since the question, a store may have filled.
        if (!terms.isOpen) u.toast(u.getShopItemObstacle(terms), "red");
        else if (canPay() && i.buyPackage(terms, activeCategory, activePkg))
        {
            u.toast(i.lng.getText("RewardsClaimed"), "green");
            if (row is not null) u.flyGoods(row.Object, u.getShopItemGoodType(activeCategory, activePkg));
        }
        activePkg = "";
    }

    protected abstract string question { get; }

    /// <summary>What the player does by saying yes.</summary>
    protected virtual string deed => "BtnBuy";

    /// <summary>The text for a player who has too little.</summary>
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
