namespace Quorvel.Client;

/// <summary>Holds the invitation code that the player has typed so far. It is a friend's name.</summary>
public class CtlAccountUI : GameBehaviour
{
    public string invitationStr = "";

    public virtual void setInvitationStr(string code) => invitationStr = TextFilter.name(code);
}
