namespace Quorvel.Client;

/// <summary>Asks before the player's base moves to another place.</summary>
public class RTSTeleportConfirmUI : GameBehaviour
{
    public override void OnEnabled() => initVars();

    public virtual void initVars() { }
}
