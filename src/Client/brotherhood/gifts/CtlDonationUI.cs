using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The player chooses here what to give to his brotherhood. Before he gives it, he sees what he will get for it.</summary>
public class CtlDonationUI : BrotherhoodView
{
    /// <summary>The chosen amounts, by kind ("resource", "scroll", "compoundScroll" or "item") and then by the name or id of what is given.</summary>
    public XSONObject donationInfo;

    /// <summary>Whether <see cref="donationInfo"/> has been set up, so that each row can fill itself from it.</summary>
    public bool needReload;

    [Scene] public SceneObject resourceUI, scrollUI, itemUI, scrollContainer, itemContainer, missionGain;
    [Scene("resourceContainer")] public List<CtlDonationItem> resourceElementList;

    /// <summary>The rows for scrolls and items. Rows that aren't needed now are hidden, and used again later.</summary>
    public List<CtlDonationItem> scrollElementList = [], itemElementList = [];

    [Scene] public Text giftCoins, giftPoints, giftMissionPoints;
    [Scene] public ReasonSign donateReason;

    /// <summary>Whether an amount has changed since the totals were last shown.</summary>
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

    [Obsolete("Does nothing: kept as part of the public interface.")] public virtual void fillResources() { }

    public virtual void fillScrolls() =>
        Offer(scrollUI, scrollContainer, scrollElementList, [.. Givable("scroll", i.scrollsOf("scroll")), .. Givable("compoundScroll", i.scrollsOf("compoundScroll"))]);

    public virtual void fillItems() => Offer(itemUI, itemContainer, itemElementList, [.. Givable("item", i.d.db.Keys("items"))]);

    public virtual void doDonation()
    {
        if (!isChosen || !press.Take(i)) return;
        if (leavesNoSand) u.ctlConfirmUI.ask(i.lng.getText("DonateAllSand"), give, answer: "BtnDonate");
        else give();
    }

    /// <summary>Whether the gift takes more than nine tenths of the player's time sand. Without time sand, he can't train soldiers.</summary>
    private bool leavesNoSand => donationInfo.Long("resource", "timeSand") is > 0 and var sand && 10 * sand > 9 * i.held("timeSand");

    private void give()
    {
        i.donateToBrotherhood(donationInfo);
        i.getRandomRewards("donate");
        u.setPopupUI(u.broInfoUI, u.activeBuildingID);
    }

    private bool isChosen => donationInfo.list.Any(kind => kind.list.Any(amount => amount.Long() > 0));

    private IEnumerable<(string Kind, string ID)> Givable(string kind, IEnumerable<string> ids) => ids.Where(id => i.givable(kind, id) > 0).Select(id => (kind, id));

    private static void Offer(SceneObject section, SceneObject list, List<CtlDonationItem> rows, (string Kind, string ID)[] things)
    {
        section.Active = things.Length > 0;
        rows.Show(list, "GiftRow", things.Length, (row, at) => row.Offer(things[at].Kind, things[at].ID));
    }
}
