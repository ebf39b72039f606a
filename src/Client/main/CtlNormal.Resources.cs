using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The five counters. A number is written only when it has changed.</summary>
public partial class CtlNormal
{
    /// <summary>More than a building brings at once: the resource's sign jumps for joy.</summary>
    private const long NotableGain = 1000;

    [Scene("moneyNumber")] public Text moneyText;
    [Scene("materialNumber")] public Text materialText;
    [Scene("timesandNumber")] public Text timesandText;
    [Scene("civilizationNumber")] public Text civilizationText;
    [Scene("gemNumber")] public Text gemText;

    [Scene("moneyBG")] public Image moneyProcess;
    [Scene("materialBG")] public Image materialProcess;
    [Scene("timesandBG")] public Image timesandProcess;
    [Scene("civilizationBG")] public Image civilizationProcess;

    [Scene] public Animator moneyIcon, materialIcon, timesandIcon, civilizationIcon;

    /// <summary>Shown while the council's policy helps.</summary>
    [Scene] public SceneObject moneyBoost, materialBoost;

    private long money = -1, material = -1, timesand = -1, civilization = -1, gem = -1;

    private void ShowResources()
    {
        var player = i.d.db["playerInfo"];
        if (Changed(ref money, player.Long("money", "curPoints"), moneyIcon)) moneyText.Value = u.getCurrentMoney();
        if (Changed(ref material, player.Long("material", "curPoints"), materialIcon)) materialText.Value = u.getCurrentMaterial();
        if (Changed(ref timesand, player.Long("timeSand", "curPoints"), timesandIcon)) timesandText.Value = u.getCurrentTimesand();
        if (Changed(ref civilization, player.Long("civilizationRes", "curPoints"), civilizationIcon)) civilizationText.Value = u.getCurrentCivilizationRes();
        if (Changed(ref gem, player.Long("gem"))) gemText.Value = u.getCurrentGem();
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

    private static bool Changed(ref long shown, long now, Animator sign = null)
    {
        if (shown == now) return false;
        if (shown >= 0 && now - shown >= NotableGain) sign?.Play("Gained");
        shown = now;
        return true;
    }
}
