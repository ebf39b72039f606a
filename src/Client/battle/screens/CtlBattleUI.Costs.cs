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

    private long shownStamina;

    private long stamina => i.d.db.Long("playerInfo", "pvpData", "currentStamina");

    public virtual void updateTSBattleInfo()
    {
        var look = kind.look;
        maxedHonor.Active = look is { HonorLimit: true };
        if (look?.Price == BattlePrice.Stamina)
        {
            ShowStaminaPrice();
            if (look.Search) ShowSearchPrice();
        }
        else if (look?.Price == BattlePrice.Own)
        {
            kind.showPrice(tsAttackIcon, tsAttackNr, tsAttackCheck, tsAttackButton);
            tsAttackButton.Active = true;
            tsRefillButton.Active = false;
        }
    }

    public virtual void updateStaminaUI()
    {
        shownStamina = stamina;
        u.showStamina(staminaInfo);
        staminaProcess.Fill = u.getStaminaPercent();
        staminaReward.Allow(i.isPvPRewardReady());
        staminaHint.Active = !i.isPvPRewardReady();
    }

    public virtual void refillStamina() => i.gemRequestBuyStamina();

    /// <summary>
    /// Opens a chest that the player has earned by spending stamina. Its contents are shown in place of this window, which then comes back with the
    /// same opponent.
    /// </summary>
    public virtual void claimPvPReward()
    {
        i.claimPvPRewards();
        u.ctlRewardUI.ComeBackTo(u.battleUI);
    }

    private void ShowSearchPrice()
    {
        tsMatchIcon.Sprite = u.getResourceIcon("timeSand");
        tsMatchNr.Value = u.getMatchTSText();
        tsMatchCheck.Sprite = u.getMatchTSChecksign();
        tsMatchButton.Allow(i.isMatchTSEnough());
    }

    /// <summary>Shows what an attack costs. Without enough stamina, a button that buys more replaces the attack button.</summary>
    private void ShowStaminaPrice()
    {
        if (stamina != shownStamina) updateStaminaUI();
        var enough = i.isAttackStaminaEnough();
        tsAttackIcon.Sprite = u.getResourceIcon("stamina");
        tsAttackNr.Value = u.getAttackStaminaText();
        tsAttackCheck.Sprite = u.getAttackStaminaChecksign();
        if (enough) tsAttackButton.Allow(true);
        tsAttackButton.Active = enough;
        tsRefillButton.Active = !enough;
    }
}
