namespace Quorvel.Client;

/// <summary>
/// A part of a screen that only members see. If the player is sent away, or leaves on another device, it closes together with its popup, and a
/// message tells him why. Just after he has joined, the view must also work without the brotherhood's record, which arrives later than the membership.
/// </summary>
public abstract class BrotherhoodView() : RecordView("brotherhood")
{
    public override void OnFrame()
    {
        if (!u.closeToStrangers(Object)) base.OnFrame();
    }
}
