namespace Quorvel.Client;

/// <summary>A part of a screen that shows one section of the player's database, and renews its texts only when something was written there.</summary>
public abstract class RecordView(string section) : LiveView
{
    private readonly DatabasePart part = DatabasePart.Find(section);
    private long seen = -1;

    /// <summary>
    /// Whether the section has changed since this property was last read, or the view has just been opened. A view that shows only this section
    /// checks this property before each update, so that it makes no new texts while nothing changes.
    /// </summary>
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
}
