namespace Quorvel.Client;

/// <summary>A part of a screen that shows one section of the player's database, and makes its texts anew only when something was written there.</summary>
public abstract class RecordView(string section) : LiveView
{
    private readonly DatabasePart part = DatabasePart.Find(section);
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
}
