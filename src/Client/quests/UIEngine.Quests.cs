using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The quests' screens.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject missionUI, dailyTaskUI;
    [Scene("missionUI")] public CtlMissionUI ctlMissionUI;

    /// <summary>The quest's reward waits, and the guide goes on. While the city starts, this is called from another thread.</summary>
    internal void tellQuestDone(string key)
    {
        ctlNoticeSystem?.newTaskDone = true;
        if (ctlNoticeUI is not null) Stage.Post(() => ctlNoticeUI.finishErrand(key));
    }
}
