/*
 * Copies the player's resources into the main display. ShowResources compares each amount with the
 * one kept from the last call and rewrites the text if Changed reports a difference, while the
 * fills are set on every call; ShowBoosts switches the two policy signs separately.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The five counters. A number is written only when it has changed.</summary>
public partial class CtlNormal
{
    [Scene("moneyNumber")] public Text moneyText;
    [Scene("materialNumber")] public Text materialText;
    [Scene("timesandNumber")] public Text timesandText;
    [Scene("civilizationNumber")] public Text civilizationText;
    [Scene("gemNumber")] public Text gemText;

    [Scene("moneyBG")] public Image moneyProcess;
    [Scene("materialBG")] public Image materialProcess;
    [Scene("timesandBG")] public Image timesandProcess;
    [Scene("civilizationBG")] public Image civilizationProcess;

    /// <summary>Shown while the council's policy helps.</summary>
    [Scene] public SceneObject moneyBoost, materialBoost;

    /// <summary>
    /// The amounts last shown. They start at -1 so that the first call writes a text even for an
    /// amount of 0.
    /// </summary>
    private long money = -1, material = -1, timesand = -1, civilization = -1, gem = -1;

    private void ShowResources()
    {
        var player = i.d.db["playerInfo"];
        if (Changed(ref money, player.Long("money", "curPoints"))) moneyText.Value = u.getCurrentMoney();
        if (Changed(ref material, player.Long("material", "curPoints"))) materialText.Value = u.getCurrentMaterial();
        if (Changed(ref timesand, player.Long("timeSand", "curPoints"))) timesandText.Value = u.getCurrentTimesand();
        if (Changed(ref civilization, player.Long("civilizationRes", "curPoints"))) civilizationText.Value = u.getCurrentCivilizationRes();
        if (Changed(ref gem, player.Long("gem"))) gemText.Value = u.getCurrentGem();
        // Not tied to the checks above: an unchanged amount doesn't prove that its percentage is
        // unchanged.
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

    /// <summary>
    /// Stores the new amount as it compares, so the caller has to write the text when this returns
    /// true. Going from 100 to 120 gives true once, then false until the amount moves again.
    /// </summary>
    private static bool Changed(ref long shown, long now)
    {
        if (shown == now) return false;
        shown = now;
        return true;
    }
}
