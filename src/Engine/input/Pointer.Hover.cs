using System.Numerics;

namespace Quorvel.Engine;

/// <summary>What the mouse is over while no button is pressed.</summary>
public sealed partial class Pointer
{
    private Vector2? mouse;
    private int seenMoves;

    /// <summary>The object under the mouse or, if that one doesn't handle hovering, its nearest ancestor that does.</summary>
    public SceneObject? Over { get; private set; }

    /// <summary>
    /// The object whose name is shown next to the mouse: the one under the mouse, or its nearest ancestor with a name. A player who has just
    /// pressed an object doesn't need its name, so after a press this is null until the mouse has been elsewhere.
    /// </summary>
    public SceneObject? Named { get; private set; }

    private SceneObject? pointed, named, spentName;

    /// <summary>An object that could be pressed and has disappeared from under the resting mouse. The next two fields say when and where that was.</summary>
    private SceneObject? gone;
    private double goneAt;
    private Vector2 goneFrom;

    /// <summary>True when the mouse is inside the object's box, even if other objects cover it.</summary>
    public bool IsOver(SceneObject item) => mouse is { } point && item.Covers(point);

    /// <summary>Call this when the mouse has left the window.</summary>
    public void Leave()
    {
        mouse = null;
        Named = null;
        SetOver(null);
    }

    /// <summary>Checks again what is under a resting mouse, since objects may have moved.</summary>
    internal void Follow()
    {
        if (mouse is { } point && leader is null && seenMoves != stage.Moves) Hover(point);
    }

    private void Hover(Vector2 point)
    {
        seenMoves = stage.Moves;
        var item = stage.At(point);
        if (item != pointed)
        {
            if (pointed is { ActiveInScene: false } && HandlerOf(pointed) is { } handler) (gone, goneAt, goneFrom) = (handler, stage.Clock.Seconds, point);
            named = Tip.Find(pointed = item);
        }
        if (named != spentName) spentName = null;
        Named = strayed && spentName is null ? named : null;
        while (item is not null && item.Get<IPointerHover>() is null) item = item.Parent;
        if (item == Over) return;
        Say(point, point, null);
        SetOver(item);
    }

    private void SetOver(SceneObject? item)
    {
        var before = Over;
        if (before == item) return;
        Over = item;
        if (before is { Destroyed: false }) Send<IPointerHover>(before, static b => ((IPointerHover)b).OnPointerExit(b.Stage.Pointer.Event));
        if (item is not null && Over == item) Send<IPointerHover>(item, static b => ((IPointerHover)b).OnPointerEnter(b.Stage.Pointer.Event));
    }
}
