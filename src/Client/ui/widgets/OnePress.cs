namespace Quorvel.Client;

/// <summary>Two quick presses count as one: whoever double-clicks by habit uses up, pays and gives away things only once.</summary>
public struct OnePress
{
    /// <summary>Milliseconds within which a second press doesn't count.</summary>
    private const long Quick = 600;

    private long last;

    /// <summary>True for the first of two quick presses.</summary>
    public bool Take(DataEngine i)
    {
        if (IsSecond(i)) return false;
        last = i.d.serverTime;
        return true;
    }

    /// <summary>True if another press was accepted just before. Nobody has to wait because the clock was set back.</summary>
    public readonly bool IsSecond(DataEngine i) => Math.Abs(i.d.serverTime - last) < Quick;
}
