using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// A conversation: what was said last in a channel, and the field in which the player writes. The newest line is the first row, which is at the bottom.
/// Each chat defines for itself whose channel it is, and what writing there costs.
/// </summary>
public abstract class ChatView : GameBehaviour
{
    private const int LongestText = 100, MostAtOnce = 20;
    private const float WindowTime = 10;
    private const long PauseTime = Minute;

    [Scene("messageList")] public List<ChatItem> messageItemList;
    [Scene("messageScroll")] public ScrollView messageScroll;
    [Scene("msgInput")] public InputField msgInputField;
    [Scene] public SceneObject noMessages, connecting;
    [Scene] public ReasonSign sendReason;

    /// <summary>What the player has written, once he has left the field.</summary>
    public string msg = "";

    /// <summary>How many lines may still be written within the present span of time.</summary>
    public int msgQuota = MostAtOnce;

    /// <summary>Seconds since this span began.</summary>
    public float timer;

    /// <summary>A player who has written too much has to wait until then. A new span doesn't end that.</summary>
    public long nextAvaiableTime;
    public bool nextAvaiableSet;

    public int currentMessageCount;

    private BSONObject newest;
    private long agesAt;
    private bool showsNewest, wasConnected;

    /// <summary>What was said in the channel, oldest first.</summary>
    internal abstract BSONObject messages { get; }

    protected bool isConnected => i.a is { isConnected: true };

    public override void OnEnabled()
    {
        wasConnected = isConnected;
        BeginAnew();
        ShowLink();
    }

    public override void OnFixedStep() => PassWindow((float)Clock.FixedLength);

    /// <summary>Looks for new lines. The age of the old ones, and the price of the next one, are refreshed each minute.</summary>
    public override void OnFrame()
    {
        var (said, minute) = (messages, i.d.serverTime / Minute);
        var (count, last) = (said?.Count ?? 0, said is { Count: > 0 } ? said[said.Count - 1] : null);
        if (count != currentMessageCount || !ReferenceEquals(last, newest))
        {
            var isAtNewest = messageScroll.VerticalPosition < 0.01f || messageScroll.Content.Height <= messageScroll.Object.Height;
            var follows = showsNewest || isAtNewest || last?["SenderID"]?.str == i.d.uuid;
            (currentMessageCount, newest, agesAt, showsNewest) = (count, last, minute, false);
            fillMessageList(said);
            // Somebody who is reading older lines isn't torn away from them.
            if (follows && count > 0) messageScroll.ScrollTo(messageItemList[0].Object);
        }
        else if (minute != agesAt)
        {
            agesAt = minute;
            foreach (var item in messageItemList)
                if (item.Object.Active) item.manualUpdate();
            ShowLink();
        }
        if (wasConnected == isConnected) return;
        wasConnected = isConnected;
        ShowLink();
        ShowEmpty();
    }

    /// <summary>Switches to another conversation, from its newest line on.</summary>
    protected void BeginAnew() => (currentMessageCount, showsNewest) = (-1, true);

    /// <summary>Says on the button whether anybody can hear the player.</summary>
    protected virtual void ShowLink() => sendReason.Say(isConnected ? null : i.lng.getText("ChatConnecting"));

    public virtual void fillMessageList(BSONObject messageArray)
    {
        var at = (messageArray?.Count ?? 0) - 1;
        ShowEmpty();
        foreach (var item in messageItemList)
        {
            item.Object.Active = at >= 0;
            if (at < 0) continue;
            item.index = at--;
            item.manualUpdate();
        }
    }

    /// <summary>Without a link nobody knows whether anything has been said.</summary>
    private void ShowEmpty()
    {
        var isEmpty = messages is not { Count: > 0 };
        (noMessages.Active, connecting.Active) = (isEmpty && isConnected, isEmpty && !isConnected);
    }

    public virtual void OnEndEdit()
    {
        msg = u.censorInput(msgInputField.Value);
        if (msg.Length <= LongestText) return;
        // No character may be cut in two.
        msg = msg[..(char.IsHighSurrogate(msg[LongestText - 1]) ? LongestText - 1 : LongestText)];
        msgInputField.Value = msg;
        u.toast(i.lng.getText("MsgMax100"), "red");
    }

    public abstract void sendMessage();

    /// <summary>Costs nothing; whoever writes too much at once has to wait.</summary>
    protected void sayToBrotherhood()
    {
        // What is said without a link waits until there is one.
        CheckLink();
        if (i.d.serverTime < nextAvaiableTime || msg == "")
        {
            u.toast(i.lng.getText("MsgTooFast"), "red");
            return;
        }
        if (!Say("Brotherhood", i.getUBID())) return;
        msgQuota--;
        i.setDailyTaskNumber("task11", 1);
        i.syncLocalDB();
    }

    /// <summary>Counts the span in which only a number of lines may be written.</summary>
    private void PassWindow(float seconds)
    {
        if (timer > WindowTime)
        {
            (timer, nextAvaiableSet, msgQuota) = (0, false, MostAtOnce);
            return;
        }
        timer += seconds;
        if (msgQuota <= 0 && !nextAvaiableSet) (nextAvaiableSet, nextAvaiableTime) = (true, i.d.serverTime + PauseTime);
    }

    /// <summary>Tells a player who wants to write that nobody can hear him yet.</summary>
    protected bool CheckLink()
    {
        i.analysisEvent("ChatSendMsg", "", "", 1);
        if (!isConnected) u.toast(i.lng.getText("MsgServerNotAvailable"), "red");
        return isConnected;
    }

    /// <summary>Says what the player has written, and lets him write on. False when nothing of it may be said. The caller saves.</summary>
    /// <param name="isFree">The line counts as one of the day's free ones.</param>
    protected bool Say(string channel, string gid, bool isFree = false)
    {
        msg = u.censorInput(msg).Trim();
        if (msg == "") return false;
        i.a.addLine(Row.Of(("Type", "Cmd"), ("Cmd", "Pub"), ("GID", gid), ("Channel", channel), ("Content", msg)), isFree);
        msgInputField.Value = msg = "";
        Stage.Keyboard.Focus(msgInputField);
        return true;
    }
}
