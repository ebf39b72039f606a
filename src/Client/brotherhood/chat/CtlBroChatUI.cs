using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the members say to each other.</summary>
public class CtlBroChatUI : ChatView
{
    internal override BSONObject messages => i.getBroChatMessages();

    public override void OnFixedStep() => PassWindow((float)Clock.FixedLength);

    public override void sendMessage()
    {
        // What is said without a link waits for the next one.
        CheckLink();
        if (i.d.serverTime < nextAvaiableTime || msg == "")
        {
            u.toast(i.lng.getText("MsgTooFast"), "red");
            return;
        }
        if (!Say("Brotherhood", i.getUBID())) return;
        msgQuota--;
        i.setDailyTaskNumber("task11", 1);
    }
}

/// <summary>A member's words, and his place in the brotherhood.</summary>
public class CtlBroChatItem : ChatItem
{
    protected override void Show(BSONObject message)
    {
        base.Show(message);
        var sender = message["SenderID"]?.str ?? "";
        msgSenderTitle.Value = u.getBroMemberTitle(sender);
        msgContent.Style = message["VIP"] is { } paid && paid.b ? "bad" : "text";
        Get<Speech>().Show(sender == i.d.uuid, paid: false);
    }
}
