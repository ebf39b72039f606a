using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the search and the attack cost, and whether the player can pay.</summary>
public partial class CtlBattleUI
{
    [Scene] public Text staminaInfo;
    [Scene] public Image staminaProcess;
    [Scene] public SceneObject staminaReward, staminaHint, tsRefillButton, tsAttackButton, tsMatchButton;
    [Scene] public Image tsAttackIcon, tsAttackCheck, tsMatchIcon, tsMatchCheck;
    [Scene] public Text tsAttackNr, tsMatchNr;

    public virtual void updateTSBattleInfo()
    {
        maxedHonor.Active = mode == "normal";
        switch (mode)
        {
            case "normal":
                ShowStaminaPrice();
                tsMatchIcon.Sprite = u.getResourceIcon("timeSand");
                tsMatchNr.Value = u.getMatchTSText();
                tsMatchCheck.Sprite = u.getMatchTSChecksign();
                tsMatchButton.Allow(i.isMatchTSEnough());
                break;
            case "target":
                ShowStaminaPrice();
                break;
            case "arena":
                u.showArenaAttackCost(tsAttackIcon, tsAttackNr, tsAttackCheck, tsAttackButton);
                tsAttackButton.Active = true;
                tsRefillButton.Active = false;
                break;
        }
    }

    public virtual void updateStaminaUI()
    {
        u.showStamina(staminaInfo);
        staminaProcess.Fill = u.getStaminaPercent();
        staminaReward.Allow(i.isPvPRewardReady());
        staminaHint.Active = !i.isPvPRewardReady();
    }

    public virtual void refillStamina() => i.gemRequestBuyStamina();

    public virtual void claimPvPReward() => i.claimPvPRewards();

    /// <summary>Without enough stamina the attack makes way for more of it.</summary>
    private void ShowStaminaPrice()
    {
        var enough = i.isAttackStaminaEnough();
        tsAttackIcon.Sprite = u.getResourceIcon("stamina");
        tsAttackNr.Value = u.getAttackStaminaText();
        tsAttackCheck.Sprite = u.getAttackStaminaChecksign();
        if (enough) tsAttackButton.Allow(true);
        tsAttackButton.Active = enough;
        tsRefillButton.Active = !enough;
    }
}
