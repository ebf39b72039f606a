using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Shows news at the top of the screen, one item at a time: banners, which may cross the screen several times, and previews of new messages
/// in the world's chat. Banners take precedence. Both can be queued from any thread, but are shown by the main thread.
/// </summary>
public partial class BroadcastManager : TextTicker
{
    /// <summary>Whether the battles for capitals have been announced.</summary>
    public volatile bool capitalAdded;

    public int testIndex;

    public override void init(SceneObject scene)
    {
        base.init(scene);
        capitalAdded = false;
        CleanNotification();
        useStrip(u.bcToaster, u.bcToasterContainer, u.bcToasterText);
        (chatToaster, chatToasterNationImage) = (u.chatToaster, u.chatToasterNation.Get<Image>());
        (chatToasterPlayerText, chatToasterContentText) = (u.chatToasterPlayer.Get<Text>(), u.chatToasterContent.Get<Text>());
    }

    public virtual void testToast() => toast("测试测试测试测试测试测试测试测试测试测试", "test" + ++testIndex, 2);

    /// <summary>Call this once a frame.</summary>
    public virtual void update()
    {
        updateTicker();
        // Chat messages wait while the game shows messages of its own, while a battle is under way, and while the guide leads a newcomer.
        var isFree = u.toastMsg is not { isToasting: true } && !u.isMatchBattling() && !(u.ctlNormal is { taskKey: not null, isGuided: true });
        if (isToasting) (toaster.Active, covered) = (hasRoom, true);
        else if (isFree) updatePreview((float)Clock.FrameLength);
        chatToaster.Active = isPreviewing && !covered && isFree && hasRoom;
    }

    /// <summary>
    /// Whether the city is in full view: no window is open, no building shows its buttons, and no battle is under way. While a window is open, banners
    /// wait. Chat messages don't, so the player misses them.
    /// </summary>
    private bool hasRoom => u.canShowButtons && u.mainUI.ActiveInScene && !u.isMatchBattling();

    // For reminders that the operating system shows. This program doesn't use them, so these methods do nothing.
    public virtual void NotificationMessage(string message, long milliseconds, bool isRepeatDay)
    {
    }

    public virtual void NotificationMessage(string message, DateTime newDate, bool isRepeatDay)
    {
    }

    public virtual void CleanNotification()
    {
    }

    public virtual void addCapitalWarNotice(string message, long milliseconds)
    {
        if (!capitalAdded) NotificationMessage(message, milliseconds, false);
    }

    public virtual void endCapticalWarNotice() => capitalAdded = true;
}
