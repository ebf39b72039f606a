using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Shows how many gems the prepared offer costs, and pays them.</summary>
public class BtnDoUseGem : GameBehaviour, IPointerDown
{
    [Scene("gemUsageUI")] public CtlGemUsageUI ctlGemUsageUI;
    [Scene("price")] public Text priceText;
    [Scene] public Text deed;

    /// <summary>The resources that an offer of materials for a scroll may include.</summary>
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
