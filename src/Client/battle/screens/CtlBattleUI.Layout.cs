using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>What of the screen each kind of battle shows.</summary>
public partial class CtlBattleUI
{
    private enum Bonus { Kept, Hidden, Shown }

    private sealed record Layout(string Title, bool Stamina, bool Plain, bool Priced, bool Refill, bool Match, Bonus Bonus);

    private static readonly Dictionary<string, Layout> layouts = new()
    {
        ["normal"] = new("MatchBattle", Stamina: true, Plain: false, Priced: true, Refill: true, Match: true, Bonus.Shown),
        ["target"] = new("Revenge", Stamina: true, Plain: false, Priced: true, Refill: true, Match: false, Bonus.Shown),
        ["arena"] = new("Arena", Stamina: false, Plain: false, Priced: true, Refill: false, Match: false, Bonus.Shown),
        ["campaign"] = new("Campaign", Stamina: false, Plain: true, Priced: false, Refill: false, Match: true, Bonus.Hidden),
        ["broWar"] = new("BroWar", Stamina: false, Plain: true, Priced: false, Refill: false, Match: true, Bonus.Kept),
        ["worldWar"] = new("WorldWar", Stamina: false, Plain: false, Priced: false, Refill: false, Match: false, Bonus.Kept),
    };

    private static readonly SKColorF RevengeRed = new(0.78f, 0.05f, 0.05f);

    [Scene] public Text battleTitle, notStartedTitle, matchingTitle, intelligenceTitle;
    [Scene] public SceneObject broWarNotice, notStartedUI, matchingUI, matchedUI, normalAttackUI, tsAttackUI, tsAttackPanel, tsMatchPanel, staminaUI;
    [Scene] public SceneObject councilBuffPanel;
    [Scene] public Text councilBuffNr;
    [Scene] public Image barrackIcon;
    [Scene] public SceneObject maxedHonor;
    [Scene] public Text barrackLv, maxHonorNotice;
    [Scene] public Text normalMatchButtonT, tsMatchButtonT, normalAttackButtonTitle, tsRefillButtonTitle;

    private void Arrange()
    {
        if (!layouts.TryGetValue(mode, out var layout)) return;
        battleTitle.Value = i.lng.getText(layout.Title);
        battleTitle.Color = mode == "target" ? RevengeRed : Pressable.Available;
        broWarNotice.Active = mode is "broWar" or "arena";
        staminaUI.Active = layout.Stamina;
        if (layout.Stamina) updateStaminaUI();
        if (mode != "worldWar") View(matchedUI);
        normalAttackUI.Active = layout.Plain;
        tsAttackUI.Active = layout.Priced;
        if (layout.Priced)
        {
            tsAttackPanel.Active = true;
            tsMatchPanel.Active = layout.Match;
            if (!layout.Refill) tsRefillButton.Active = false;
        }
        if (layout.Bonus == Bonus.Kept) return;
        councilBuffPanel.Active = layout.Bonus == Bonus.Shown && i.bm.getWorldWarMatchBuff() > 0;
        if (councilBuffPanel.Active) councilBuffNr.Value = u.getCouncilWWMatchBuffDesc();
    }

    private void View(SceneObject shown)
    {
        foreach (var view in new[] { notStartedUI, matchingUI, matchedUI }) view.Active = view == shown;
    }

    /// <summary>The barrack's level limits the honor that can be won.</summary>
    private void ShowBarrack()
    {
        var level = i.d.db.Int("buildings", "barrackLv");
        barrackIcon.Sprite = u.getBuildingSprite("Barrack", level);
        barrackLv.Value = "Lv. " + level;
        var highest = u.getNumberText(i.d.db.Long("gameSettings", "pvpControl", "maxHonor" + level));
        maxHonorNotice.Value = i.lng.getText("Max") + i.lng.getText("Honor") + " " + highest;
        maxHonorNotice.Instead = i.lng.getText("HighestHonor").Replace("[1]", highest);
    }
}
