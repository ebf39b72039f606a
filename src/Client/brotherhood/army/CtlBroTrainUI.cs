using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The brotherhood's leader trains soldiers here and pays for them from its funds. The other members only see the prices.
/// Every member can go on from here to the screen for borrowing soldiers.
/// </summary>
public class CtlBroTrainUI : CtlTrainUI
{
    private static readonly DatabasePart part = DatabasePart.Find("brotherhood");

    private long seen;

    internal override XSONObject units => i.brotherhood.At("units");
    internal override long room => i.getBroPopulationLeft();
    protected override XSONObject payer => i.brotherhood;
    protected override bool mayTrain => i.isPresident();
    protected override string fullness => u.getNumberText(i.getBroMaxPopulation() - room) + "/" + u.getNumberText(i.getBroMaxPopulation());

    protected override void price() => i.getBroTrainCost(trainData, trainCostData);

    /// <summary>Updates the screen only after the brotherhood's record has changed, because prices and funds can't change without it.</summary>
    public override void OnFrame()
    {
        if (seen == part.Changes) return;
        seen = part.Changes;
        updateUI();
        foreach (var item in trainItems) item.updateUI();
    }

    /// <summary>Opens the screen for borrowing soldiers. A member who still has borrowed soldiers can't borrow any others.</summary>
    public virtual void openBorrowUI()
    {
        if (!i.hasLoan) u.broBorrowUI.Active = true;
        else u.toast(i.lng.getText("BorrowNeedEmpty"), "red");
    }

    protected override string noRoom => "BroBarrackFull";

    protected override string hindrance(long wanted) => mayTrain ? base.hindrance(wanted) : i.lng.getText("BroLeaderDecides");
}

/// <summary>A row for one type of soldiers. The screen updates it, so its own <see cref="OnFrame"/> does nothing.</summary>
public class CtlBroTrainItem : CtlTrainItem
{
    protected override bool unlocked => u.isBroUnitTypeUnlocked(unitType);
    protected override bool mayOrder => i.isPresident();
    protected override int places => i.getBroCurrentUnitPopulationByType(unitType);
    protected override int shownStars => u.getShownBroStars(unitType);

    public override void OnFrame() { }

    protected override void describe(bool open)
    {
        unitIconImage.Sprite = u.getBroCurrentUnitImageByType(unitType);
        (unitNameText.Value, unitNameText.Instead) = open ? (u.getBroUnitTitle(unitType), null) : ("?", u.getBroUnlockNotice(unitType));
        if (!open) return;
        resNumberText.Value = u.getBroCurrentUnitPriceByType(unitType);
        timeSandNumberText.Value = u.getBroCurrentUnitTimeSandByType(unitType);
        populationNumberText.Value = u.getBroCurrentUnitPopulationByType(unitType);
    }
}

/// <summary>Trains the ordered soldiers at once, and sets all sliders back to zero.</summary>
public class BtnDoBroTrain : GameBehaviour, IPointerDown
{
    [Scene("broTrainUI")] public CtlBroTrainUI ctlBroTrainUI;

    public override void OnFrame() => Object.Allow(ctlBroTrainUI.canTrain && i.isPresident() || ctlBroTrainUI.isTooDear);

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (!i.isPresident() || !ctlBroTrainUI.TakesOrder() || u.mustWait(nameof(i.r.brotherhoodTrain)) || !i.broTrain(ctlBroTrainUI.trainCostData)) return;
        u.toast(i.lng.getText("BroTroopsTrained"), "green");
        u.ctlAudio?.selBarrack();
        ctlBroTrainUI.resetSliders();
    }
}
