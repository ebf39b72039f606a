/*
 * Feeds a MouseButton with presses and releases at chosen times and counts which of them reach the
 * stage's pointer as events. The times are made up, so nothing here waits or depends on the speed
 * of the machine. One test varies the times at a single place, the other varies the place at
 * nearly the same time.
 */
using System.Numerics;
using Quorvel.Desktop;

namespace Quorvel.Tests;

public sealed class MouseButtonTests
{
    /// <param name="reported">What the system reports, with the times in milliseconds.</param>
    [Theory]
    [InlineData("down 0, up 1, down 11, up 11", 1)]
    [InlineData("down 0, up 0.2, down 0.5, up 0.6", 1)]
    [InlineData("down 0, up 80, down 160, up 240", 2)]
    [InlineData("down 0, up 100, down 100, up 200, down 200, up 300", 3)]
    [InlineData("down 0, up 1, down 2, up 2, down 90, up 91, down 95, up 95", 2)]
    public void A_click_that_is_reported_twice_counts_once_but_each_tap_on_a_touchpad_counts(string reported, int clicks)
    {
        var hands = new Hands();
        var button = new MouseButton(hands.Stage.Pointer);
        var (presses, releases) = (0, 0);
        hands.Stage.Pointer.Pressed += _ => presses++;
        hands.Stage.Pointer.Released += _ => releases++;
        foreach (var act in reported.Split(", "))
        {
            // Milliseconds become nanoseconds, so "up 0.2" is passed on as 200,000.
            var nanoseconds = (ulong)(double.Parse(act.Split(' ')[1]) * 1_000_000);
            if (act.StartsWith("down")) button.Press(Vector2.Zero, nanoseconds);
            else button.Release(Vector2.Zero, nanoseconds);
        }
        // Releases are compared too, because a dropped press must take its release with it.
        Assert.Equal((clicks, clicks), (presses, releases));
    }

    /// <summary>After the game has been halted for a moment, X11 reports all that the player did meanwhile as if it had happened at once.</summary>
    [Fact]
    public void Clicks_on_two_things_count_even_if_they_are_reported_at_once()
    {
        var hands = new Hands();
        var button = new MouseButton(hands.Stage.Pointer);
        var presses = 0;
        hands.Stage.Pointer.Pressed += _ => presses++;
        for (var at = 0UL; at < 2; at++)
        {
            // The second press comes only 0.08 ms after the first release. At the same place it
            // would pass for a repeat, so the 70 units between the clicks must make it count.
            button.Press(new Vector2(at * 70, 0), 1_000_000_000 + at * 180_000);
            button.Release(new Vector2(at * 70, 0), 1_000_100_000 + at * 180_000);
        }
        Assert.Equal(2, presses);
    }
}
