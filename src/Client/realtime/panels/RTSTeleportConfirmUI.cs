namespace Quorvel.Client;

/// <summary>Does nothing, and no screen uses it: kept as part of the public interface.</summary>
public class RTSTeleportConfirmUI : GameBehaviour
{
    public override void OnEnabled() => initVars();

    public virtual void initVars() { }
}
