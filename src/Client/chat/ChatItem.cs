using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// A line of a chat: who wrote it, how long ago, and the words. In the brotherhood's channel, it also shows the writer's rank. Lines of
/// computer players are shown in the player's own language.
/// </summary>
public abstract class ChatItem : GameBehaviour
{
    /// <summary>The line's place in the channel's list.</summary>
    public int index;

    /// <summary>The lowest VIP level that is shown next to a player's name.</summary>
    private const int ShownVIPLv = 4;

    [Scene] public Image msgSenderNation;
    [Scene] public SceneObject vipPanel;
    [Scene] public Text msgSender, msgSenderVIPLv, msgSenderTitle, msgTime, msgContent;

    private ChatView chat => field ??= Object.GetInParents<ChatView>();

    public virtual void manualUpdate()
    {
        if (chat.messages is { } said && index >= 0 && index < said.Count) Show(said[index]);
        else Object.Active = false;
    }

    protected virtual void Show(BSONObject message)
    {
        var nation = message.Text("SenderNation");
        msgSenderNation.Object.Active = nation != "";
        if (nation != "") msgSenderNation.Sprite = u.getCountryIcon(nation);
        msgSender.Value = message.Text("SenderName");
        var vipLv = message["SenderVIPLv"]?.n ?? 1;
        vipPanel.Active = msgSenderVIPLv.Object.Active = vipLv >= ShownVIPLv;
        if (vipLv >= ShownVIPLv) msgSenderVIPLv.Value = $"{vipLv}";
        var (sender, isMember) = (message.Text("SenderID"), message["Channel"]?.str == "Brotherhood");
        msgSenderTitle.Object.Active = isMember;
        if (isMember) msgSenderTitle.Value = u.getBroMemberTitle(sender);
        Get<Speech>().Show(sender == i.d.uuid, paid: false);
        var content = message.Text("Content");
        msgContent.Value = KnownLines.In(i.preferLng, content) ?? content;
        u.showAge(msgTime, i.d.serverTime - (message["TS"]?.n ?? 0));
        if (message.HasField(ActiveX.Unpublished)) msgTime.Instead = i.lng.getText("ChatSending");
    }
}
