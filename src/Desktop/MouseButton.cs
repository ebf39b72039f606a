using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Desktop;

/// <summary>
/// Hands clicks on to the game. Under X11, a click that ends before the window manager has answered is reported twice: the second one is left out.
/// </summary>
public sealed class MouseButton(Pointer pointer)
{
    /// <summary>Nanoseconds after a release within which nobody can have pressed again.</summary>
    private const ulong Echo = 20_000_000;

    private ulong? released;

    public void Press(Vector2 point, ulong nanoseconds)
    {
        if (released is not { } last || nanoseconds - last >= Echo) pointer.Press(point);
    }

    public void Release(Vector2 point, ulong nanoseconds)
    {
        released = nanoseconds;
        pointer.Release(point);
    }
}
