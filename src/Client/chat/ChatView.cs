using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// A conversation: the latest lines of a channel, and the field in which the player writes. The newest line is in the first row, which is at
/// the bottom. The derived classes decide which channel is shown, and what it costs to write there.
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

    /// <summary>The player's text, as it was when he last left the field.</summary>
    public string msg = "";

    /// <summary>How many lines the player may still write in the current period of ten seconds.</summary>
    public int msgQuota = MostAtOnce;

    /// <summary>Seconds since the current period began.</summary>
    public float timer;

    /// <summary>The time at which a player who has written too much may write again. He has to wait until then even if a new period begins earlier.</summary>
    public long nextAvaiableTime;
    public bool nextAvaiableSet;

    public int currentMessageCount;

    private BSONObject newest;
    private long agesAt;
    private bool showsNewest, wasConnected;

    /// <summary>The lines of the channel, oldest first.</summary>
    internal abstract BSONObject messages { get; }

    protected bool isConnected => i.a is { isConnected: true };

    public override void OnEnabled()
    {
        wasConnected = isConnected;
        BeginAnew();
        ShowLink();
    }

    public override void OnFixedStep() => PassWindow((float)Clock.FixedLength);

    /// <summary>Shows new lines. Once a minute, updates the send button and the ages of the lines.</summary>
    public override void OnFrame()
    {
        var (said, minute) = (messages, i.d.serverTime / Minute);
        var (count, last) = (said?.Count ?? 0, said is { Count: > 0 } ? said[said.Count - 1] : null);
        if (count != currentMessageCount || !ReferenceEquals(last, newest))
        {
            var follows = showsNewest || last?["SenderID"]?.str == i.d.uuid;
            (currentMessageCount, newest, agesAt, showsNewest) = (count, last, minute, false);
            fillMessageList(said);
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

    /// <summary>Makes the next frame fill the list again and scroll to the newest line.</summary>
    protected void BeginAnew() => (currentMessageCount, showsNewest) = (-1, true);

    /// <summary>While the chat isn't connected, a sign over the send button says so.</summary>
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

    /// <summary>Shows that the channel is empty or, without a connection, that the chat is connecting. Shows neither if there are lines.</summary>
    private void ShowEmpty()
    {
        var isEmpty = messages is not { Count: > 0 };
        (noMessages.Active, connecting.Active) = (isEmpty && isConnected, isEmpty && !isConnected);
    }

    public virtual void OnEndEdit()
    {
        msg = u.censorInput(msgInputField.Value);
        if (msg.Length <= LongestText) return;
        msg = msg[..LongestText];
        msgInputField.Value = msg;
        u.toast(i.lng.getText("MsgMax100"), "red");
    }

    public abstract void sendMessage();

    /// <summary>Sends a line to the brotherhood. This costs nothing, but a player who writes too much at once has to wait.</summary>
    protected void sayToBrotherhood()
    {
        // Without a connection, the player is only warned. His line is kept, and sent when there is a connection again.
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

    /// <summary>Begins a new period when the current one is over. A player who has used up his lines must wait for a minute.</summary>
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

    /// <summary>Whether the chat is connected. If it isn't, the player is told so.</summary>
    protected bool CheckLink()
    {
        i.analysisEvent("ChatSendMsg", "", "", 1);
        if (!isConnected) u.toast(i.lng.getText("MsgServerNotAvailable"), "red");
        return isConnected;
    }

    /// <summary>
    /// Sends what the player has written, and empties the field, so that he can go on typing. Returns false if there is no text to send.
    /// Afterwards, the caller must save the player's data.
    /// </summary>
    /// <param name="isFree">Whether this is one of the day's free lines.</param>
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
