using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Opens a window with a picture of the player's city and a text to post with it. The player posts them himself:
/// the game contacts no social network. Each share ends exactly once: it succeeds or is canceled.
/// </summary>
public class ShareService : GameBehaviour
{
    public delegate void Handler(int reqID, ShareState state, SharePlatform type, BSONObject result);

    [Scene] public SceneObject postUI;

    public Handler authHandler, shareHandler, getUserInfoHandler, getFriendsHandler, followFriendHandler;

    /// <summary>Whether a social network's own app may be opened. This has no effect, because the game contacts no social network.</summary>
    public bool allowSSO = true;

    /// <summary>The post in the editor.</summary>
    public ShareContent post;

    private SharePlatform platform;
    private int request;
    private bool open;

    public virtual void showEditor(SharePlatform type, ShareContent content)
    {
        postUI.Active = false;
        (platform, post, open) = (type, content ?? new ShareContent(), true);
        request++;
        postUI.Active = true;
    }

    /// <summary>Opens the same window for every social network. There is no list to choose one from, so x and y have no effect.</summary>
    public virtual void showPlatformList(ShareContent content, int x, int y) => showEditor(SharePlatform.Any, content);

    /// <summary>Ends the share. Only the first end counts.</summary>
    public virtual void end(ShareState state, BSONObject result)
    {
        if (!open) return;
        open = false;
        shareHandler?.Invoke(request, state, platform, result);
    }
}
