namespace Quorvel.Tests;

/// <summary>The clock of the player's machine. Unlike the game's clock, it goes on while the machine sleeps.</summary>
public sealed class MachineClock(Func<long> now) : TimeProvider
{
    public override DateTimeOffset GetUtcNow() => DateTimeOffset.FromUnixTimeMilliseconds(now());
}
