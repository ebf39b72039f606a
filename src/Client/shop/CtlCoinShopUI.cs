/*
 * Lists the packages of one shopControl category and keeps the player's coin count current. The
 * category that a subclass names selects both the packages and the currency, so the count and the
 * offers belong together.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A page with everything that one kind of coin can buy.</summary>
public abstract class CtlCoinShopUI : CtlPackagesUI
{
    /// <summary>The coins that the player has.</summary>
    [Scene("count")] public Text countText;

    /// <summary>
    /// Starts at -1, so that the first frame writes the count even if the player has 0 coins.
    /// </summary>
    private long shown = -1;

    protected abstract string category { get; }
    protected override string question => "ShopCoinConfirm";

    public override void OnFrame()
    {
        // The purse is read on every frame, but the text is rewritten only after a change.
        if (i.getPurse(new ShopTerms(i, category, "").currency).Long() is var coins && coins == shown) return;
        shown = coins;
        countText.Value = u.getNumberText(coins);
    }

    public override void fillShopList() => fill(i.d.db["gameSettings"]["shopControl"][category].keys.Select(package => (category, package)));

    public virtual void tryBuy(string pkgName) => tryBuy(category, pkgName);
}

public class CtlShopArenaUI : CtlCoinShopUI
{
    protected override string category => "arena";
    protected override string shortage => "ArenaCoinNotEnough";
}

public class CtlShopBrotherhoodUI : CtlCoinShopUI
{
    protected override string category => "brotherhood";
    protected override string shortage => "CoinNotEnough";
}
