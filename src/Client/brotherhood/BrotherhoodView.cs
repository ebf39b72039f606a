namespace Quorvel.Client;

/// <summary>
/// A part of a screen that only members see. It closes with its whole popup, and says why, as soon as the player has left or was sent away, on whichever device.
/// The record may still be missing when it is filled: a heartbeat sets the membership a moment before.
/// </summary>
public abstract class BrotherhoodView() : RecordView("brotherhood")
{
    public override void OnFrame()
    {
        if (!u.closeToStrangers(Object)) base.OnFrame();
    }
}
