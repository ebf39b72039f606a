using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Lets the president of a brotherhood donate its civilization points to the council, if the brotherhood has a seat there.
/// </summary>
public class CtlCouncilDonateCiv : LiveView
{
    [Scene] public Text donationCount, held;
    [Scene] public Slider sliderItem;
    [Scene] public SceneObject donateBtn;
    [Scene] public ReasonSign donateReason;

    /// <summary>The chosen amount, in the field "civilizationRes".</summary>
    public XSONObject donationInfo;

    private long stock => i.brotherhood.Long("civilizationRes");

    public override void OnEnabled()
    {
        resetUI();
        base.OnEnabled();
    }

    public virtual void resetUI()
    {
        donationInfo = XSONObject.obj.With(("civilizationRes", 0));
        sliderItem.SetSilently(0);
        donationCount.Value = "0";
    }

    /// <summary>Updates the screen, or closes it if the player no longer leads a brotherhood with a seat.</summary>
    public override void updateUI()
    {
        if (!i.isBrotherhoodInCouncil() || !i.isPresident())
        {
            Object.Active = false;
            return;
        }
        held.Value = u.getBrotherhoodCivResNumber();
        sliderItem.Interactable = stock > 0;
        donateReason.Say(stock > 0 ? null : i.lng.getText("SCNoCivilization"));
        donateBtn.Allow(donationInfo.Long("civilizationRes") > 0);
    }

    public virtual void OnSliderChange()
    {
        donationInfo.SetField("civilizationRes", Round.ToLong((double)sliderItem.Value * stock));
        donationCount.Value = u.getNumberText(donationInfo.Long("civilizationRes"));
        updateUI();
    }

    /// <summary>Donates the chosen amount. If the brotherhood has less than that by now, it donates everything it has.</summary>
    public virtual void doDonation()
    {
        var amount = Math.Min(donationInfo.Long("civilizationRes"), stock);
        if (amount <= 0) return;
        donationInfo.SetField("civilizationRes", 0);
        xDebug.Log("doDonation civilizationRes to council " + amount);
        i.brotherhood["civilizationRes"].IncNumber(-amount);
        i.r.donateCivToCouncil(Row.Of(("count", amount)));
        Object.Active = false;
    }
}
