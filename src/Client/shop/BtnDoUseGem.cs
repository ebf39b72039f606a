using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Accepts the offer that the screen shows, and pays for it. The price in gems is on the button.</summary>
public class BtnDoUseGem : GameBehaviour, IPointerDown
{
    [Scene("gemUsageUI")] public CtlGemUsageUI ctlGemUsageUI;
    [Scene("price")] public Text priceText;
    [Scene] public Text deed;

    /// <summary>When the player buys everything that he lacks to activate a scroll, these resources may be included.</summary>
    private static readonly string[] goods = ["money", "timeSand"];

    public override void OnEnabled() => OnFrame();

    public override void OnFrame()
    {
        if (!ctlGemUsageUI.allowUpdate) return;
        (deed.Value, priceText.Value) = (i.lng.getText(i.gemDeed), i.gemUsageInfo["price"].GetNumber().ToString());
    }

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (ctlGemUsageUI.allowUpdate && i.doGemUsage()) u.flyGoods(Object, [i.gemUsageInfo.Text("resType"), .. goods.Where(i.gemUsageInfo.HasField)]);
    }
}
