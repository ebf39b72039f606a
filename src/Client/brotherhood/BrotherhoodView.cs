namespace Quorvel.Client;

/// <summary>
/// A part of a screen that only members of a brotherhood see. It soon shows what the other members do. If the player is expelled, or leaves on another device,
/// it closes together with its popup, and a message tells him why. Just after he has joined, it must also work without the brotherhood's record, which
/// arrives a little later.
/// </summary>
public abstract class BrotherhoodView() : RecordView("brotherhood")
{
    public override void OnFrame()
    {
        if (u.closeToStrangers(Object)) return;
        i.awaitNews();
        base.OnFrame();
    }
}
