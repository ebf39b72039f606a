using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Invites the player to share his city. There is a method for each network, but only one button, because they all open the same window.</summary>
public class CtlShareUI : GameBehaviour
{
    [Scene] public SceneObject infoLable;
    [Scene("infoLable")] public Text infomation;

    public override void OnEnabled()
    {
        infomation.Value = i.lng.getText("SharePromo");
        u.preparePhotograph();
    }

    public override void OnFrame()
    {
        if (i.r is { globalStatus: false }) Object.Active = false;
    }

    public virtual void facebook() => share(i.startFBShare);
    public virtual void fbMessenger() => share(i.startFBMsgShare);
    public virtual void twitter() => share(i.startTwitterShare);
    public virtual void weibo() => share(i.startSinaWeiboShare);
    public virtual void wechat() => share(i.startWechatShare);
    public virtual void pengyouquan() => share(i.startWeChatMomentsShare);
    public virtual void qq() => share(i.startQQShare);
    public virtual void qzone() => share(i.startQZoneShare);

    public virtual void cancel()
    {
        i.analysisEvent("declineToShare", "", "", 1);
        i.declineToShare();
        u.shareStartUI.Active = false;
    }

    private void share(Action start)
    {
        start();
        Object.Active = false;
    }
}
