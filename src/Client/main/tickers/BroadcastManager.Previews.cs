using Quorvel.Engine;

namespace Quorvel.Client;

public partial class BroadcastManager
{
    /// <summary>Chat messages that wait, the shown one first.</summary>
    public Queue<BSONObject> chatPreviewQueue = [];

    /// <summary>When more than this wait, the oldest are dropped: where the world talks faster than this can show, it stays with what is being said now.</summary>
    private const int MostPreviews = 4;

    public bool isPreviewing;

    /// <summary>A banner has come over the present message, which stays away for the rest of its time.</summary>
    private bool covered;

    /// <summary>How many seconds, not counting banners, the present message has been shown, and how many it is to be shown.</summary>
    public float chatTimer, chatTimerMax = 2.5f;

    public SceneObject chatToaster;
    public Image chatToasterNationImage;
    public Text chatToasterPlayerText, chatToasterContentText;

    /// <summary>Callable from any thread.</summary>
    public virtual void pushPreview(BSONObject chat)
    {
        lock (gate) chatPreviewQueue.Enqueue(chat);
        xDebug.Log($"++++++ 世界聊天 chatPreviewQueue added msg: {chat}");
    }

    public virtual void startPreview()
    {
        BSONObject chat;
        lock (gate)
        {
            while (chatPreviewQueue.Count > MostPreviews) chatPreviewQueue.Dequeue();
            chat = chatPreviewQueue.Peek();
        }
        (isPreviewing, covered, chatTimer) = (true, false, 0);
        var content = chat.Text("Content");
        show(chat["SenderNation"]?.str, chat["SenderName"]?.str, KnownLines.In(i.preferLng, content) ?? content);
        chatToaster.Active = true;
    }

    public virtual void nextPreview()
    {
        lock (gate) chatPreviewQueue.Dequeue();
        startPreview();
    }

    public virtual void endPreview()
    {
        lock (gate) chatPreviewQueue.Dequeue();
        (isPreviewing, chatTimer) = (false, 0);
        show("none", "", "");
        chatToaster.Active = false;
    }

    private void updatePreview(float step)
    {
        int waiting;
        lock (gate) waiting = chatPreviewQueue.Count;
        if (!isPreviewing && waiting > 0) startPreview();
        if (!isPreviewing || (chatTimer += step) < chatTimerMax) return;
        if (waiting > 1) nextPreview();
        else endPreview();
    }

    private void show(string nation, string player, string content)
    {
        chatToasterNationImage.SpriteName = nation;
        chatToasterPlayerText.Value = player;
        chatToasterContentText.Value = content;
        // Next to a short name there is room for more words.
        chatToasterContentText.Object.Width = chatToasterContentText.Object.Parent.Width - chatToasterPlayerText.PreferredWidth - 8;
    }
}
