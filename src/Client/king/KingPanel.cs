namespace Quorvel.Client;

/// <summary>A part of the king's screen. It fills itself when it is shown, and in the frame after something has changed.</summary>
public abstract class KingPanel : GameBehaviour
{
    public bool needUpdate;

    public override void OnEnabled() => updateUI();

    public override void OnFrame()
    {
        if (needUpdate) updateUI();
    }

    public virtual void updateUI() => needUpdate = false;
}
