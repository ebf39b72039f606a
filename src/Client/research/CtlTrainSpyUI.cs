using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The screen for training spies: how many the player wants, what they cost, and what keeps him from getting them.</summary>
public class CtlTrainSpyUI : LiveView
{
    /// <summary>
    /// How many spies the player wants, and what they cost. The same two objects are used as long as the screen exists.
    /// </summary>
    public XSONObject trainData, trainCostData;

    /// <summary>The slider's position, from 0 to 1. At 1, the player wants a spy for each place in the spy house, even if some places are taken.</summary>
    public float cursor;

    public bool canTrain;

    private OnePress shrinking;

    [Scene("unitIcon")] public Image unitIconImage;
    [Scene("resIcon")] public Image resIconImage;
    [Scene("resNumber")] public Text resNumberText;
    [Scene("resCheckSign")] public Image resCheckSignImage;
    [Scene("timeSandIcon")] public Image timeSandIconImage;
    [Scene("timeSandNumber")] public Text timeSandNumberText;
    [Scene("timeSandCheckSign")] public Image timeSandCheckSignImage;
    [Scene("populationIcon")] public Image populationIconImage;
    [Scene("populationNumber")] public Text populationNumberText;
    [Scene("populationCheckSign")] public Image populationCheckSignImage;
    [Scene("trainCount")] public Text trainCountText;
    [Scene("btnTrainTitle")] public Text btnTrainTitleText;
    [Scene("trainingTitle")] public Text trainingTitleText;
    [Scene("btnFinishTitle")] public Text btnFinishTitleText;
    [Scene("marchTitle")] public Text marchTitleText;
    [Scene("sliderItem")] public Slider slider;
    [Scene] public SceneObject marchBtn;
    [Scene] public ReasonSign trainReason;
    [Scene] public Gauge spiesAtHome, spiesAway;

    public BlackSuite blackSuite => u.spyHouse;

    public override void OnEnabled()
    {
        trainData ??= XSONObject.obj.With(("spyAmount", 0), ("maxSpies", 0), ("trainSpies", 0));
        trainCostData ??= XSONObject.obj;
        base.OnEnabled();
    }

    /// <summary>If the player has chosen too many spies, this is how many he can pay for and has places for. Otherwise 0.</summary>
    internal long payable => canTrain ? 0 : Math.Clamp(free, 0, u.getEnough(trainData.Long("trainSpies"), "material", trainCostData));

    private int free => blackSuite?.freePlaces ?? 0;

    public virtual void OnSliderChange() => updateUI();

    /// <summary>
    /// Handles a press on the button. Returns true if the chosen spies should be trained. If the player has chosen too many, the press only
    /// reduces their number, and the second press of a double click buys nothing.
    /// </summary>
    internal bool takesOrder()
    {
        updateUI();
        if (payable is 0) return !shrinking.IsSecond(i);
        if (shrinking.Take(i)) slider.Value = (float)payable / trainData.Long("maxSpies");
        return false;
    }

    /// <summary>Called again and again, because the player's resources grow while he decides.</summary>
    public override void updateUI()
    {
        cursor = slider.Value;
        var most = blackSuite?.getMaxSpyNumber() ?? 0;
        trainData.Set(("maxSpies", most), ("trainSpies", Round.ToInt(most * cursor)));
        blackSuite?.getTrainCost(trainData, trainCostData);

        var cost = trainCostData;
        unitIconImage.Sprite = u.getSpyImage();
        trainCountText.Value = u.getNumberText(trainData.Long("trainSpies"));
        var payable = show("material", resIconImage, resNumberText, resCheckSignImage, cost.Text("totalResourceCostStr"), cost.Flag("resourceCheck"));
        payable &= show("timeSand", timeSandIconImage, timeSandNumberText, timeSandCheckSignImage, cost.Text("totalTimeSandCostStr"), cost.Flag("timeSandCheck"));
        payable &= show("population", populationIconImage, populationNumberText, populationCheckSignImage, cost.Text("totalPopulationCostStr"), cost.Flag("populationCheck"));
        canTrain = payable && trainData.Long("trainSpies") > 0;
        trainReason.Say(canTrain ? null : hindrance(trainData.Long("trainSpies")));

        spiesAtHome.Show(u.getResourceIcon("population"), u.getCurrentSpyPopulationDesc(), u.getCurrentSpyPopulationPercent());
        spiesAway.Object.Active = blackSuite?.isMarching() == true;
        if (spiesAway.Object.Active) spiesAway.Show(u.getSprite("btnSpyMarch"), u.getCountdownDenseText(blackSuite.getMarchCountdownTime()), u.getSpyMarchPercent());
        updateButton();
    }

    private string hindrance(long wanted) =>
        trainData.Int("maxSpies") == 0 ? i.lng.getText("SpiesLater")
        : free <= 0 ? i.lng.getText("SpiesFull")
        : wanted == 0 ? i.lng.getText("SpiesHowMany")
        : u.getEnoughText(payable);

    public virtual void updateButton() => marchBtn.Allow(blackSuite?.canMarch() == true);

    public virtual void startMarch() => u.startSpyMarch();

    private bool show(string resource, Image icon, Text number, Image sign, string amount, bool enough)
    {
        icon.Sprite = u.getResourceIcon(resource);
        // A house that is still being built has no prices, so nothing is marked as missing.
        var free = amount == "";
        CtlTrainUI.Show(number, sign, free ? "0" : amount, enough || free);
        return enough;
    }
}

/// <summary>Trains the spies that were chosen. The screen stays open, so that the player can send them from there.</summary>
public class BtnDoTrainSpy : GameBehaviour, IPointerDown
{
    [Scene("trainSpyUI")] public CtlTrainSpyUI ctlTrainSpyUI;

    public override void OnFrame() => Object.Allow(ctlTrainSpyUI.canTrain || ctlTrainSpyUI.payable > 0);

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        // takesOrder counts the player's resources again, because an earlier press may have spent them a moment ago.
        if (!ctlTrainSpyUI.takesOrder()) return;
        if (ctlTrainSpyUI.blackSuite?.train(ctlTrainSpyUI.trainCostData) != true)
        {
            u.toast(i.lng.getText("SpiesCantTrain"), "red");
            return;
        }
        // Without this, the same number of spies would still be chosen, and the screen might say that the player can't pay for them.
        ctlTrainSpyUI.slider.Value = 0;
        u.toast(i.lng.getText("SpiesReady"), "green");
        u.ctlAudio?.selFortress();
        i.getRandomRewards("trainSpy");
    }
}
