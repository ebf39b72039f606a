using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The tutorial. While it is shown, the city stands still and sends nothing to the server.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject tutorialUI, noticeUI;
    [Scene("noticeUI")] public CtlNoticeUI ctlNoticeUI;

    public virtual void initTutorial()
    {
        var player = i.d.db["playerInfo"];
        if (!player.HasField("tutorialFinished")) player.SetField("tutorialFinished", false);
        if (player["tutorialFinished"].b)
        {
            noticeUI?.Active = true;
            return;
        }
        i.enableRUpdate = i.enableAUpdate = i.enableFrameUpdate = i.enableHeartbeat = false;
        xDebug.Log(" 初始化教程");
        tutorialUI?.Active = true;
    }

    public virtual void finishTutorial()
    {
        i.enableRUpdate = i.enableAUpdate = i.enableFrameUpdate = i.enableHeartbeat = true;
        tutorialUI?.Active = false;
        // The tutorial has already greeted the player.
        Stage.Screens.Find("mainUI/welcome")?.Destroy();
        noticeUI?.Active = true;
    }
}
