using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// What crosses the top of the screen, one at a time: banners, each so many times, and a short look at each new message of the
/// world's chat. Banners go first. They may be queued from any thread; showing them belongs to the main thread.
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

    /// <summary>Once a frame.</summary>
    public virtual void update()
    {
        updateTicker();
        // Where the game's own messages stand, the chat waits for them. Nobody misses a battle for it either, nor a word of the guide.
        var isFree = u.toastMsg is not { isToasting: true } && !u.isMatchBattling() && !(u.ctlNormal is { taskKey: not null, isGuided: true });
        if (isToasting) (toaster.Active, covered) = (hasRoom, true);
        else if (isFree) updatePreview((float)Clock.FrameLength);
        chatToaster.Active = isPreviewing && !covered && isFree && hasRoom;
    }

    /// <summary>The open city lies there, and neither a window, a building's buttons nor a battle that runs. Until then a banner waits; what is said in the chat passes.</summary>
    private bool hasRoom => u.canShowButtons && u.mainUI.ActiveInScene && !u.isMatchBattling();

    // The device's own reminders, which this program doesn't give.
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
