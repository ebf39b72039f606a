namespace Quorvel.Client;

/// <summary>
/// A part of a screen that only members see. As soon as the player has left the brotherhood or was sent away, on whichever device,
/// it closes with its whole popup and says why. When it is filled, the brotherhood's record may still be missing, because a
/// heartbeat sets the membership a moment earlier.
/// </summary>
public abstract class BrotherhoodView() : RecordView("brotherhood")
{
    public override void OnFrame()
    {
        if (!u.closeToStrangers(Object)) base.OnFrame();
    }
}
