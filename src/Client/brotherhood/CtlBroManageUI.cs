namespace Quorvel.Client;

/// <summary>What can be done with a member: promote, demote, send away; and leaving.</summary>
public class CtlBroManageUI : GameBehaviour
{
    /// <summary>The member it is about.</summary>
    public string targetUUID = "";

    public virtual void closePopupUI() { }
}
