using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>One type of soldiers. With a slider or an input field, the player chooses how many to train. The camps must have enough space for them.</summary>
public partial class CtlTrainItem : LiveView
{
    public string unitType;

    public CtlTrainUI ctlTrainUI => field ??= Object.GetInParents<CtlTrainUI>();

    [Scene] public Panel itemBG;
    [Scene("unitIcon")] public Image unitIconImage;
    [Scene("unitName")] public Text unitNameText;
    [Scene("resIcon")] public Image resIconImage;
    [Scene("resNumber")] public Text resNumberText;
    [Scene("timeSandIcon")] public Image timeSandIconImage;
    [Scene("timeSandNumber")] public Text timeSandNumberText;
    [Scene("populationIcon")] public Image populationIconImage;
    [Scene("populationNumber")] public Text populationNumberText;
    [Scene("ownCount")] public Text ownCountText;
    [Scene("trainCount")] public InputField trainCountInputField;
    [Scene("sliderItem")] public Slider slider;
    [Scene] public SceneObject[] stars;

    /// <summary>Covers the slider while the soldiers are locked.</summary>
    [Scene("lock")] public SceneObject padlock;

    /// <summary>What one soldier costs.</summary>
    [Scene] public SceneObject takes;

    /// <summary>What the type's soldiers are called in their first phase. While the type is locked, this is shown in place of the costs.</summary>
    [Scene] public Text awaited;

    protected virtual bool unlocked => u.isUnitTypeUnlocked(unitType);

    /// <summary>Whether the player may order soldiers here, and not only look at them.</summary>
    protected virtual bool mayOrder => true;

    /// <summary>How many places one soldier takes up in the camps.</summary>
    protected virtual int places => i.getCurrentUnitPopulationByType(unitType);

    protected virtual int shownStars => u.getShownStars(unitType);

    public override void OnEnabled()
    {
        updateStars(shownStars);
        base.OnEnabled();
        // The screen begins with an empty order.
        slider.SetSilently(0);
        Take(0);
    }

    public virtual void updateStars(int starCount) => stars.Show(starCount);

    public override void updateUI()
    {
        var (open, usable) = (unlocked, unlocked && mayOrder);
        var tint = open ? Pressable.Available : Pressable.Unavailable;
        itemBG.Alpha = open ? 1 : 0.4f;
        padlock.Active = awaited.Object.Active = !open;
        takes.Active = open;
        if (!open) awaited.Value = u.getFirstUnitTitle(unitType);
        slider.Alpha = trainCountInputField.Alpha = usable ? 1 : 0.4f;
        slider.Interactable = trainCountInputField.Interactable = usable;
        foreach (var icon in (ReadOnlySpan<Image>)[unitIconImage, resIconImage, timeSandIconImage, populationIconImage]) icon.Color = tint;
        describe(open);
        if (!open) resNumberText.Value = timeSandNumberText.Value = populationNumberText.Value = "0";
        ownCountText.Value = open ? u.getNumberText(ctlTrainUI.units.Long(unitType, "own")) : "0";
    }

    protected virtual void describe(bool open)
    {
        unitIconImage.Sprite = u.getCurrentUnitImageByType(unitType);
        unitNameText.Value = open ? u.getUnitTitle(unitType) : "<color=#D36D6DFF>" + u.getUnlockNotice(unitType) + "</color>";
        if (!open) return;
        resNumberText.Value = u.getCurrentUnitPriceByType(unitType);
        timeSandNumberText.Value = u.getCurrentUnitTimeSandByType(unitType);
        populationNumberText.Value = u.getCurrentUnitPopulationByType(unitType);
    }
}
