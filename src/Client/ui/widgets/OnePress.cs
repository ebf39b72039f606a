namespace Quorvel.Client;

/// <summary>Two quick presses are one: whoever clicks twice by habit uses up, pays and gives away things once.</summary>
public struct OnePress
{
    /// <summary>Milliseconds.</summary>
    private const long Quick = 600;

    private long last;

    /// <summary>True for the first of them.</summary>
    public bool Take(DataEngine i)
    {
        if (IsSecond(i)) return false;
        last = i.d.serverTime;
        return true;
    }

    /// <summary>One was taken just before. A clock that was set back makes nobody wait.</summary>
    public readonly bool IsSecond(DataEngine i) => Math.Abs(i.d.serverTime - last) < Quick;
}
