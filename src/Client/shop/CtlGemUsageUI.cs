using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Asks whether to pay with gems for what the game state has prepared, or leads to where gems are obtained.</summary>
public class CtlGemUsageUI : GameBehaviour
{
    [Scene("infoLable")] public Text infoText;
    [Scene] public SceneObject buttonUseGem, buttonBuyMore;
    [Scene("buyMoreTitle")] public Text buyMoreTitleText;
    [Scene] public Text dearPrice;

    /// <summary>The price is known: the buttons follow the player's gems.</summary>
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

    /// <summary>What is filled up is named, too: there may be less room for it by now.</summary>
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
