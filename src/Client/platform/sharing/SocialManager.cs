/*
 * Carries a share from the server's suggestion to its result. setShareContent turns the suggestion
 * into content, a show method hands that to ShareService, and ShareService reports the end to
 * OnShareResultHandler, which runs the two handlers given to setShareCallback. OnEnabled has to
 * run before a show method, because it sets ssdk. Call setShareContent before each share too, or
 * the editor gets the previous post.
 */
namespace Quorvel.Client;

/// <summary>Builds a post from the server's suggestion, opens the editor for it, and tells the game state whether the player has shared it.</summary>
public class SocialManager : GameBehaviour
{
    public delegate void EHandler();

    /// <summary>The post that the player can share now.</summary>
    public ShareContent content;

    public ShareService ssdk;

    /// <summary>Called after a successful share.</summary>
    public EHandler engineHandler;

    /// <summary>Called whenever a share ends, before <see cref="engineHandler"/>.</summary>
    public EHandler shareHandler;

    /// <summary>
    /// The order matters: last() lets a later name win over an earlier one, whatever platform the
    /// post is for.
    /// </summary>
    private static readonly string[] texts = ["text", "androidText", "iosText", "sinaText", "facebookText", "qqText"], links = ["url", "androidUrl"];

    /// <summary>
    /// The handlers are assigned, not added, so enabling this object again doesn't make one share
    /// report its end twice.
    /// </summary>
    public override void OnEnabled()
    {
        ssdk = Get<ShareService>();
        (ssdk.authHandler, ssdk.shareHandler, ssdk.getUserInfoHandler) = (OnAuthResultHandler, OnShareResultHandler, OnGetUserInfoResultHandler);
        (ssdk.getFriendsHandler, ssdk.followFriendHandler, ssdk.allowSSO) = (OnGetFriendsResultHandler, OnFollowFriendResultHandler, true);
    }

    /// <summary>
    /// Replaces both handlers. The success handler is the first parameter, although it is the
    /// second to run.
    /// </summary>
    public virtual void setShareCallback(EHandler successHandler, EHandler shHandler)
    {
        (engineHandler, shareHandler) = (successHandler, shHandler);
        xDebug.Log("SocialManager is ready");
    }

    /// <summary>Builds a new post, without anything from an earlier one.</summary>
    public virtual void setShareContent(XSONObject sContent, string plat)
    {
        var text = last(texts);
        // A field whose names hold no text stays null, which ShareContent.ToString relies on to
        // fall back from text to title.
        content = new ShareContent
        {
            title = last("title"), text = text, imageUrl = last("imgUrl"), titleUrl = last("titleUrl"), site = last("site"), siteUrl = last("siteUrl"),
            url = last(links), comment = last("comment"),
            kind = sContent.Text("contentType") switch
            {
                "Image" => ShareKind.Image,
                "Webpage" => ShareKind.Webpage,
                "Text" => ShareKind.Text,
                "Video" => ShareKind.Video,
                "App" => ShareKind.App,
                _ => ShareKind.Auto,
            },
        };
        xDebug.Log("share platform : " + plat);
        // This is the same object, not a copy, so a change to one shows in the other, and
        // following facebook repeatedly never ends.
        if (plat == "Facebook") content.facebook = content;
        if (plat != "WeChatMoments") return;
        // Without a text the title stays as it is. With title "A" and text "B", both become "B".
        content.title = text ?? content.title;
        xDebug.Log("title is the text");

        // Returns the filtered value of the last name that has one, or null if none has. For
        // links, url "a" and androidUrl "b" give "b"; if androidUrl is empty, the result is "a".
        string last(params ReadOnlySpan<string> names)
        {
            string found = null;
            foreach (var name in names)
                if (sContent.Text(name) is { Length: > 0 } value) found = filter(value);
            return found;
        }
    }

    /// <summary>The server's tables write a line break as "++".</summary>
    public virtual string filter(string str) => str.Replace("++", "\n");

    public virtual void showShareUI() => ssdk.showPlatformList(content, 100, 100);

    public virtual void showFBEditor()
    {
        // Only logs: the editor still opens, because showEditor replaces a null post with an empty
        // one.
        if (content is null) xDebug.LogError("share content is null");
        ssdk.showEditor(SharePlatform.Facebook, content);
    }

    public virtual void showFBMsgEditor() => ssdk.showEditor(SharePlatform.FacebookMessenger, content);
    public virtual void showTwitterEditor() => ssdk.showEditor(SharePlatform.Twitter, content);
    public virtual void showSinaWeiboEditor() => ssdk.showEditor(SharePlatform.SinaWeibo, content);
    public virtual void showWechatEditor() => ssdk.showEditor(SharePlatform.WeChat, content);
    public virtual void showWeChatMomentsEditor() => ssdk.showEditor(SharePlatform.WeChatMoments, content);
    public virtual void showQQEditor() => ssdk.showEditor(SharePlatform.QQ, content);
    public virtual void showQZoneEditor() => ssdk.showEditor(SharePlatform.QZone, content);

    /// <summary>Handles the end of a log-in to a social network. If the log-in succeeded, the share goes on, and its end is reported later.</summary>
    public virtual void OnAuthResultHandler(int reqID, ShareState state, SharePlatform type, BSONObject result)
    {
        if (state == ShareState.Success) xDebug.Log("authorize success !Platform :" + type);
        // Only a canceled or failed log-in ends the share here, so shareHandler must not run for
        // the other states.
        if (state is not (ShareState.Cancel or ShareState.Failure)) return;
        shareHandler?.Invoke();
        xDebug.Log("authorization : " + state);
        note(state, result, "");
    }

    /// <summary>
    /// Has no guard against a second call. It relies on ShareService.end, which reports each share
    /// once, so that engineHandler can't run twice for it.
    /// </summary>
    public virtual void OnShareResultHandler(int reqID, ShareState state, SharePlatform type, BSONObject result)
    {
        xDebug.Log("OnShareResultHandler");
        shareHandler?.Invoke();
        note(state, result, "share successfully - share result :");
        if (state == ShareState.Success) engineHandler?.Invoke();
    }

    public virtual void OnGetUserInfoResultHandler(int reqID, ShareState state, SharePlatform type, BSONObject result) => note(state, result, "get user info result :");

    public virtual void OnGetFriendsResultHandler(int reqID, ShareState state, SharePlatform type, BSONObject result) => note(state, result, "get friend list result :");

    public virtual void OnFollowFriendResultHandler(int reqID, ShareState state, SharePlatform type, BSONObject result)
    {
        if (state == ShareState.Success) xDebug.Log("Follow friend successfully !");
        else note(state, result, "");
    }

    /// <summary>
    /// Only writes to the log. The result may be null, as it is for a canceled share, and Begin
    /// logs nothing.
    /// </summary>
    private static void note(ShareState state, BSONObject result, string success)
    {
        if (state == ShareState.Success) xDebug.Log(success + result);
        else if (state == ShareState.Failure) xDebug.Log($"fail! throwable stack = {result?["stack"]?.str}; error msg = {result?["msg"]?.str}");
        else if (state == ShareState.Cancel) xDebug.Log("cancel !");
    }
}
