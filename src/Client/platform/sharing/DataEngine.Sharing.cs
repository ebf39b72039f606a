namespace Quorvel.Client;

/// <summary>
/// Once a day the player may show his city to friends. He is rewarded for saving
/// its picture, because the game can't see what he does with it.
/// </summary>
public partial class DataEngine
{
    private const int PostedImages = 10;

    public SocialManager sm;

    /// <summary>Which edition of the game this build is. An edition may have its own post for players to share.</summary>
    public string activeAppleInternalID = "";

    private XSONObject shareContent => d.db.At("gameSettings", "shareContent");

    /// <summary>Whether to offer sharing now. Each yes is logged for the statistics, so call this only after a change, not in every frame.</summary>
    public virtual bool nextShareAvailable()
    {
        if (disableShare)
        {
            xDebug.Log("share disabled");
            return false;
        }
        if (allowShareDebug) player.SetField("nextShareNotice", d.serverTime);
        var notice = allowDebug || player.Flag("notice", "n31Finished");
        if (shareContent is null || shareContent.Long("validUntil") < d.serverTime) return false;
        if (d.serverTime < player.Long("nextShareNotice") || !notice || !shareContent.HasField(preferLng) || r is not { globalStatus: true }) return false;
        analysisEvent("ShareNotified", "", "", 1);
        return true;
    }

    public virtual void startFBShare() => share("FB", "Facebook", sm.showFBEditor);
    public virtual void startFBMsgShare() => share("FBMsg", "", sm.showFBMsgEditor);
    public virtual void startTwitterShare() => share("Twitter", "Twitter", sm.showTwitterEditor);
    public virtual void startSinaWeiboShare() => share("SinaWeibo", "SinaWeibo", sm.showSinaWeiboEditor);
    public virtual void startWechatShare() => share("WeChat", "WeChat", sm.showWechatEditor);
    public virtual void startWeChatMomentsShare() => share("WeChatMoments", "WeChatMoments", sm.showWeChatMomentsEditor);
    public virtual void startQQShare() => share("QQ", "QQ", sm.showQQEditor);
    public virtual void startQZoneShare() => share("QZone", "QZone", sm.showQZoneEditor);

    public virtual void declineToShare()
    {
        analysisEvent("ShareProcess", "Decline", "", 1);
        player.SetField("nextShareNotice", d.serverTime + PlayersDay);
        syncLocalDB();
    }

    public virtual void prepareShareContent() => prepareShareContent("");

    /// <summary>Prepares the post. The game next offers sharing a day later, whether or not the player shares anything now.</summary>
    public virtual void prepareShareContent(string platform)
    {
        disablePositionDetect = true;
        player.SetField("nextShareNotice", d.serverTime + PlayersDay);
        syncLocalDB();
        var content = d.db["gameSettings"][activeAppleInternalID == "iosTolvar" ? "shareContentTolvar" : "shareContent"][preferLng];
        xDebug.Log("share content " + content.ToLogString());
        u.ProtraitMask?.Active = true;
        if (platform == "Facebook" && content.HasField("imgUrl") && content.Text("contentType") == "Image") postImageOnce(content);
        sm.setShareContent(content, platform);
        sharing = true;
    }

    /// <summary>Called whenever a share ends, before a successful one is rewarded.</summary>
    public virtual void shareCallback() => disablePositionDetect = sharing = false;

    public virtual void shareSuccessCallback()
    {
        disablePositionDetect = false;
        if (allowDebug) player.SetField("nextShareNotice", d.serverTime);
        var gems = shareContent.Int("gem");
        incGem(gems);
        u.toast(lng.getText("ShareRewardNotice").Replace("[1]", gems.ToString()), "green", 5);
        incVIPPoints(1);
        addChest("shareChest");
        analysisEvent("ShareSuccess", "", "", 1);
    }

    private void share(string label, string platform, Action showEditor)
    {
        analysisEvent("ShareProcess", "ShowEditor", label, 1);
        prepareShareContent(platform);
        showEditor();
    }

    /// <summary>
    /// Posts each of the server's pictures only once on Facebook. After that the
    /// post is text only, until the server sends a different picture.
    /// </summary>
    private void postImageOnce(XSONObject content)
    {
        var (image, posted) = (content.Text("imgUrl"), player["fbImageCache"]);
        if (image != "" && posted.list.Any(known => known.str == image)) content.Set(("contentType", "Text"), ("imgUrl", ""));
        else if (image != "") posted.Add(image);
        while (posted.Count > PostedImages) posted.RemoveElement(0);
    }
}
