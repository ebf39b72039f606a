using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The counters of the resources. A number is written only when it has changed.</summary>
public partial class CtlNormal
{
    [Scene("moneyNumber")] public Text moneyText;
    [Scene("materialNumber")] public Text materialText;
    [Scene("timesandNumber")] public Text timesandText;
    [Scene("civilizationNumber")] public Text civilizationText;
    [Scene("gemNumber")] public Text gemText;

    [Scene("moneyNumber")] public Tally moneyTally;
    [Scene("materialNumber")] public Tally materialTally;
    [Scene("timesandNumber")] public Tally timesandTally;
    [Scene("civilizationNumber")] public Tally civilizationTally;
    [Scene("gemNumber")] public Tally gemTally;
    [Scene("gloryMedals")] public Tally honorTally;

    [Scene("moneyBG")] public Image moneyProcess;
    [Scene("materialBG")] public Image materialProcess;
    [Scene("timesandBG")] public Image timesandProcess;
    [Scene("civilizationBG")] public Image civilizationProcess;

    /// <summary>Arrows that are shown while a policy of the council raises the city's income.</summary>
    [Scene] public SceneObject moneyBoost, materialBoost;

    /// <summary>The counter of a resource; null if the main display has none for it.</summary>
    public virtual Tally getTally(string resource) => resource switch
    {
        "money" => moneyTally,
        "material" => materialTally,
        "timeSand" => timesandTally,
        "civilizationRes" => civilizationTally,
        "gem" => gemTally,
        "honor" => honorTally,
        _ => null,
    };

    private double honorOpensAt;

    /// <summary>
    /// Whether the player may see how much honor he has. The server changes his honor as soon as his army sets out, so during a battle the new
    /// number would reveal who wins.
    /// </summary>
    private bool honorIsOpen => Stage.Clock.Seconds >= honorOpensAt || honorStage < 0;

    private void ShowResources()
    {
        if (moneyTally.Follow(i.held("money"))) moneyText.Value = u.getCurrentMoney();
        if (materialTally.Follow(i.held("material"))) materialText.Value = u.getCurrentMaterial();
        if (timesandTally.Follow(i.held("timeSand"))) timesandText.Value = u.getCurrentTimesand();
        if (civilizationTally.Follow(i.held("civilizationRes"))) civilizationText.Value = u.getCurrentCivilizationRes();
        if (gemTally.Follow(i.d.db.Long("playerInfo", "gem"))) gemText.Value = u.getCurrentGem();
        if (honorIsOpen && honorTally.Follow(i.getPlayerHonor())) gloryMedalsText.Value = u.getGloryMedals();
        moneyProcess.Fill = u.getCurrentMoneyPercent();
        materialProcess.Fill = u.getCurrentMaterialPercent();
        timesandProcess.Fill = u.getCurrentTimesandPercent();
        civilizationProcess.Fill = u.getCurrentCivilizationResPercent();
    }

    private void ShowBoosts()
    {
        moneyBoost.Active = i.bm.isMoneyPolicyBuffValid();
        materialBoost.Active = i.bm.isMaterialPolicyBuffValid();
    }

    private static bool Changed(ref long shown, long now)
    {
        if (shown == now) return false;
        shown = now;
        return true;
    }
}
