namespace Quorvel.Client;

/// <summary>
/// A part of a screen that only members see. When the player is no longer a member, it closes together with its popup, and he is told so. He
/// may have been sent away, or have left on another device. When a new member opens the screen, the brotherhood's record may still be missing,
/// because a heartbeat sets the membership a moment earlier.
/// </summary>
public abstract class BrotherhoodView() : RecordView("brotherhood")
{
    public override void OnFrame()
    {
        if (!u.closeToStrangers(Object)) base.OnFrame();
    }
}
