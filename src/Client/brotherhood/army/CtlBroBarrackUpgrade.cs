/*
 * Fills the upgrade page of the barracks and orders the upgrade. updateUI takes one of two paths:
 * at the highest level it hides the requirements and the button, and otherwise it shows levels,
 * costs and gains and enables the button only for a president whose brotherhood meets all three
 * requirements. doUpgrade hands the order to the data engine and sets u.waiting, which
 * brotherhoodBarrackUpgradeCallback clears when the reply comes.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the next level of the barracks requires and improves. Only the leader can upgrade them.</summary>
public class CtlBroBarrackUpgrade : BrotherhoodView
{
    [Scene] public Image buildingIcon;
    [Scene] public Text buildingName, buildingLv, buildingNextLv, upgradeNotice;
    [Scene] public SceneObject levelArrow, upgradeButton, nextLevel, upgradedFully;
    [Scene] public Requirement materialNeeded, timeSandNeeded, brotherhoodLvNeeded;
    [Scene] public List<CtlBuildingGain> gains;
    [Scene] public ReasonSign upgradeReason;

    public override void updateUI()
    {
        if (!hasNews) return;
        buildingIcon.Sprite = u.getBrotherhoodIconImage();
        buildingName.Value = i.lng.getText("BroBarrack");
        var (finished, president) = (u.isBroBarrackMaxLv(), i.isPresident());
        buildingLv.Object.Active = buildingNextLv.Object.Active = levelArrow.Active = !finished;
        (nextLevel.Active, upgradedFully.Active) = (!finished, finished);
        // Called before the branch, because the rows must also be cleared at the highest level.
        showGains(finished);
        if (finished)
        {
            upgradeNotice.Value = u.getGreenText(i.lng.getText("BroBarrackMax"));
            materialNeeded.Show(u.getResourceIcon("material"), "- -", "", true);
            timeSandNeeded.Show(u.getResourceIcon("timeSand"), "- -", "", true);
            brotherhoodLvNeeded.Show(u.getBrotherhoodIconImage(), "- -", "", true);
            // At the highest level, nothing is required and the button has nothing to do.
            materialNeeded.Object.Active = timeSandNeeded.Object.Active = brotherhoodLvNeeded.Object.Active = upgradeButton.Active = false;
            disableUpgradeButton();
            upgradeReason.Say(null);
            return;
        }
        upgradeButton.Active = true;
        (buildingLv.Value, buildingNextLv.Value) = (u.getBroBarrackLv(), u.getBroBarrackNextLv());
        upgradeNotice.Value = u.getBroBarrackUpgradeNotice();
        // The single & is needed: && would stop at the first unmet requirement and leave the later
        // ones without their new values.
        var ready = materialNeeded.Show(u.getResourceIcon("material"), u.getBroBarrackUpgradeMaterial(), u.getBrotherhoodMaterialNumber(), u.getBroBarrackUpgradeMaterialCheck())
            & timeSandNeeded.Show(u.getResourceIcon("timeSand"), u.getBroBarrackUpgradeTimeSand(), u.getBrotherhoodTimeSandNumber(), u.getBroBarrackUpgradeTimeSandCheck())
            & brotherhoodLvNeeded.Show(u.getBrotherhoodIconImage(), u.getBroBarrackUpgradeBrotherhoodLv(), u.getBrotherhoodLv(), u.getBroBarrackUpgradeBrotherhoodLvCheck());
        if (ready && president) enableUpgradeButton();
        else disableUpgradeButton();
        // A member who isn't president is told that the leader decides, even if goods are missing
        // too. Null means that nothing stands in the way.
        upgradeReason.Say(!president ? i.lng.getText("BroLeaderDecides") : ready ? null : i.lng.getText("BroGiveMore"));
    }

    public virtual void enableUpgradeButton() => upgradeButton.Allow(true);
    public virtual void disableUpgradeButton() => upgradeButton.Allow(false);

    /// <summary>Upgrades the barracks if possible, and then waits for the server's answer.</summary>
    public virtual void doUpgrade()
    {
        // The level is compared because the engine raises it in the local record before the server
        // answers. If it stays the same, nothing was ordered, and waiting would have no reply to
        // end it.
        var before = i.getBroBarrackLv();
        i.upgradeBroBarrack();
        if (i.getBroBarrackLv() > before) u.waiting = true;
    }

    /// <summary>
    /// Shows what the next level brings: space for more soldiers and, for one type of soldiers, a better unit (such as pikemen after spearmen)
    /// with more attack and health.
    /// </summary>
    private void showGains(bool finished)
    {
        // Clears each row first, since the code below may fill only some of them.
        foreach (var gain in gains) gain.Show(null);
        if (finished) return;
        // Not null here, because finished is true exactly when there is no next level.
        var next = i.nextBroBarrack;
        var unit = next.Text("unlockUnit");
        var type = i.brotherhood.Text("Units", unit, "unitType");
        gains[0].Show(new Gain(i.lng.getText("Population"), u.getNumberText(i.getBroMaxPopulation()), u.getNumberText(next.Int("maxPopulation"))));
        // A level that unlocks no known unit brings only space, so the other rows stay empty.
        if (type == "") return;
        // The old name is left out if the type is still locked or if both names are equal.
        var (now, then) = (u.isBroUnitTypeUnlocked(type) ? u.getBroCurrentUnitShowNameByType(type) : "", u.getUnitShowNameByName(unit));
        gains[1].Show(new Gain(u.getUnitTypeShowName(type), now == then ? "" : now, then));
        show(gains[2], "atk");
        show(gains[3], "health");

        void show(CtlBuildingGain row, string stat)
        {
            // The new unit's stat is added to the type's present value, not put in its place: 40
            // now and 5 from the unit show as 40 and 45.
            var value = i.brotherhood.Int("units", type, stat);
            row.Show(new Gain(i.lng.getText(stat), u.getNumberText(value), u.getNumberText(value + i.d.db.Int("Units", unit, stat))));
        }
    }
}
