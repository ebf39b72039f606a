/*
 * Sells the tribute: enabling the panel fixes the price and the hint, updateUI weighs that price
 * against the player's money and the waiting time, and doDonation pays it and hides the panel.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Here the player pays tribute to the council: he gives money and gets a few gems. He can do so about once a day.</summary>
public class CtlCouncilPayRespect : LiveView
{
    [Scene] public Text hint, donationCount, donationCountDown;
    [Scene] public Image resChecksign;
    [Scene] public SceneObject donateBtn, wait;
    [Scene] public ReasonSign donateReason;

    /// <summary>The price, in the field "targetMoney".</summary>
    public XSONObject donationInfo;

    private long price => donationInfo.Long("targetMoney");

    public override void OnEnabled()
    {
        resetUI();
        base.OnEnabled();
    }

    public virtual void resetUI()
    {
        // Stored once per opening, so the amount shown, the check and the payment agree even if
        // the computed price changes meanwhile.
        donationInfo = XSONObject.obj.With(("targetMoney", i.getCouncilRespectPrice()));
        donationCount.Value = u.getNumberText(price);
        var (least, most) = i.tributeGems;
        // A low price can round both ends to the same minimum, such as 5 and 5; the hint then
        // shows one number.
        hint.Instead = i.lng.getText("CouncilSaluteHint").Replace("[1]", least == most ? $"{least}" : $"{least}–{most}");
    }

    public override void updateUI()
    {
        var (isDue, canPay) = (i.checkCouncilRespectTime(), i.held("money") >= price);
        wait.Active = !isDue;
        resChecksign.ShowMet(canPay);
        if (!isDue) u.showTributeCountdown(donationCountDown);
        donateBtn.Allow(isDue && canPay);
        if (isDue) donateReason.SayLack("money", price);
        else donateReason.Say(null);
    }

    public virtual void doDonation()
    {
        // Paying moves the next due time forward at once, so a quick second press stops here.
        if (!i.checkCouncilRespectTime() || i.held("money") < price) return;
        xDebug.Log($"doDonation money to council {price}");
        i.payCouncilRespect(price);
        Object.Active = false;
    }
}
