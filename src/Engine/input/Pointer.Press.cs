using System.Numerics;

namespace Quorvel.Engine;

/// <summary>A press, from the moment the first finger goes down until it is lifted.</summary>
public sealed partial class Pointer
{
    /// <summary>
    /// The most seconds from a release to the next press that belong to the same double click. It doesn't matter how long a slow hand holds the button down.
    /// </summary>
    private const double DoubleClick = 0.3;

    /// <summary>How many seconds a player may need to notice that an object has disappeared from under the resting mouse.</summary>
    private const double Notice = 0.4;

    private int? leader;
    private Vector2 start;
    private Vector2 dragStart;

    /// <summary>How far what is dragged is still behind the pointer, because it stood still while the pointer might only have been shaking.</summary>
    private Vector2 behind;

    /// <summary>
    /// True when the pointer has been elsewhere since its last press, which means that the next press can't be part of a double click.
    /// </summary>
    private bool strayed;

    /// <summary>The object under the press, the one that handles press and release, and the one that handles a drag.</summary>
    private SceneObject? target, handler, dragged;

    /// <summary>The object that handled the first of several quick clicks.</summary>
    private SceneObject? previous;

    /// <summary>The pressed control. It looks pressed only while the pointer is on it.</summary>
    private Control? control;

    /// <summary>True in a scroll view, where a press is handled only when it is released, and only if it hasn't become a drag.</summary>
    private bool waits;

    private bool dragging;

    /// <summary>True when no click will follow: after a drag or a pinch, if the press was meant for another object, or if it stopped a gliding list.</summary>
    private bool spent;

    /// <summary>Presses a control as if the mouse had clicked its middle: it receives a press, a release and a click.</summary>
    internal void PressByKey(Control pressed)
    {
        if (leader is not null || HandlerOf(pressed.Object) is not { } item) return;
        Touches++;
        Event.Clicks = 1;
        var middle = item.ScreenPoint();
        Say(middle, middle, item);
        (item.Get<Control>() ?? pressed).PlaySound();
        Send<IPointerDown>(item, static b => ((IPointerDown)b).OnPointerDown(b.Stage.Pointer.Event));
        Send<IPointerUp>(item, static b => ((IPointerUp)b).OnPointerUp(b.Stage.Pointer.Event));
        if (item.ActiveInScene) Send<IPointerClick>(item, static b => ((IPointerClick)b).OnPointerClick(b.Stage.Pointer.Event));
    }

    private void CountClicks(Vector2 point)
    {
        var again = !strayed && stage.Clock.Seconds - touchedAt < DoubleClick && Vector2.Distance(point, Event.PressPosition) < Slack;
        Event.Clicks = again ? Event.Clicks + 1 : 1;
        strayed = false;
    }

    private bool IsLate() => gone is not null && gone != handler && stage.Clock.Seconds - goneAt < Notice;

    private void BeginPress(int finger, Vector2 point, SceneObject? hit)
    {
        leader = finger;
        (Named, spentName) = (null, Named ?? spentName);
        start = dragStart = point;
        target = hit;
        // This comes first: a field that has the focus ends its edit, so that the pressed object finds the final text.
        stage.Keyboard.FocusByPointer(hit);
        if (leader != finger) return;
        handler = HandlerOf(hit);
        if (Event.Clicks == 1) previous = null;
        // The second half of a double click was meant for the object that the first half pressed, not for one that was behind it or has
        // opened over it. A press that comes just after something has disappeared by itself isn't meant for what is behind it, either.
        if ((previous is not null && previous != handler) || (finger == Mouse && IsLate()) || IsMeantForPassed(point, hit))
        {
            (handler, spent) = (null, true);
            return;
        }
        dragged = DraggedFrom(hit);
        var view = dragged?.Get<ScrollView>();
        waits = view is not null;
        spent = view is not null && view.Catch();
        if (handler is null || spent) return;
        control = handler.Get<Control>();
        if (control is not null) control.Held = true;
        if (waits) return;
        control?.PlaySound();
        Say(point, point, hit);
        Send<IPointerDown>(handler, static b => ((IPointerDown)b).OnPointerDown(b.Stage.Pointer.Event));
    }

    private void MovePress(Vector2 point, Vector2 delta)
    {
        if (!dragging && !BeginDrag(point, delta))
        {
            if (control is not null) control.Held = control.Object.Covers(Meant(point));
            return;
        }
        if (dragged is { ActiveInScene: true })
        {
            Say(point, start, target, delta + CatchUp(delta));
            Send<IPointerDrag>(dragged, static b => ((IPointerDrag)b).OnDrag(b.Stage.Pointer.Event));
        }
        else EndDrag(point);
    }

    private bool BeginDrag(Vector2 point, Vector2 delta)
    {
        if (dragged is not { ActiveInScene: true }) return false;
        var moved = point - dragStart;
        if (moved.Length() < Slack && !DragsAtOnce(dragged)) return false;
        Say(point, start, target, moved);
        // A horizontal list may be inside a vertical one: each scroll view takes the drags in its own direction.
        for (var at = dragged; at is not null; at = DraggedFrom(at.Parent))
            if (TakesDrag(at))
            {
                dragged = at;
                break;
            }
        spent = dragging = true;
        behind = moved - delta;
        if (dragged != handler) LetGo();
        Say(point, start, target, delta);
        Send<IPointerDrag>(dragged, static b => ((IPointerDrag)b).OnDragStart(b.Stage.Pointer.Event));
        return dragging;
    }

    /// <summary>Moves what is dragged at most twice as fast as the pointer until it has caught up, so that nobody sees it jump.</summary>
    private Vector2 CatchUp(Vector2 delta)
    {
        var part = behind * Math.Min(1, delta.Length() / Slack);
        behind -= part;
        return part;
    }

    /// <summary>The point that the player means: a hand that only shakes is still where it pressed, even if that is at the edge of a small button.</summary>
    private Vector2 Meant(Vector2 point) => Vector2.Distance(point, start) < Slack ? start : point;

    private void EndDrag(Vector2 point)
    {
        if (!dragging) return;
        Say(point, start, target);
        dragging = false;
        if (dragged is { Destroyed: false })
            Send<IPointerDrag>(dragged, static b => ((IPointerDrag)b).OnDragEnd(b.Stage.Pointer.Event));
    }

    /// <summary>Makes the control look released, and forgets a press that hasn't been handled yet.</summary>
    private void LetGo()
    {
        if (control is not null) control.Held = false;
        control = null;
        if (waits) handler = null;
    }

    /// <summary>Ends the press of an object when a pinch begins, as if the finger had dragged something: the player has meant none of the objects below.</summary>
    private void EndHold(Vector2 point)
    {
        if (handler is not { Destroyed: false } item) return;
        handler = null;
        Say(point, start, target);
        Event.Dragging = true;
        Send<IPointerUp>(item, static b => ((IPointerUp)b).OnPointerUp(b.Stage.Pointer.Event));
    }

    private void EndPress(Vector2 point, bool click)
    {
        click &= !spent;
        var on = click && handler is not null && HandlerOf(stage.At(Meant(point))) == handler;
        var wasDragging = dragging;
        EndDrag(point);
        var (item, looksPressed, waited, hit, from) = (handler, control, waits, target, start);
        if (control is not null) control.Held = false;
        previous = handler ?? previous;
        (leader, target, handler, dragged, control, waits, spent) = (null, null, null, null, null, false, false);
        if (item is not { Destroyed: false }) return;

        Say(point, from, hit);
        Event.Dragging = wasDragging;
        if (waited)
        {
            if (!click || !item.ActiveInScene || HandlerOf(item) != item) return;
            looksPressed?.PlaySound();
            Send<IPointerDown>(item, static b => ((IPointerDown)b).OnPointerDown(b.Stage.Pointer.Event));
        }
        Send<IPointerUp>(item, static b => ((IPointerUp)b).OnPointerUp(b.Stage.Pointer.Event));
        if (on && item.ActiveInScene && (waited || HandlerOf(item) == item))
            Send<IPointerClick>(item, static b => ((IPointerClick)b).OnPointerClick(b.Stage.Pointer.Event));
    }

    /// <summary>The nearest object that handles presses, starting at the given one and going up. Null if a disabled control comes first.</summary>
    private static SceneObject? HandlerOf(SceneObject? item)
    {
        for (; item is not null; item = item.Parent)
        {
            var handles = false;
            for (var i = 0; i < item.Behaviours.Count; i++)
            {
                var behaviour = item.Behaviours[i];
                if (!behaviour.Enabled) continue;
                if (behaviour is Control { Interactable: false }) return null;
                handles |= behaviour is IPointerDown or IPointerUp or IPointerClick;
            }
            if (handles) return item;
        }
        return null;
    }

    private static SceneObject? DraggedFrom(SceneObject? item)
    {
        for (; item is not null; item = item.Parent)
            for (var i = 0; i < item.Behaviours.Count; i++)
                if (item.Behaviours[i] is IPointerDrag and Behaviour { Enabled: true } and not Control { Interactable: false }) return item;
        return null;
    }

    private static bool DragsAtOnce(SceneObject item)
    {
        for (var i = 0; i < item.Behaviours.Count; i++)
            if (item.Behaviours[i] is IPointerDrag { DragsAtOnce: true }) return true;
        return false;
    }

    private bool TakesDrag(SceneObject item)
    {
        for (var i = 0; i < item.Behaviours.Count; i++)
            if (item.Behaviours[i] is IPointerDrag drag && drag.TakesDrag(Event)) return true;
        return false;
    }
}
