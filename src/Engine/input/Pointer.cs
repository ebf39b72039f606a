using System.Numerics;

namespace Quorvel.Engine;

/// <summary>Mouse and fingers. All points are screen points; <see cref="View.FromPixel"/> makes them from the window's.</summary>
public sealed class Pointer(Stage stage)
{
    /// <summary>The number that stands for the mouse; fingers have others.</summary>
    public const int Mouse = 0;

    /// <summary>The last event, for code that calls a handler itself.</summary>
    public PointerEvent Event { get; } = new();

    /// <summary>Told of every press before anything handles it; blocks none.</summary>
    public event Action<PointerEvent>? Pressed;

    /// <summary>Told of every release before anything handles it; blocks none.</summary>
    public event Action<PointerEvent>? Released;

    public void Press(Vector2 point, int finger = Mouse) { _ = stage; Pressed?.Invoke(Event); }

    public void Move(Vector2 point, int finger = Mouse) { }

    public void Release(Vector2 point, int finger = Mouse) { Released?.Invoke(Event); }

    /// <summary>The wheel's steps, up and right positive. With Ctrl held they pinch.</summary>
    public void Scroll(Vector2 point, Vector2 steps) { }

    /// <summary>A trackpad's pinch, as the factor since its last event.</summary>
    public void Pinch(Vector2 point, float factor) { }

    /// <summary>The mouse left the window.</summary>
    public void Leave() { }

    /// <summary>Ends every press and drag without a click, as when the window loses the player's attention.</summary>
    public void Cancel() { }
}
