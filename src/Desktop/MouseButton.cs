using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Desktop;

/// <summary>
/// Passes clicks on to the game. Under X11, a click is reported twice if it ends before the window manager has reacted to it. The second report is ignored.
/// Quick taps on a touchpad all count, even though each new press is reported at the same moment as the release before it.
/// </summary>
public sealed class MouseButton(Pointer pointer)
{
    /// <summary>
    /// Nanoseconds between a release and the next press. Below the first limit, the press is a new tap on a touchpad. Between the two limits,
    /// it is the same click reported again, because no hand is that fast. Nor can a hand press twice within the second limit.
    /// </summary>
    private const ulong AtOnce = 1_000_000, Echo = 20_000_000;

    private ulong? pressed, released;
    private Vector2 pressedAt;

    public void Press(Vector2 point, ulong nanoseconds)
    {
        var echo = point == pressedAt && nanoseconds - pressed < Echo || nanoseconds - released is >= AtOnce and < Echo;
        (pressed, pressedAt) = (nanoseconds, point);
        if (!echo) pointer.Press(point);
    }

    public void Release(Vector2 point, ulong nanoseconds)
    {
        released = nanoseconds;
        pointer.Release(point);
    }
}
