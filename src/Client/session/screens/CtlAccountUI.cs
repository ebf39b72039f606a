namespace Quorvel.Client;

/// <summary>The player's account, with the invitation code to send.</summary>
public class CtlAccountUI : GameBehaviour
{
    public string invitationStr = "";

    /// <summary>Called when the text of the invitation field changes.</summary>
    public virtual void setInvitationStr(string code) => invitationStr = code;
}
