namespace Quorvel.Client;

/// <summary>Shows the opponent on offer, and what a battle against him would cost and bring.</summary>
public class CtlBattleUI : GameBehaviour
{
    /// <summary>"normal", "target", "campaign", "arena" or "broWar".</summary>
    public string mode;

    /// <summary>The opponent's id in the list of that kind of battle.</summary>
    public string oppID;

    public virtual void refreshOppInfo()
    {
    }
}
