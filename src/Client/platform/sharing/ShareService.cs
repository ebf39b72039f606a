using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Gives the player what he needs to share his city himself: a window with its picture and the post. The
/// game itself contacts no network. Each share ends once, with a success or a cancel.
/// </summary>
public class ShareService : GameBehaviour
{
    public delegate void Handler(int reqID, ShareState state, SharePlatform type, BSONObject result);

    [Scene] public SceneObject postUI;

    public Handler authHandler, shareHandler, getUserInfoHandler, getFriendsHandler, followFriendHandler;

    /// <summary>Whether a network's own program may be opened. This has no effect, because the game contacts no network.</summary>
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

    /// <summary>Opens the same window for all networks. The position of the list has no effect.</summary>
    public virtual void showPlatformList(ShareContent content, int x, int y) => showEditor(SharePlatform.Any, content);

    /// <summary>Ends the share. Only the first end counts.</summary>
    public virtual void end(ShareState state, BSONObject result)
    {
        if (!open) return;
        open = false;
        shareHandler?.Invoke(request, state, platform, result);
    }
}
