using Quorvel.Engine;

namespace Quorvel.Client;

public partial class BroadcastManager
{
    /// <summary>The chat messages to show. While <see cref="isPreviewing"/> is true, the first one is being shown.</summary>
    public Queue<BSONObject> chatPreviewQueue = [];

    /// <summary>If more messages than this are waiting, the oldest are dropped, so that the player sees what is being said now.</summary>
    private const int MostPreviews = 4;

    public bool isPreviewing;

    /// <summary>Whether a banner has covered the current message. If so, the message stays hidden for the rest of its time.</summary>
    private bool covered;

    /// <summary>How many seconds the current message has been shown, and how many each message gets. Time spent on banners doesn't count.</summary>
    public float chatTimer, chatTimerMax = 2.5f;

    public SceneObject chatToaster;
    public Image chatToasterNationImage;
    public Text chatToasterPlayerText, chatToasterContentText;

    /// <summary>Adds a message. This can be called from any thread.</summary>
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
        // A shorter name leaves more space for the message.
        chatToasterContentText.Object.Width = chatToasterContentText.Object.Parent.Width - chatToasterPlayerText.PreferredWidth - 8;
    }
}
