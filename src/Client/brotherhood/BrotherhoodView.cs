namespace Quorvel.Client;

/// <summary>
/// A part of a screen for members alone. It closes with its whole popup as soon as the player has left, or was sent away, on whichever device.
/// The record may still be missing when it is filled: a heartbeat sets the membership a moment before.
/// </summary>
public abstract class BrotherhoodView : LiveView
{
    private static readonly DatabasePart part = DatabasePart.Find("brotherhood");

    private long seen = -1;

    /// <summary>The record has changed since the last question, or the view has just been opened. What shows only the record asks first: an idle frame then makes no texts.</summary>
    protected bool hasNews
    {
        get
        {
            var known = seen;
            seen = part.Changes;
            return known != seen;
        }
    }

    public override void OnEnabled()
    {
        seen = -1;
        base.OnEnabled();
    }

    public override void OnFrame()
    {
        if (u.isPlayerInBrotherhood()) base.OnFrame();
        else if (u.activePopupUI is { } popup && Object.IsBelow(popup)) u.unsetPopupUI();
        else Object.Active = false;
    }
}
