namespace Quorvel.Client;

/// <summary>Counts two quick presses as one, so that a player who double-clicks by habit doesn't pay, use up or give away anything twice.</summary>
public struct OnePress
{
    /// <summary>Seconds within which a second press doesn't count.</summary>
    private const double Quick = 0.6;

    private double next;

    /// <summary>Whether a press counts. Returns false for the second of two quick presses.</summary>
    public bool Take(DataEngine i)
    {
        if (IsSecond(i)) return false;
        Pause(i);
        return true;
    }

    /// <summary>Ignores all presses for a moment. Call this when something else has moved under the pointer.</summary>
    public void Pause(DataEngine i) => next = i.Stage.Clock.Seconds + Quick;

    /// <summary>True if another press was accepted just before, or if this is the second half of a double click, which a slow hand takes longer for.</summary>
    public readonly bool IsSecond(DataEngine i) => i.Stage.Clock.Seconds < next || i.Stage.Pointer.Event.Clicks % 2 == 0;
}
