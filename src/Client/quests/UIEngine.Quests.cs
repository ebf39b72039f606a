using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The quests' screens.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject missionUI, dailyTaskUI;
    [Scene("missionUI")] public CtlMissionUI ctlMissionUI;

    /// <summary>Its reward waits, and the guide goes on. The city's start tells it from a job of its own.</summary>
    internal void tellQuestDone(string key)
    {
        ctlNoticeSystem?.newTaskDone = true;
        if (ctlNoticeUI is not null) Stage.Post(() => ctlNoticeUI.finishErrand(key));
    }
}
