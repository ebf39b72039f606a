using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the guide proposes to do next.</summary>
public partial class CtlNormal
{
    [Scene] public SceneObject guideUI;
    [Scene("guideTitle")] public Text guideTitleText;
    [Scene] public Animator guideSign;
    [Scene("guideUI")] public BtnGuideDetails btnGuideDetails;

    public string taskKey, taskTitle;

    private void ShowGuide()
    {
        var next = i.getAvaiableGuideTask();
        if (next != taskKey && guideUI.ActiveInScene) guideSign.Play("Gained");
        if (next != taskKey || taskTitle is null) guideTitleText.Value = taskTitle = i.lng.getText(next + "Name");
        taskKey = next;
        btnGuideDetails.isNormalTask = false;
        // It waits while a building looks for its place, and the daily reward for its screen.
        guideUI.Active = !u.moveLock && (taskKey != DataEngine.DailyReward || u.dailyTaskUI is not null);
    }
}
