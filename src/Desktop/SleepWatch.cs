namespace Quorvel.Desktop;

/// <summary>Notices that the computer has slept: the system's clock has then gone on, but the time that the program measures hasn't.</summary>
public sealed class SleepWatch(TimeProvider clock)
{
    private TimeSpan lead = Lead(clock);

    /// <summary>Whether the computer has slept since the last call. If somebody sets the system's clock forward, that looks the same.</summary>
    public bool HasSlept()
    {
        var before = lead;
        lead = Lead(clock);
        return lead - before > TimeSpan.FromSeconds(1);
    }

    private static TimeSpan Lead(TimeProvider clock) => clock.GetUtcNow() - DateTimeOffset.UnixEpoch - clock.GetElapsedTime(0);
}
