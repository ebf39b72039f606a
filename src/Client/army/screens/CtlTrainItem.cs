using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>One type of soldiers. The player slides or types how many he wants, as far as the camps have room.</summary>
public partial class CtlTrainItem : LiveView
{
    public string unitType;

    [Scene("trainUI")] public CtlTrainUI ctlTrainUI;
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

    /// <summary>Hangs over the slider of soldiers that are still to be unlocked.</summary>
    [Scene("lock")] public SceneObject padlock;

    private bool unlocked => u.isUnitTypeUnlocked(unitType);

    public override void OnEnabled()
    {
        updateStars(u.getShownStars(unitType));
        base.OnEnabled();
        // The screen begins with an empty order.
        slider.SetSilently(0);
        Take(0);
    }

    public virtual void updateStars(int starCount) => stars.Show(starCount);

    public override void updateUI()
    {
        var open = unlocked;
        var tint = open ? Pressable.Available : Pressable.Unavailable;
        itemBG.Alpha = open ? 1 : 0.4f;
        padlock.Active = !open;
        slider.Alpha = trainCountInputField.Alpha = open ? 1 : 0.4f;
        slider.Interactable = trainCountInputField.Interactable = open;
        foreach (var icon in (ReadOnlySpan<Image>)[unitIconImage, resIconImage, timeSandIconImage, populationIconImage]) icon.Color = tint;
        unitIconImage.Sprite = u.getCurrentUnitImageByType(unitType);
        unitNameText.Value = open ? u.getUnitTitle(unitType) : "<color=#D36D6DFF>" + u.getUnlockNotice(unitType) + "</color>";
        resNumberText.Value = open ? u.getCurrentUnitPriceByType(unitType) : "0";
        timeSandNumberText.Value = open ? u.getCurrentUnitTimeSandByType(unitType) : "0";
        populationNumberText.Value = open ? u.getCurrentUnitPopulationByType(unitType) : "0";
        ownCountText.Value = open ? u.getNumberText(ctlTrainUI.units.Long(unitType, "own")) : "0";
    }
}
