using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The quests' screens.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject missionUI, dailyTaskUI;
    [Scene("missionUI")] public CtlMissionUI ctlMissionUI;

    /// <summary>
    /// Puts a mark on the button for quests, because a reward is waiting there, and lets the guide go on. While the city is being loaded, a background
    /// thread calls this.
    /// </summary>
    internal void tellQuestDone(string key)
    {
        ctlNoticeSystem?.newTaskDone = true;
        if (ctlNoticeUI is not null) Stage.Post(() => ctlNoticeUI.finishErrand(key));
    }
}
