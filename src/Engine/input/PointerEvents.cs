using System.Numerics;

namespace Quorvel.Engine;

/// <summary>What the pointer did. The same object is used for all events, so keep its values and not the object.</summary>
public sealed class PointerEvent
{
    /// <summary>Screen point: logical units from the lower left corner, y up.</summary>
    public Vector2 Position { get; internal set; }

    /// <summary>The movement since the previous event, in screen units.</summary>
    public Vector2 Delta { get; internal set; }

    /// <summary>Where the press began.</summary>
    public Vector2 PressPosition { get; internal set; }

    /// <summary>The topmost object under the press. It may be a child of the object that handles the press.</summary>
    public SceneObject? Pressed { get; internal set; }

    public bool Dragging { get; internal set; }

    /// <summary>Presses in quick succession at one place: 2 is a double click.</summary>
    public int Clicks { get; internal set; } = 1;

    /// <summary>Steps of the wheel. Steps up and to the right are positive.</summary>
    public Vector2 Scroll { get; internal set; }

    /// <summary>The factor of a pinch, or of the wheel with Ctrl held. 1 means no pinch.</summary>
    public float Pinch { get; internal set; } = 1;
}

public interface IPointerDown
{
    void OnPointerDown(PointerEvent pointer);
}

/// <summary>Called on the object that was pressed, no matter where the pointer is released.</summary>
public interface IPointerUp
{
    void OnPointerUp(PointerEvent pointer);
}

/// <summary>Called when the pointer was pressed and released on the same object.</summary>
public interface IPointerClick
{
    void OnPointerClick(PointerEvent pointer);
}

public interface IPointerDrag
{
    /// <summary>If false, a drag begins only after the pointer has clearly moved.</summary>
    bool DragsAtOnce => false;

    /// <summary>
    /// Called when a drag begins, with the movement so far. If this returns false, the drag goes to the nearest ancestor that takes it.
    /// </summary>
    bool TakesDrag(PointerEvent pointer) => true;

    void OnDragStart(PointerEvent pointer) { }

    void OnDrag(PointerEvent pointer);

    void OnDragEnd(PointerEvent pointer) { }
}

public interface IPointerHover
{
    void OnPointerEnter(PointerEvent pointer);

    void OnPointerExit(PointerEvent pointer);
}

/// <summary>Called for the wheel and for pinches.</summary>
public interface IPointerScroll
{
    /// <summary>If this returns false, the event goes to the nearest ancestor that takes it.</summary>
    bool TakesScroll(PointerEvent pointer) => true;

    void OnScroll(PointerEvent pointer);
}
