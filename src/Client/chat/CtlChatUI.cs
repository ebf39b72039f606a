namespace Quorvel.Client;

/// <summary>The chat's three channels.</summary>
public class CtlChatUI : GameBehaviour
{
    /// <summary>The channel's list has changed.</summary>
    public virtual void newMsgReceieved(string channel)
    {
    }
}
