using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the guide proposes to do next, one of the quests to think of, and whether the day has something to give.</summary>
public partial class CtlNormal
{
    [Scene] public SceneObject guideContainer, guideUI;
    [Scene("guideTitle")] public Text guideTitleText;
    [Scene] public Animator guideSign;
    [Scene("guideUI")] public BtnGuideDetails btnGuideDetails;
    [Scene] public SceneObject dailyRow, questHint, dailyNotice;
    [Scene("questHintTitle")] public Text questHintText;

    public string taskKey, taskTitle;

    /// <summary>The quest that is hinted at, "" for none; null when one is to be drawn.</summary>
    public string questKey;

    /// <summary>What the banner names.</summary>
    private string shownKey;

    private bool hasHint => questKey is not (null or "" or Task.DailyReward);

    private void ShowGuide()
    {
        // Between two of the guide's tasks there is none for a moment: then the last one stays.
        if (i.getAvaiableGuideTask() is var open && (open != Task.DailyReward || taskKey is null || i.isQuestFinished(Task.Guide[^1]))) taskKey = open;
        DrawQuest();
        // Once the day's reward is claimed, the banner goes on with the quest that is hinted at.
        btnGuideDetails.isNormalTask = taskKey == Task.DailyReward && hasHint && !i.isDailyRewardReady();
        var next = btnGuideDetails.isNormalTask ? questKey : taskKey;
        if (next != shownKey && guideUI.ActiveInScene) guideSign.Play("Gained");
        if (next != shownKey || taskTitle is null) guideTitleText.Value = taskTitle = i.lng.getText(next + "Name");
        shownKey = next;
        // It waits while a building looks for its place.
        guideUI.Active = !u.moveLock;
        // Until its first task opens it would name the daily reward.
        guideContainer.Active = i.d.db.Int("tasks", Task.Guide[0], "assigned") == 1;
        questHint.Active = hasHint && !btnGuideDetails.isNormalTask;
    }

    /// <summary>As long as the guide leads, it has the word alone. Then a quest is hinted at until it is done.</summary>
    private void DrawQuest()
    {
        if (taskKey != Task.DailyReward || !guideContainer.Active) questKey = null;
        else if (questKey is null || i.isQuestFinished(questKey))
        {
            questKey = i.getAvaiableQuestsNotice();
            NameQuest();
        }
    }

    private void NameQuest() => questHintText.Value = questKey is null or "" ? "" : i.lng.getText(questKey + "Name");
}
