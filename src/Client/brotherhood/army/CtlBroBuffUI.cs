using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The bonuses that the brotherhood gives all its members.</summary>
public class CtlBroBuffUI : BrotherhoodView
{
    [Scene] public List<CtlBroBuffItem> buffs;

    private int ministry;

    /// <summary>Updates the bonuses when the brotherhood's record or the level of the player's foreign ministry has changed.</summary>
    public override void updateUI()
    {
        var level = i.d.db.Int("buildings", "foreignMinistryLv");
        if (!hasNews && ministry == level) return;
        ministry = level;
        foreach (var buff in buffs) buff.manualUpdate();
    }
}

/// <summary>A bonus for all members: what it does, and what its next level costs the brotherhood.</summary>
public class CtlBroBuffItem : GameBehaviour
{
    /// <summary>The bonus's key in the brotherhood's record, such as "1".</summary>
    public string index;

    [Scene] public Text buffName, buffDesc, buffBoost, buffLv, upgradeResNr, upgradeTimeSandNr, upgradeLvNr, buffCoverNotice;
    [Scene] public Image buffLvProcess, upgradeResIcon;
    [Scene] public SceneObject buffUpgradeUI, buffMaxUI, buffCoverUI, upgradeButton;

    private OnePress press;

    public override void OnEnabled() => updateOnce();

    public virtual void updateOnce()
    {
        buffName.Value = u.getBroBuffName(index);
        buffDesc.Value = u.getBroBuffDesc(index);
    }

    /// <summary>Covers the bonus while the player doesn't benefit from it, because the level of his foreign ministry is too low.</summary>
    public virtual void manualUpdate()
    {
        var needed = i.brotherhood.Int("memberBuff", index, "unlockForeignMinistryLv");
        buffCoverUI.Active = needed > i.d.db.Int("buildings", "foreignMinistryLv");
        if (buffCoverUI.Active) buffCoverNotice.Value = i.lng.getText("BroBuffUnlockHint").Replace("[1]", needed.ToString());
        updateInfo();
    }

    public virtual void updateInfo()
    {
        buffBoost.Value = u.getBroBuffBoost(index);
        buffLv.Value = u.getBroBuffLv(index);
        buffLvProcess.Fill = u.getBroBuffLvProcess(index);
        var (finished, covered) = (u.isBroBuffMaxLv(index), buffCoverUI.Active);
        buffMaxUI.Active = finished && !covered;
        buffUpgradeUI.Active = !finished && !covered;

        upgradeResIcon.Sprite = u.getBroBuffUpgradeResIcon(index);
        var ready = show(upgradeResNr, u.getBroBuffUpgradeResNr(index), i.getBroBuffUpgradeResCheck(index))
            & show(upgradeTimeSandNr, u.getBroBuffUpgradeTimeSandNr(index), i.getBroBuffUpgradeTimeSandCheck(index))
            & show(upgradeLvNr, u.getBroBuffUpgradeBroLv(index), i.getBroBuffUpgradeBroLvCheck(index))
            && i.isPresident() && buffUpgradeUI.Active;
        if (ready) enableUpgradeButton();
        else disableUpgradeButton();
        Object.Get<Panel>().ShowReady(ready);
        buffBoost.Alpha = covered ? 0.7f : 1;
    }

    public virtual void enableUpgradeButton() => allowUpgrade(true);
    public virtual void disableUpgradeButton() => allowUpgrade(false);

    /// <summary>Raises the bonus by one level. A double click must not also pay for the next level, which costs far more.</summary>
    public virtual void doUpgrade()
    {
        if (press.Take(i)) i.broUpgradeBuff(index);
    }

    private void allowUpgrade(bool allowed)
    {
        upgradeButton.Allow(allowed);
        upgradeButton.Active = allowed;
    }

    private bool show(Text number, string amount, bool met)
    {
        number.Value = amount;
        number.Instead = met ? null : u.getRedText(amount);
        return met;
    }
}
