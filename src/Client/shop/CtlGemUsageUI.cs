using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Asks whether to pay gems for the offer in <see cref="DataEngine.gemUsageInfo"/>. A player who has too few can go to the shop from here.</summary>
public class CtlGemUsageUI : GameBehaviour
{
    [Scene("infoLable")] public Text infoText;
    [Scene] public SceneObject buttonUseGem, buttonBuyMore;
    [Scene("buyMoreTitle")] public Text buyMoreTitleText;
    [Scene] public Text dearPrice;

    /// <summary>Whether an offer with a price is waiting for the player's answer. Only then are the price and the buttons kept up to date.</summary>
    public bool allowUpdate;

    private (XSONObject Usage, long Amount) asked;

    public override void OnEnabled() => OnFrame();

    public virtual void buyMore()
    {
        Object.Active = false;
        u.goOnTo(u.shopEntranceUI, u.activePopupUI);
    }

    public override void OnFrame()
    {
        ask();
        if (!allowUpdate || i.closeEndedGemUsage()) return;
        i.followGemPrice();
        var price = i.gemUsageInfo["price"].GetNumber();
        var enough = i.d.db["playerInfo"]["gem"].GetNumber() >= price;
        if (!enough) dearPrice.Value = u.getNumberText((long)price);
        buttonUseGem.Active = enough;
        buttonBuyMore.Active = !enough;
    }

    /// <summary>Shows the question. For a refill, this includes the amount, which shrinks as the player's own supply grows.</summary>
    private void ask()
    {
        var usage = i.gemUsageInfo;
        var (goods, points) = (usage.Long("resCount"), usage.Long("add"));
        if (ReferenceEquals(usage, asked.Usage) && goods + points == asked.Amount) return;
        asked = (usage, goods + points);
        var gain = goods > 0 ? u.getGainsText((usage.Text("resType"), goods)) : points > 0 ? $"+{u.getNumberText(points)} {i.lng.getText("stamina")}" : "";
        infoText.Value = (usage.Text("promMsg") + "\n" + gain).TrimEnd();
    }
}
