namespace Quorvel.Client;

/// <summary>Keeps the invitation code that the player types until he sends it.</summary>
public class CtlAccountUI : GameBehaviour
{
    public string invitationStr = "";

    /// <summary>Called when the text of the invitation field changes.</summary>
    public virtual void setInvitationStr(string code) => invitationStr = code;
}
