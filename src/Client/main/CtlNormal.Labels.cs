using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The names of the main buttons, and the countdowns: of a battle, of the council's election and of the city's shield.</summary>
public partial class CtlNormal
{
    [Scene("btnShopTitle")] public Text btnShopTitleText;
    [Scene("btnBattleTitle")] public Text btnBattleTitleText;
    [Scene("btnCouncilTitle")] public Text btnCouncilTitleText;
    [Scene("btnInventoryTitle")] public Text btnInventoryTitleText;
    [Scene("btnMissionTitle")] public Text btnMissionTitleText;
    [Scene("btnCasinoTitle")] public Text btnCasinoTitleText;
    [Scene("btnRankTitle")] public Text btnRankTitleText;
    [Scene("btnMsgTitle")] public Text btnMsgTitleText;
    [Scene("btnGuideTitle")] public Text btnGuideTitleText;
    [Scene("btnMajestyTitle")] public Text btnMajestyTitleText;
    [Scene("btnBindTitle")] public Text btnBindTitleText;
    [Scene("btnChatTitle")] public Text btnChatTitleText;

    /// <summary>The opacity of the shield's icon and countdown while no shield protects the city.</summary>
    private const float PaleAlpha = 0.6f;

    /// <summary>How long the honor from a battle stays hidden after the battle, so that the player first sees the message that says who won.</summary>
    private const float ReportSeconds = 1;

    [Scene] public SceneObject notInBattle, matchBattle, electionUI, shieldUI;
    [Scene("notInBattleTitle")] public Text notInBattleTitleText;
    [Scene("matchBattleProcess")] public Image matchBattleProcessImage;
    [Scene("matchBattleCountdown")] public Text matchBattleCountdownText;
    [Scene("councilElectionCountdown")] public Text councilElectionCountdownText;
    [Scene("shieldCountdown")] public Text shieldCountdownText;

    /// <summary>
    /// The crossed swords next to the battle's countdown. They drop into place when an army sets out, so that the player notices
    /// them, and pulse while it is away.
    /// </summary>
    [Scene("matchBattleSign")] public Animator swords;

    public bool isMatchBattling;

    /// <summary>Buttons that appear when the palace reaches a certain level, and then stay.</summary>
    [Scene("btnMajesty")] public SceneObject btnKingship;
    [Scene] public SceneObject btnCasino;

    /// <summary>For this many seconds after a window has closed, no new button appears: it could move the one that the player is about to press.</summary>
    private const float QuietSeconds = 1.5f;

    private double quietAt;

    private void ShowUnlockedButtons()
    {
        if (!u.canShowButtons) quietAt = Stage.Clock.Seconds + QuietSeconds;
        Unlock(btnKingship, "kingshipUnlockPalaceLv");
        Unlock(btnCasino, "casinoUnlockPalaceLv");
    }

    /// <summary>
    /// Shows the button of a part of the game that the player has unlocked. The other buttons move to make room for it, so this waits while a window
    /// covers them or the pointer is over one of them. The buttons that a player already had when his city opened appear at once, and without an
    /// animation.
    /// </summary>
    private void Unlock(SceneObject button, string part)
    {
        var isOpening = level < 0;
        if (button.Active || !isOpening && (Stage.Clock.Seconds < quietAt || Stage.Pointer.IsOver(button.Parent))) return;
        button.Active = i.isUnlocked(part);
        if (button.Active && !isOpening) button.Get<Animator>().Play("Gained");
    }

    private void ShowBattle()
    {
        var setsOut = !isMatchBattling;
        isMatchBattling = i.d.db.Flag("battles", "matchBattling");
        u.switchActiveWithSelfCheck(notInBattle, !isMatchBattling);
        u.switchActiveWithSelfCheck(matchBattle, isMatchBattling);
        u.switchActiveWithSelfCheck(electionUI, !isMatchBattling);
        u.switchActiveWithSelfCheck(shieldUI, !isMatchBattling);
        if (!isMatchBattling) return;
        honorOpensAt = Stage.Clock.Seconds + ReportSeconds;
        if (setsOut) swords.Play("SetsOut");
        else if (swords.State == "") swords.Play("Away");
        matchBattleProcessImage.Fill = u.getMatchBattlingProcess();
        u.showCountdown(matchBattleCountdownText, i.d.db.Long("battles", "matchBattlingUntil") - i.d.serverTime, u.getMatchBattlingCountdownText());
    }

    private void ShowCountdowns()
    {
        if (shownKey == QuickWar) guideTitleText.Value = warTitle;
        councilElectionCountdownText.Value = u.getCouncilElectionCountdown();
        var protection = i.d.db.Long("battles", "protectUntil") - i.d.serverTime;
        u.showCountdown(shieldCountdownText, protection, u.getShieldCountdown());
        var parts = shieldUI.Children;
        for (var at = 0; at < parts.Count; at++) parts[at].Get<Graphic>().Alpha = protection <= 0 ? PaleAlpha : 1;
    }
}
