using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// What crosses the top of the screen, one at a time: banners, each a number of times, and a short look at each new message of the
/// world's chat. Banners take precedence. They may be queued from any thread; showing them belongs to the main thread.
/// </summary>
public partial class BroadcastManager : TextTicker
{
    /// <summary>The battles for capitals have been announced.</summary>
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
        // The chat waits while the game's own messages are shown. Nor does it cover a battle, or the words of the guide.
        var isFree = u.toastMsg is not { isToasting: true } && !u.isMatchBattling() && !(u.ctlNormal is { taskKey: not null, isGuided: true });
        if (isToasting) (toaster.Active, covered) = (hasRoom, true);
        else if (isFree) updatePreview((float)Clock.FrameLength);
        chatToaster.Active = isPreviewing && !covered && isFree && hasRoom;
    }

    /// <summary>The city is in full view: no window, no building's buttons and no battle. Until then a banner waits; what is said in the chat is missed.</summary>
    private bool hasRoom => u.canShowButtons && u.mainUI.ActiveInScene && !u.isMatchBattling();

    // These are the device's own reminders, which this program doesn't give.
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
