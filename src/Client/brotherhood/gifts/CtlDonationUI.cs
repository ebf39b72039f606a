using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Gifts to the brotherhood: the player chooses how much of what he has, and sees what it brings before he gives it.</summary>
public class CtlDonationUI : BrotherhoodView
{
    private const int FirstScroll = 18, LastScroll = 99, LastItem = 199;

    /// <summary>The gift: "resource", "scroll", "compoundScroll" and "item", each with amounts by their ids.</summary>
    public XSONObject donationInfo;

    /// <summary>The rows have to begin anew.</summary>
    public bool needReload;

    [Scene] public SceneObject resourceUI, scrollUI, itemUI, missionGain;
    [Scene("resourceContainer")] public List<CtlDonationItem> resourceElementList;
    [Scene("scrollContainer")] public List<CtlDonationItem> scrollElementList;
    [Scene("itemContainer")] public List<CtlDonationItem> itemElementList;
    [Scene] public Text giftCoins, giftPoints, giftMissionPoints;
    [Scene] public ReasonSign donateReason;

    /// <summary>An amount has changed since the sums were told.</summary>
    internal bool hasChanged;

    private OnePress press;

    public override void OnEnabled()
    {
        needReload = false;
        resetData();
        base.OnEnabled();
    }

    public virtual void resetData()
    {
        donationInfo = new XSONObject("""{"resource":{"money":0,"material":0,"civilizationRes":0,"timeSand":0},"scroll":{},"compoundScroll":{},"item":{}}""");
        needReload = hasChanged = true;
        loadAllDonatable();
    }

    public override void updateUI()
    {
        if (!hasChanged) return;
        hasChanged = false;
        var worth = new GiftWorth(i, donationInfo);
        giftCoins.Value = u.getNumberText(worth.Coins);
        giftPoints.Value = u.getNumberText(worth.Points);
        giftMissionPoints.Value = u.getNumberText(worth.MissionPoints);
        missionGain.Active = i.isAnyMissionActive;
        var hasAnything = scrollUI.Active || itemUI.Active || resourceElementList.Exists(static row => row.held > 0);
        donateReason.Say(isChosen ? null : i.lng.getText(hasAnything ? "DonateWhat" : "DonateNothing"));
    }

    public virtual void loadAllDonatable()
    {
        fillScrolls();
        fillItems();
    }

    public virtual void fillResources() { }

    /// <summary>Those that the player found, then those that he made.</summary>
    public virtual void fillScrolls()
    {
        var filled = Fill(scrollElementList, 0, "scroll", NumberedIDs.Scrolls, FirstScroll, LastScroll);
        filled = Fill(scrollElementList, filled, "compoundScroll", NumberedIDs.CompoundScrolls, 0, LastScroll);
        HideFrom(scrollElementList, filled, scrollUI);
    }

    public virtual void fillItems() => HideFrom(itemElementList, Fill(itemElementList, 0, "item", NumberedIDs.Items, 0, LastItem), itemUI);

    public virtual void doDonation()
    {
        if (!isChosen || !press.Take(i)) return;
        i.donateToBrotherhood(donationInfo);
        i.getRandomRewards("donate");
        u.setPopupUI(u.broInfoUI, u.activeBuildingID);
    }

    private bool isChosen => donationInfo.list.Any(kind => kind.list.Any(amount => amount.Long() > 0));

    private int Fill(List<CtlDonationItem> rows, int at, string kind, string[] ids, int first, int last)
    {
        for (var number = first; number <= last && at < rows.Count; number++)
            if (i.givable(kind, ids[number]) > 0) rows[at++].Offer(kind, ids[number]);
        return at;
    }

    private static void HideFrom(List<CtlDonationItem> rows, int first, SceneObject section)
    {
        section.Active = first > 0;
        for (; first < rows.Count; first++) rows[first].Object.Active = false;
    }
}
