/*
 * Shows one row of the match screen's list. CtlArenaMatchUI.refreshTargets assigns targetUUID and
 * then calls updateUI, which fills the row from arenaMatchData or blanks it. Rows are reused for
 * other opponents, so both branches must set what the other one changes. Pressing attack only
 * hands the opponent to the battle screen; the price is taken later, in ArenaBattle.pay.
 */
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>One of the opponents whom the player may challenge in the arena, and what an attack costs now.</summary>
public class CtlArenaTarget : LiveView
{
    private static readonly SKColorF Taken = new(0.81f, 0.2f, 0.2f, 1), Empty = new(0.51f, 0.51f, 0.51f, 1);

    [Scene("leftBG")] public Image leftBGImage;
    [Scene("Rank")] public Text RankText;
    [Scene("Nation")] public Image NationImage;
    [Scene("NationName")] public Text NationNameText;
    [Scene("PlayerLv")] public Text PlayerLvText;
    [Scene("PlayerName")] public Text PlayerNameText;
    [Scene("BroIcon")] public Image BroIconImage;
    [Scene("BroName")] public Text BroNameText;
    [Scene("attackType")] public Image attackTypeImage;
    [Scene("attackCost")] public Text attackCostText;
    [Scene("attackCheck")] public Image attackCheckImage;
    [Scene] public SceneObject attackBtn;
    [Scene] public ReasonSign attackReason;

    /// <summary>The opponent's id; empty if this row has no opponent.</summary>
    public string targetUUID = "";

    public CtlArenaTarget() => period = 1;

    /// <summary>
    /// Looked up anew at each use, so the row follows arenaMatchData when a reply replaces it.
    /// </summary>
    private XSONObject opponent => targetUUID == "" ? null : i.arenaMatchData.At("matchData", targetUUID);

    public override void updateUI()
    {
        attackCheckImage.Object.Active = opponent is not null;
        if (opponent is not { } found)
        {
            emptyAttackInfo();
            leftBGImage.Color = Empty;
            foreach (var text in (ReadOnlySpan<Text>)[RankText, NationNameText, PlayerLvText, PlayerNameText, BroNameText]) text.Value = "- -";
            NationImage.SpriteName = BroIconImage.SpriteName = SpriteLibrary.None;
            return;
        }
        updateAttackInfo();
        leftBGImage.Color = Taken;
        RankText.Value = found.Int("arenaRank").ToString();
        (NationNameText.Value, NationImage.Sprite) = (u.getOppNationName("arena", targetUUID), u.getOppNationIcon("arena", targetUUID));
        (PlayerLvText.Value, PlayerNameText.Value) = (u.getOppLvText("arena", targetUUID), u.getOppNameText("arena", targetUUID));
        (BroIconImage.Sprite, BroNameText.Value) = (u.getOppBroIcon("arena", targetUUID), u.getOppBroName("arena", targetUUID));
        // Without a name there is no icon to show. This is set both ways, because the row's
        // previous opponent may have had none.
        BroIconImage.Object.Active = BroNameText.Value != "";
    }

    /// <summary>
    /// The price depends on the player's own attacks today, not on this opponent, so filled rows
    /// all show the same.
    /// </summary>
    public virtual void updateAttackInfo() => u.showArenaAttackCost(attackTypeImage, attackCostText, attackCheckImage, attackBtn, attackReason);

    public virtual void emptyAttackInfo()
    {
        attackTypeImage.Sprite = u.getResourceIcon("timeSand");
        attackCostText.Value = "- -";
        attackCheckImage.ShowMet(true);
        attackBtn.Allow(false);
        attackReason.Say(null);
    }

    public virtual void openAttackUI()
    {
        // An offer that is no longer valid ends here, before the battle screen's state is touched.
        if (!i.isOppCacheValid("arena", targetUUID))
        {
            u.toast(i.lng.getText("TimeoutRematch"), "red");
            return;
        }
        (u.ctlBattleUI.mode, u.ctlBattleUI.oppID) = ("arena", targetUUID);
        // Needs mode and oppID to be set first, since they tell the battle screen whom to show.
        u.ctlBattleUI.refreshOppInfo();
        u.setPopupUI(u.battleUI, "");
    }
}
