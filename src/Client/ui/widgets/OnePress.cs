namespace Quorvel.Client;

/// <summary>Counts two quick presses as one, so that a player who double-clicks by habit doesn't pay, use up or give away anything twice.</summary>
public struct OnePress
{
    /// <summary>Milliseconds within which a second press doesn't count.</summary>
    private const long Quick = 600;

    private long last;

    /// <summary>Whether a press counts. Returns false for the second of two quick presses.</summary>
    public bool Take(DataEngine i)
    {
        if (IsSecond(i)) return false;
        last = i.d.serverTime;
        return true;
    }

    /// <summary>True if another press was accepted just before. If the clock has been set back since that press, the player needn't wait.</summary>
    public readonly bool IsSecond(DataEngine i) => Math.Abs(i.d.serverTime - last) < Quick;
}
