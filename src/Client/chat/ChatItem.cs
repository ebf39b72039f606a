using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A line of a chat: who said it, how long ago, and his words. What more is known of him, each chat adds.</summary>
public abstract class ChatItem : GameBehaviour
{
    /// <summary>Its place in the channel's list.</summary>
    public int index;

    [Scene] public Image msgSenderNation;
    [Scene] public Text msgSender, msgSenderTitle, msgTime, msgContent;

    private ChatView chat => field ??= Object.GetInParents<ChatView>();

    public virtual void manualUpdate()
    {
        if (chat.messages is { } said && index >= 0 && index < said.Count) Show(said[index]);
        else Object.Active = false;
    }

    protected virtual void Show(BSONObject message)
    {
        var nation = message["SenderNation"]?.str ?? "";
        msgSenderNation.Object.Active = nation != "";
        if (nation != "") msgSenderNation.Sprite = u.getCountryIcon(nation);
        msgSender.Value = message["SenderName"]?.str ?? "";
        msgContent.Value = message["Content"]?.str ?? "";
        u.showAge(msgTime, i.d.serverTime - (message["TS"]?.n ?? 0));
    }
}
