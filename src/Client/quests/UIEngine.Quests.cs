using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The quests' screens.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject missionUI, dailyTaskUI;
    [Scene("missionUI")] public CtlMissionUI ctlMissionUI;
}
