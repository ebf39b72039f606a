using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The guide's banner, the quest that is suggested below it, and the mark that appears when a daily reward can be claimed.</summary>
public partial class CtlNormal
{
    [Scene] public SceneObject guideContainer, guideUI;
    [Scene("guideTitle")] public Text guideTitleText;
    [Scene] public Animator guideSign;
    [Scene("guideUI")] public BtnGuideDetails btnGuideDetails;
    [Scene] public SceneObject dailyRow, questHint, dailyNotice;
    [Scene("questHintTitle")] public Text questHintText;

    /// <summary>The guide asks for a battle long before the palace reaches this level.</summary>
    private const int PeacefulPalace = 3;

    public string taskKey, taskTitle;

    /// <summary>The suggested quest: "" if the player can't work on any, and null while he has one of the guide's tasks instead.</summary>
    public string questKey;

    /// <summary>The proposal that the banner shows.</summary>
    private string shownKey;

    private double nextLook;

    /// <summary>The kinds of quests that were suggested last.</summary>
    private readonly Queue<string> lately = new();

    private void ShowGuide()
    {
        // For a moment between two of the guide's tasks, only the daily reward is open. Meanwhile, the banner keeps showing the previous task.
        if (i.getAvaiableGuideTask() is var open && (open != Task.DailyReward || taskKey is null || i.isQuestFinished(Task.Guide[^1]))) taskKey = open;
        FinishFilledCamps();
        // A player who has come this far without a battle may not want to fight. So the banner no longer waits for that, and names what else he can do.
        if (taskKey is TrainSoldiers or GoToBattle && interlude is null && i.d.db.Int("buildings", "palaceLv") >= PeacefulPalace) taskKey = Task.DailyReward;
        DrawQuest();
        var next = proposal;
        btnGuideDetails.isNormalTask = next == "";
        if (next != shownKey && guideUI.ActiveInScene) guideSign.Play("Gained");
        if (next != shownKey || taskTitle is null) guideTitleText.Value = taskTitle = nameOf(next);
        shownKey = next;
        // The banner is hidden while a building is being placed.
        guideUI.Active = !u.moveLock;
        // The banner appears when the guide's first task opens. Before that, it would name the daily reward.
        guideContainer.Active = i.d.db.Int("tasks", Task.Guide[0], "assigned") == 1;
        questHint.Active = hasHint && next != questKey;
    }

    /// <summary>Completes the task of training soldiers when the camps are already full, because nobody can be trained then.</summary>
    private void FinishFilledCamps()
    {
        if (taskKey != TrainSoldiers || i.isQuestFinished(taskKey) || !i.hasArmy() || i.getCurrentPopulation() < i.getMaxPopulation()) return;
        i.finishTask(taskKey);
        u.ctlNoticeUI.finishErrand(taskKey);
    }

    /// <summary>
    /// Suggests a quest that the player can work on. While the guide has a task for him, nothing is suggested,
    /// except when he is only waiting for the palace to reach its next level.
    /// </summary>
    private void DrawQuest()
    {
        if (taskKey != Task.DailyReward && !isPalaceGrowing || !guideContainer.Active) questKey = null;
        else if (questKey is null || i.isQuestFinished(questKey) || !canStillBeDone())
        {
            const int Lately = 3;
            var before = KindOf(questKey);
            // The first suggestion while the palace grows is an attack with the army that the player has just trained.
            questKey = (before is null && isPalaceGrowing && i.hasHalfArmy ? open(MoreAttacks) : null) ?? i.getAvaiableQuestsNotice();
            // Prefers a kind of quest that wasn't suggested lately.
            for (var draw = 0; draw < 8 && lately.Contains(KindOf(questKey)); draw++) questKey = i.getAvaiableQuestsNotice();
            lately.Enqueue(KindOf(questKey));
            if (lately.Count > Lately) lately.Dequeue();
            NameQuest();
        }
    }

    private string KindOf(string quest) => quest is null or "" ? null : i.getQuestInfo(quest)?.Text("category");

    /// <summary>Whether the player can still work on the suggested quest. This is checked once a second.</summary>
    private bool canStillBeDone()
    {
        if (!hasHint || Stage.Clock.Seconds < nextLook) return true;
        nextLook = Stage.Clock.Seconds + 1;
        return new QuestTerms(i, questKey).canBeDone;
    }

    private void NameQuest() => questHintText.Value = questKey is null or "" ? "" : i.lng.getText(questKey + "Name");
}
