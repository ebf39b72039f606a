using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What is always shown over the city: the player, the resources, the countdowns, and the main buttons.</summary>
public partial class CtlNormal : GameBehaviour
{
    private const float AnewTime = 10, SlowTime = 0.1f;

    /// <summary>Whether the city has been loaded, so that there is something to show.</summary>
    public bool allowUpdate;

    [Scene("playerName")] public Text playerNameText;
    [Scene("playerLv")] public Text playerLvText;
    [Scene] public Animator playerSign;
    [Scene("lvProcess")] public Image lvProcessImage;
    [Scene("nationIcon")] public Image nationIconImage;
    [Scene("nationAbbr")] public Text nationAbbrText;
    [Scene("vipLv")] public Text vipLvText;
    [Scene("vipProcess")] public Image vipProcessImage;
    [Scene("gloryMedals")] public Text gloryMedalsText;
    [Scene("honorStageIcon")] public Image honorStageIconImage;
    [Scene("honorStageTitle")] public Text honorStageTitleText;

    /// <summary>The two buttons that let guests register and choose a name.</summary>
    [Scene] public SceneObject bindContainer, guestName;

    /// <summary>Hidden while a building is being placed, because it could cover the building.</summary>
    [Scene] public SceneObject statusColumn;

    /// <summary>
    /// "timer" counts the seconds since the last update of the values that aren't updated in every frame. "timer2" counts the seconds since
    /// the translated texts were last rewritten.
    /// </summary>
    public float timer, timer2;

    private int level = -1;
    private long vip = -1, honorStage = -1, highestStage = -1, honorGroup = -1, second = -1;

    public virtual void initVar()
    {
        WriteAnew();
        (allowUpdate, timer) = (true, 0);
    }

    public override void OnFrame()
    {
        if (allowUpdate && u.initFinished) updateUI();
        // Rewrite the texts now and then, because the server may have sent newer translations.
        timer2 += Stage.Clock.TrueStep;
        if (timer2 <= AnewTime) return;
        timer2 = 0;
        WriteAnew();
    }

    /// <summary>Makes sure that translated texts are rewritten, even if their values haven't changed.</summary>
    private void WriteAnew()
    {
        honorGroup = second = -1;
        taskTitle = null;
        if (questKey is "" or Task.DailyReward) questKey = null;
        NameQuest();
    }

    public virtual void updateUI()
    {
        ShowUnlockedButtons();
        var isNameless = i.d.db.Flag("playerInfo", "isAuto");
        var isGuest = isNameless && !u.moveLock;
        u.switchActiveWithSelfCheck(bindContainer, isGuest);
        u.switchActiveWithSelfCheck(guestName, isGuest);
        if (u.moveLock) guideUI.Active = false;
        u.switchActiveWithSelfCheck(dailyRow, !u.moveLock);
        u.switchActiveWithSelfCheck(statusColumn, !u.moveLock);
        ShowResources();
        // In place of his name, a guest sees a button that says "Choose a name". While a building is being placed, plain text replaces the button.
        (playerNameText.Value, playerNameText.Instead) = (u.getPlayerName(), isGuest ? "" : isNameless ? i.lng.getText("ChooseName") : null);
        lvProcessImage.Fill = u.getCurrentLvPercent();
        nationIconImage.SpriteName = nationAbbrText.Value = u.getPlayerNation();
        ShowBattle();

        timer += Stage.Clock.TrueStep;
        if (timer < SlowTime) return;
        timer = 0;
        ShowLevel();
        // Next to the VIP sign, there is no space for the Arabic word for "Lv."
        if (Changed(ref vip, i.getVIPLevel())) (vipLvText.Value, vipLvText.Instead) = ("Lv. " + vip, i.lng.isArabic ? vip.ToString() : null);
        vipProcessImage.Fill = Math.Max(0, i.getVIPProcess());
        if (honorIsOpen) ShowHonorStage();
        if (honorIsOpen && Changed(ref honorGroup, u.getCurrentHonorGroupNr())) honorStageTitleText.Value = u.getCurrentHonorGroupTitle();
        ShowBoosts();
        if (Changed(ref second, i.d.serverTime / 1000))
        {
            ShowCountdowns();
            dailyNotice.Active = i.isDailyGainReady();
        }
        ShowGuide();
    }

    private void ShowLevel()
    {
        var now = u.getCurrentLvNumber();
        if (now == level) return;
        if (level >= 0 && now > level)
        {
            u.celebrate(i.lng.getText("PlayerLevelReached").Replace("[1]", now.ToString()), "btnKing", "success");
            playerSign.Play("Gained");
        }
        level = now;
        playerLvText.Value = "Lv. " + now;
    }

    /// <summary>Shows the player's stage of honor, and celebrates it if it is the highest that he has reached since the game started.</summary>
    private void ShowHonorStage()
    {
        var before = honorStage;
        if (!Changed(ref honorStage, u.getCurrentHonorStageNr())) return;
        honorStageIconImage.Sprite = u.getCurrentHonorStageIcon();
        if (before >= 0 && honorStage > highestStage)
            u.celebrate(i.lng.getText("NewHonorStage").Replace("[1]", u.getCurrentHonorStageTitle()), "Honor" + honorStage, "success");
        highestStage = Math.Max(highestStage, honorStage);
    }
}
