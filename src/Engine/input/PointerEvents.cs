using System.Numerics;

namespace Quorvel.Engine;

/// <summary>What the pointer did. One object serves all events, so keep its values, not the object.</summary>
public sealed class PointerEvent
{
    /// <summary>Screen point: logical units from the lower left corner, y up.</summary>
    public Vector2 Position { get; internal set; }

    /// <summary>Movement since the event before, in screen units.</summary>
    public Vector2 Delta { get; internal set; }

    /// <summary>Where the press began.</summary>
    public Vector2 PressPosition { get; internal set; }

    /// <summary>The topmost object under the press, which may lie below the one that handles it.</summary>
    public SceneObject? Pressed { get; internal set; }

    public bool Dragging { get; internal set; }

    /// <summary>Presses in quick succession at one place: 2 is a double click.</summary>
    public int Clicks { get; internal set; } = 1;

    /// <summary>Wheel steps, up and right positive.</summary>
    public Vector2 Scroll { get; internal set; }

    /// <summary>Factor of a pinch, or of the wheel with Ctrl held; 1 is none.</summary>
    public float Pinch { get; internal set; } = 1;
}

public interface IPointerDown
{
    void OnPointerDown(PointerEvent pointer);
}

/// <summary>Called on the object that was pressed, wherever the pointer is released.</summary>
public interface IPointerUp
{
    void OnPointerUp(PointerEvent pointer);
}

/// <summary>Pressed and released on the same object.</summary>
public interface IPointerClick
{
    void OnPointerClick(PointerEvent pointer);
}

public interface IPointerDrag
{
    /// <summary>If false, the drag begins only when the pointer has clearly moved.</summary>
    bool DragsAtOnce => false;

    /// <summary>Asked when a drag begins, with the movement so far; false leaves it to an object further up that takes it.</summary>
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

/// <summary>Wheel and pinch.</summary>
public interface IPointerScroll
{
    /// <summary>False leaves it to the next object further up.</summary>
    bool TakesScroll(PointerEvent pointer) => true;

    void OnScroll(PointerEvent pointer);
}
