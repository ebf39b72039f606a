using System.Numerics;

namespace Quorvel.Engine;

/// <summary>The wheel, and the three ways to pinch: on a touchscreen, on a trackpad, or by the wheel with Ctrl held.</summary>
public sealed partial class Pointer
{
    private const float WheelPinch = 1.15f;

    private bool pinching;
    private float spread;
    private Vector2 middle;

    /// <summary>Scrolls by steps of the wheel. Steps up and to the right are positive. With Ctrl held, the wheel zooms instead.</summary>
    public void Scroll(Vector2 point, Vector2 steps)
    {
        if (stage.Keyboard.IsDown(Key.Control)) Pinch(point, MathF.Pow(WheelPinch, steps.Y));
        else Roll(point, Vector2.Zero, steps, 1);
    }

    /// <summary>Handles a pinch on a trackpad. A factor of 1.1 means that the fingers are 10% farther apart than at the last event.</summary>
    public void Pinch(Vector2 point, float factor)
    {
        if (factor > 0 && factor != 1) Roll(point, Vector2.Zero, Vector2.Zero, factor);
    }

    private void Roll(Vector2 point, Vector2 delta, Vector2 steps, float pinch)
    {
        var hit = stage.At(point);
        Say(point, point, null, delta);
        Event.Scroll = steps;
        Event.Pinch = pinch;
        for (var item = hit; item is not null; item = item.Parent)
            for (var i = 0; i < item.Behaviours.Count; i++)
                if (item.Behaviours[i] is IPointerScroll scroll and Behaviour { Enabled: true } and not Control { Interactable: false } && scroll.TakesScroll(Event))
                {
                    Send<IPointerScroll>(item, static b => ((IPointerScroll)b).OnScroll(b.Stage.Pointer.Event));
                    return;
                }
    }

    /// <summary>Call this after a finger is put down or lifted: drags and pinches are then measured from the new positions.</summary>
    private void MeasurePinch()
    {
        pinching = false;
        if (leader is null) return;
        var first = fingers[Find(leader.Value)].Point;
        dragStart = first;
        if (fingers.Count < 2) return;
        var second = SecondFinger();
        spread = Math.Max(1, Vector2.Distance(first, second));
        middle = (first + second) / 2;
    }

    private Vector2 SecondFinger() => fingers[fingers[0].Number == leader ? 1 : 0].Point;

    /// <summary>
    /// Handles the movement of two fingers, and returns true if they pinch. Until the distance between them
    /// changes, the first finger goes on pressing or dragging as if it were alone.
    /// </summary>
    private bool PinchFingers()
    {
        if (fingers.Count < 2) return false;
        var first = fingers[Find(leader!.Value)].Point;
        var second = SecondFinger();
        var distance = Math.Max(1, Vector2.Distance(first, second));
        if (!pinching)
        {
            if (Math.Abs(distance - spread) < Slack) return false;
            pinching = spent = true;
            EndDrag(first);
            LetGo();
            EndHold(first);
        }
        var between = (first + second) / 2;
        Roll(between, between - middle, Vector2.Zero, distance / spread);
        (spread, middle) = (distance, between);
        return true;
    }
}
