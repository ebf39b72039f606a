using System.Numerics;

namespace Quorvel.Engine;

/// <summary>What the resting mouse points at.</summary>
public sealed partial class Pointer
{
    private Vector2? mouse;
    private int seenMoves;

    /// <summary>The object that the mouse is over, if it handles hovering.</summary>
    public SceneObject? Over { get; private set; }

    /// <summary>The nearest thing with a name below the mouse. After a press nobody needs the name, so this is null until the mouse has been elsewhere.</summary>
    public SceneObject? Named { get; private set; }

    private SceneObject? pointed, named, spentName;

    /// <summary>Something that took presses and has disappeared from below the resting mouse, and when.</summary>
    private SceneObject? gone;
    private double goneAt;
    private Vector2 goneFrom;

    /// <summary>True when the mouse is over that box, whatever lies between.</summary>
    public bool IsOver(SceneObject item) => mouse is { } point && item.Covers(point);

    /// <summary>Call this when the mouse has left the window.</summary>
    public void Leave()
    {
        mouse = null;
        Named = null;
        SetOver(null);
    }

    /// <summary>Looks again at what lies below a resting mouse: things may have moved.</summary>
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
