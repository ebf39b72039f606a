using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Lets the player choose the number of his first soldiers with the notice's own slider, which also moves the slider in the
/// soldiers' row. Then the notice points at the button that trains them.
/// </summary>
public class CtlNotice7B : NoticePointer
{
    private const float Full = 0.95f, Least = 0.1f;

    /// <summary>The arrow shows which way the slider goes.</summary>
    [Scene] public SceneObject sliderObj, arrow1;
    [Scene("sliderObj")] public Slider slider;
    [Scene("barrackTrainUI/lightInfantryRow/sliderItem")] public Slider sliderLink;
    [Scene("barrackTrainUI/lightInfantryRow")] public CtlTrainItem ctlTrainItem;
    [Scene("barrackTrainUI/trainUI/btnTrain")] public SceneObject btnTrain;

    private double nextOrder;

    protected override bool needsThing => true;

    private SceneObject taught => slider.Value >= Full ? btnTrain : sliderLink.Object;

    protected override SceneObject find() => canPress(taught) ? taught : null;

    public override void OnEnabled() => slider.SetSilently(0);

    public override void OnFrame()
    {
        base.OnFrame();
        sliderObj.Active = arrow1.Active = frame.Active && taught != btnTrain;
        if (sliderObj.Active) order(slider.Value);
        else if (frame.Active && !ctlTrainItem.ctlTrainUI.canTrain && Stage.Clock.Seconds >= nextOrder) orderWhatCanBePaid();
    }

    public override void OnDisplayFrame(float seconds)
    {
        base.OnDisplayFrame(seconds);
        if (!sliderObj.Active) return;
        var (place, side) = (sliderLink.Object.Position, Stage.Screens.FromRight ? -1 : 1);
        var way = side * (slider.Value - 0.5f) * sliderObj.Width;
        sliderObj.Position = place;
        // Keeps the hand's finger on the knob, whichever way the slider runs.
        hand.Position += new Vector3(way + (side - 1) * 12, 0, 0);
        arrow1.Position = place + new Vector3(way + side * 64, -26, 0);
    }

    public virtual void OnSliderChange()
    {
        if (slider.Value <= Least) order(Least);
        // The drag counts as finished a little before the slider's end.
        if (slider.Value >= Full) orderWhatCanBePaid();
    }

    /// <summary>
    /// Sets the slider to as many soldiers as the camps can take and the player can pay for. Places or time sand may become
    /// available a little later, so this is repeated every second until the player can train some.
    /// </summary>
    private void orderWhatCanBePaid()
    {
        nextOrder = Stage.Clock.Seconds + 1;
        for (var share = 1f; share > 0; share -= 0.05f)
        {
            order(share);
            ctlTrainItem.ctlTrainUI.updateUI();
            if (ctlTrainItem.ctlTrainUI.canTrain) return;
        }
    }

    private void order(float share)
    {
        sliderLink.Value = share;
        ctlTrainItem.OnSliderChange();
    }
}

/// <summary>Points at something in a list, and keeps the list scrolled to its top.</summary>
public class CtlNotice18B : NoticePointer
{
    public override void OnFrame()
    {
        base.OnFrame();
        if (find()?.GetInParents<ScrollView>() is { } list) list.VerticalPosition = 1;
    }
}

/// <summary>Points at the waiting chest that opens soonest.</summary>
public class NoticeOfChest : NoticePointer
{
    [Scene("kingChestUI")] public CtlKingChestUI chests;

    protected override bool needsThing => true;

    protected override SceneObject find()
    {
        // A press on a chest that is already opening would cost gems.
        if (i.chests.Flag("openingChest")) return null;
        var soonest = 0;
        for (var chest = 1; chest < i.getOccupiedChestCount(); chest++)
            if (wait(chest) < wait(soonest)) soonest = chest;
        return chests.slotItemList[soonest].Object is var slot && canPress(slot) ? slot : null;

        int wait(int chest) => i.isChestReadyToActivate(chest) ? 0 : i.getChestPrepareTime(chest);
    }
}

/// <summary>Points at the button that closes the daily tasks. If the player can still claim a chest there, it points at the chest first.</summary>
public class NoticeOfDailyChest : NoticePointer
{
    [Scene("dailyTaskUI")] public CtlDailyTaskUI day;

    protected override SceneObject find() => day.claimableTask?.claimButton is { } chest && canPress(chest) ? chest : base.find();
}

/// <summary>A text that only players from China see.</summary>
public class CtlOtherNotice : GameBehaviour
{
    public override void OnEnabled()
    {
        if (i.d.db.Text("playerInfo", "nation") != "CN") Object.Active = false;
    }
}
