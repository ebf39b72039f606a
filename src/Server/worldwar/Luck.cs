namespace Quorvel.Server;

/// <summary>Random numbers that depend only on the city and the day, so they are the same after a restart of the server.</summary>
internal sealed class Luck
{
    private ulong state;

    public Luck(string id, long day)
    {
        state = (ulong)day;
        foreach (var letter in id) state = (state ^ letter) * 0x100000001B3;
    }

    /// <summary>The next number, at least 0 and below 1.</summary>
    public double Next()
    {
        state += 0x9E3779B97F4A7C15;
        var mixed = (state ^ state >> 30) * 0xBF58476D1CE4E5B9;
        mixed = (mixed ^ mixed >> 27) * 0x94D049BB133111EB;
        return ((mixed ^ mixed >> 31) >> 11) / (double)(1UL << 53);
    }
}
