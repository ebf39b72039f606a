/*
 * Supplies the shared chat view with the brotherhood's messages and its way of sending.
 */
namespace Quorvel.Client;

/// <summary>The brotherhood's own chat.</summary>
public class CtlBroChatUI : ChatView
{
    internal override BSONObject messages => i.getBroChatMessages();

    public override void sendMessage() => sayToBrotherhood();
}

/// <summary>A member's message.</summary>
public class CtlBroChatItem : ChatItem
{
    protected override void Show(BSONObject message)
    {
        base.Show(message);
        // A message whose VIP field is missing or false gets the "text" style.
        msgContent.Style = message["VIP"] is { } paid && paid.b ? "bad" : "text";
    }
}
