using System.Numerics;
using Quorvel.Desktop;

namespace Quorvel.Tests;

public sealed class MouseButtonTests
{
    /// <param name="reported">What the system reports, with the times in milliseconds.</param>
    [Theory]
    [InlineData("down 0, up 1, down 11, up 11", 1)]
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
            var nanoseconds = ulong.Parse(act.Split(' ')[1]) * 1_000_000;
            if (act.StartsWith("down")) button.Press(Vector2.Zero, nanoseconds);
            else button.Release(Vector2.Zero, nanoseconds);
        }
        Assert.Equal((clicks, clicks), (presses, releases));
    }
}
