using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// One of the goods that the player can give to his brotherhood, with a slider for the amount. If his stock falls below the amount, the amount is reduced.
/// </summary>
public class CtlDonationItem : GameBehaviour
{
    /// <summary>"resource", "scroll", "compoundScroll" or "item".</summary>
    public string donationType = "";

    /// <summary>Only one of the two is set: the first to the name of a resource, or the second to the id of a scroll or item.</summary>
    public string donationSubType = "", donationIndex = "";

    [Scene("donationUI")] public CtlDonationUI ctlDonationUI;
    [Scene] public Image donationIcon;
    [Scene] public Text donationName, donationCount, donationStock;
    [Scene] public Slider sliderItem;

    /// <summary>The slider's last position, from 0 to 1.</summary>
    public float cursor;

    public bool allowUpdate, reloaded;

    /// <summary>The player's stock, as the row shows it; -1 if the row must be updated.</summary>
    internal long held = -1;

    private string id => donationType == "resource" ? donationSubType : donationIndex;

    public override void OnEnabled()
    {
        reloaded = false;
        OnFrame();
    }

    public override void OnFrame()
    {
        if (ctlDonationUI.needReload && !reloaded)
        {
            initSliderValue();
            initUI();
            reloaded = true;
        }
        if (allowUpdate) updateUI();
    }

    public virtual void updateUI()
    {
        cursor = sliderItem.Value;
        if (donationType == "" || i.givable(donationType, id) is var now && now == held) return;
        held = now;
        donationStock.Value = u.getNumberText(held);
        sliderItem.Interactable = held > 0;
        ctlDonationUI.hasChanged = true;
        if (ctlDonationUI.donationInfo.Long(donationType, id) > held) Choose(held);
    }

    /// <summary>Sets the slider to the amount that has already been chosen.</summary>
    public virtual void initSliderValue()
    {
        held = -1;
        var amount = donationType == "" ? 0 : ctlDonationUI.donationInfo.Long(donationType, id);
        var stock = donationType == "" ? 0 : i.givable(donationType, id);
        sliderItem.Interactable = stock > 0;
        sliderItem.SetSilently(stock > 0 ? amount / (float)stock : 0);
        if (donationType != "") Choose(Math.Min(amount, stock));
    }

    public virtual void initUI()
    {
        if (donationType == "resource") (donationIcon.Sprite, donationName.Value) = (u.getResourceIcon(donationSubType), u.getResourceShowName(donationSubType));
        else if (donationType != "") (donationIcon.Sprite, donationName.Value) = (u.getSprite(picture), i.lng.getText(donationIndex + "Name"));
    }

    public virtual void OnSliderChange()
    {
        cursor = sliderItem.Value;
        if (donationType == "") return;
        var stock = i.givable(donationType, id);
        Choose(Math.Clamp((long)MathF.Round(stock * cursor, MidpointRounding.ToEven), 0, stock));
    }

    internal void Offer(string kind, string thing) => (donationType, donationIndex, allowUpdate, reloaded) = (kind, thing, true, false);

    private string picture => donationType == "item" ? i.d.db.Text("items", donationIndex, "itemName") : i.d.db.Text(NumberedIDs.Table(donationType), donationIndex, "scrollName");

    private void Choose(long amount)
    {
        donationCount.Value = u.getNumberText(amount);
        ctlDonationUI.donationInfo[donationType].SetField(id, amount);
        ctlDonationUI.hasChanged = true;
    }
}
