using System.Numerics;

namespace Quorvel.Engine;

/// <summary>
/// Mouse and fingers. All points are screen points; <see cref="View.FromPixel"/> makes them from the window's.
/// The first finger leads; with a second one it pinches.
/// </summary>
public sealed partial class Pointer
{
    /// <summary>The number that stands for the mouse; fingers have others.</summary>
    public const int Mouse = 0;

    /// <summary>Movement that still counts as holding still.</summary>
    private const float Slack = 6;

    /// <summary>Seconds without input after which the player may be elsewhere.</summary>
    private const double LeftAfter = 15;

    private readonly Stage stage;
    private double lastUsed;
    private readonly List<Finger> fingers = new(10);

    internal Pointer(Stage stage) => this.stage = stage;

    private readonly record struct Finger(int Number, Vector2 Point);

    /// <summary>The last event, for code that calls a handler itself.</summary>
    public PointerEvent Event { get; } = new();

    /// <summary>Grows with every press and release, keys that press a control included. Whatever shows something that they may change then looks again.</summary>
    public int Touches { get; private set; }

    /// <summary>True when no mouse or finger has done anything for so long that the player may be elsewhere.</summary>
    public bool IsLeft => stage.Clock.Seconds - lastUsed > LeftAfter;

    /// <summary>True while a button or finger is down.</summary>
    public bool IsDown => fingers.Count > 0;

    /// <summary>Raised for every press before anything handles it; can't block it.</summary>
    public event Action<PointerEvent>? Pressed;

    /// <summary>Raised for every release before anything handles it; can't block it.</summary>
    public event Action<PointerEvent>? Released;

    public void Press(Vector2 point, int finger = Mouse)
    {
        // A release that never came, as when it happened outside the window.
        if (Find(finger) >= 0) Lift(finger, point, click: false);
        lastUsed = stage.Clock.Seconds;
        if (finger == Mouse) mouse = point;
        fingers.Add(new Finger(finger, point));
        Touches++;
        var hit = stage.At(point);
        touchedAt = lastUsed;
        CountClicks(point);
        Say(point, point, hit);
        Tell(Pressed);
        if (leader is null) BeginPress(finger, point, hit);
        else MeasurePinch();
    }

    public void Move(Vector2 point, int finger = Mouse)
    {
        lastUsed = stage.Clock.Seconds;
        if (finger == Mouse) mouse = point;
        strayed |= Vector2.Distance(point, Event.PressPosition) >= Slack;
        if (gone is not null && Vector2.Distance(point, goneFrom) >= Slack) gone = null;
        var at = Find(finger);
        if (at < 0)
        {
            if (leader is null && finger == Mouse) Hover(point);
            return;
        }
        var delta = point - fingers[at].Point;
        if (delta == Vector2.Zero) return;
        fingers[at] = new Finger(finger, point);
        if (leader is not null && !PinchFingers() && finger == leader) MovePress(point, delta);
    }

    public void Release(Vector2 point, int finger = Mouse)
    {
        if (Find(finger) < 0) return;
        Lift(finger, point, click: true);
        if (finger == Mouse) Hover(point);
        else Leave();
    }

    /// <summary>Ends every press and drag without a click, as when the window loses the player's attention.</summary>
    public void Cancel()
    {
        while (fingers.Count > 0) Lift(fingers[^1].Number, fingers[^1].Point, click: false);
    }

    /// <summary>Lets go of all objects: their scene has ended.</summary>
    internal void Forget()
    {
        Cancel();
        SetOver(null);
        passed.Clear();
        Event.Pressed = Named = previous = pointed = named = spentName = gone = null;
    }

    private void Lift(int finger, Vector2 point, bool click)
    {
        fingers.RemoveAt(Find(finger));
        touchedAt = stage.Clock.Seconds;
        Touches++;
        var leads = finger == leader;
        Say(point, leads ? start : point, leads ? target : null);
        Tell(Released);
        if (leads) EndPress(point, click);
        else MeasurePinch();
    }

    private int Find(int finger)
    {
        for (var i = 0; i < fingers.Count; i++)
            if (fingers[i].Number == finger) return i;
        return -1;
    }

    private void Say(Vector2 point, Vector2 pressedAt, SceneObject? pressed, Vector2 delta = default)
    {
        Event.Position = point;
        Event.Delta = delta;
        Event.PressPosition = pressedAt;
        Event.Pressed = pressed;
        Event.Dragging = dragging;
        Event.Scroll = Vector2.Zero;
        Event.Pinch = 1;
    }

    private void Tell(Action<PointerEvent>? observers)
    {
        try
        {
            observers?.Invoke(Event);
        }
        catch (Exception exception)
        {
            Log.Error("An observer of the pointer failed", exception);
        }
    }

    /// <summary>Calls the handlers of one kind on an object.</summary>
    private static void Send<T>(SceneObject to, Action<Behaviour> call)
    {
        for (var i = 0; i < to.Behaviours.Count; i++)
            if (to.Behaviours[i] is T and Behaviour { Enabled: true } behaviour) Stage.Guard(behaviour, call);
    }
}
