using Quorvel.Client;

namespace Quorvel.Tests;

public class GlidingClockTests
{
    private const long Start = 1_798_600_000_000;

    /// <summary>
    /// Here, the first message is delayed by 900 ms, and each of the others by 20 to 900 ms. The server's clock runs slightly faster than the device's.
    /// </summary>
    [Fact]
    public void The_clock_follows_the_least_delayed_messages_and_never_jumps_or_goes_back()
    {
        var (clock, random, before) = (new GlidingClock(), new Random(1), 0L);
        clock.Hear(Start - 900, 0);
        for (var frame = 1; frame < 60 * 600; frame++)
        {
            var seconds = frame / 60.0;
            var real = Start + (long)(seconds * 1000.05);
            if (frame % 30 == 0) clock.Hear(real - random.Next(20, 900), seconds);
            clock.Glide(1 / 60f);
            var now = clock.At(seconds);
            if (frame > 1) Assert.InRange(now - before, 14, 20);
            if (seconds > 60) Assert.InRange(real - now, 0, 150);
            before = now;
        }
        // After a new connection, the server may have a very different time. The clock accepts it at once.
        clock.Forget();
        clock.Hear(Start - 3_600_000, 600);
        clock.Glide(1 / 60f);
        Assert.Equal(Start - 3_600_000, clock.At(600), 1d);
    }

    [Fact]
    public void The_progress_of_a_march_is_exact_although_its_times_are_large_numbers() =>
        Assert.Equal((0.25f, 0.5f, 1.5f, 1f), (GlidingClock.Share(Start + 25, Start, 100), GlidingClock.Share(Start + 50, Start, 100), GlidingClock.Share(Start + 150, Start, 100), GlidingClock.Share(Start, Start, 0)));
}
