/*
 * Turns the look of the current kind of battle into shown and hidden panels. OnEnabled runs
 * ShowBarrack and then Arrange, and refreshOppInfo repeats both for each new opponent. Arrange
 * settles what follows from the kind, while updateTSBattleInfo fills in prices and decides between
 * attacking and buying stamina. View keeps one of the three stage panels active, and the search
 * code uses it too.
 */
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>Which parts of the screen each kind of battle shows.</summary>
public partial class CtlBattleUI
{
    private static readonly SKColorF RevengeRed = new(0.78f, 0.05f, 0.05f);

    [Scene] public Text battleTitle, notStartedTitle, matchingTitle, intelligenceTitle, lootTitle;
    [Scene] public SceneObject broWarNotice, notStartedUI, matchingUI, matchedUI, normalAttackUI, tsAttackUI, tsAttackPanel, tsMatchPanel, staminaUI;
    [Scene] public SceneObject councilBuffPanel;
    [Scene] public Text councilBuffNr;
    [Scene] public Image barrackIcon;
    [Scene] public SceneObject maxedHonor;
    [Scene] public Text barrackLv, maxHonorNotice;

    /// <summary>The window around the screen. The Enter key presses whichever attack button is shown.</summary>
    [Scene("popup")] public Dialog window;

    [Scene] public Text normalMatchButtonT, tsMatchButtonT, normalAttackButtonTitle, tsRefillButtonTitle;

    private void Arrange()
    {
        // A kind without a look leaves the screen as it was last arranged.
        if (kind.look is not { } look) return;
        battleTitle.Value = i.lng.getText(look.Title);
        battleTitle.Color = look.Angry ? RevengeRed : Pressable.Available;
        broWarNotice.Active = look.FreeNotice;
        staminaUI.Active = look.Price == BattlePrice.Stamina;
        if (staminaUI.Active) updateStaminaUI();
        // With no opponent to show, the stage panel stays as it is, so a search in progress
        // remains visible.
        if (look.Opponent != OpponentLook.None) View(matchedUI);
        normalAttackUI.Active = look.Price == BattlePrice.Free;
        normalMatchButton.Active = look.Search;
        tsAttackUI.Active = look.Price is BattlePrice.Stamina or BattlePrice.Own;
        // Reads the state set for normalAttackUI above, so it must come after it. Any price other
        // than Free gives the Enter key to tsAttackButton.
        window.Accept = (normalAttackUI.Active ? normalAttackButton : tsAttackButton).Get<Button>();
        if (tsAttackUI.Active)
        {
            tsAttackPanel.Active = true;
            tsMatchPanel.Active = look.Search;
            // Only an own price hides the refill button here; for stamina, ShowStaminaPrice swaps
            // it with the attack button.
            if (look.Price == BattlePrice.Own) tsRefillButton.Active = false;
        }
        councilBuffPanel.Active = look.Council && i.bm.getWorldWarMatchBuff() > 0;
        if (councilBuffPanel.Active) councilBuffNr.Value = u.getCouncilWWMatchBuffDesc();
    }

    private void View(SceneObject shown)
    {
        foreach (var view in new[] { notStartedUI, matchingUI, matchedUI }) view.Active = view == shown;
    }

    /// <summary>Shows the level of the barracks and the highest honor that this level allows.</summary>
    private void ShowBarrack()
    {
        var level = i.d.db.Int("buildings", "barrackLv");
        barrackIcon.Sprite = u.getBuildingSprite("Barrack", level);
        barrackLv.Value = "Lv. " + level;
        // The setting's name ends in the level, so level 5 reads "maxHonor5".
        var highest = u.getNumberText(i.d.db.Long("gameSettings", "pvpControl", "maxHonor" + level));
        maxHonorNotice.Value = i.lng.getText("Max") + i.lng.getText("Honor") + " " + highest;
        maxHonorNotice.Instead = i.lng.getText("HighestHonor").Replace("[1]", highest);
    }
}
