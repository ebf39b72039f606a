namespace Quorvel.Client;

/// <summary>
/// A part of a screen that only members of a brotherhood see. If the player is expelled, or leaves on another device, it closes together with its
/// popup, and a message tells him why. Just after he has joined, it must also work without the brotherhood's record, which arrives a little later.
/// </summary>
public abstract class BrotherhoodView() : RecordView("brotherhood")
{
    /// <summary>A friend may have changed something a moment ago, so the brotherhood's news is fetched at once.</summary>
    public override void OnEnabled()
    {
        base.OnEnabled();
        i.tellSoon();
    }

    public override void OnFrame()
    {
        if (!u.closeToStrangers(Object)) base.OnFrame();
    }
}
