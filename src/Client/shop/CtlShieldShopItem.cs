using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A button for buying a shield that lasts a certain number of hours.</summary>
public class CtlShieldShopItem : LiveView, IPointerDown
{
    /// <summary>The screen that asks before a shield is bought.</summary>
    public CtlShieldShopUI ctlShieldShopUI;

    public long hours;

    /// <summary>Whether the shield lasts as many hours as the player's VIP level allows.</summary>
    public bool isVIPShield;

    [Scene("timeTitle")] public Text timeTitleText;
    [Scene("icon")] public Image iconImage;
    [Scene("price")] public Text priceText;
    [Scene] public Text earned;
    [Scene("priceChecksign")] public Image priceChecksignImage;

    public override void updateUI()
    {
        if (isVIPShield) hours = i.getVIPShieldHour();
        var terms = new ShieldTerms(i, hours);
        timeTitleText.Value = hours + " " + i.lng.getText("Hours");
        priceText.Value = u.getNumberText(terms.price);
        earned.Value = u.getEarnedIn(("timeSand", terms.price)) ?? "";
        StoreWay.Show(priceChecksignImage, i, "timeSand", terms.price);
        Get<Button>().ShowReady(terms.met);
        Get<Button>().Interactable = terms.met;
        iconImage.Color = terms.canPay ? Pressable.Available : Pressable.Unavailable;
    }

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (!new ShieldTerms(i, hours).met) return;
        ctlShieldShopUI.xHours = XSONObject.Encode(hours);
        ctlShieldShopUI.openConfirmUI();
    }
}
