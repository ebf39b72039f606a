using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Desktop;

/// <summary>
/// Hands clicks on to the game. Under X11, a click that ends before the window manager has answered is reported twice: the second one is left out. Quick taps
/// on a touchpad all count, though the next press is reported at the same moment as the release.
/// </summary>
public sealed class MouseButton(Pointer pointer)
{
    /// <summary>Nanoseconds from a release to the next press: less than the first is a touchpad's tap, and less than the second no hand can do.</summary>
    private const ulong AtOnce = 1_000_000, Echo = 20_000_000;

    private ulong? released;

    public void Press(Vector2 point, ulong nanoseconds)
    {
        if (nanoseconds - released is not (>= AtOnce and < Echo)) pointer.Press(point);
    }

    public void Release(Vector2 point, ulong nanoseconds)
    {
        released = nanoseconds;
        pointer.Release(point);
    }
}
