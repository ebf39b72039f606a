using System.Numerics;

namespace Quorvel.Engine;

/// <summary>
/// The mouse and the fingers. All points are screen points: <see cref="View.FromPixel"/> converts the window's pixels to them. The first
/// finger presses and drags; together with a second one it pinches.
/// </summary>
public sealed partial class Pointer
{
    /// <summary>The mouse's number. Fingers have other numbers.</summary>
    public const int Mouse = 0;

    /// <summary>How far the pointer may move and still count as holding still. A shaking hand moves it while it presses.</summary>
    private const float Slack = 9;

    /// <summary>After this many seconds without a movement or a press, the player may be away.</summary>
    private const double LeftAfter = 15;

    private readonly Stage stage;
    private double lastUsed;
    private readonly List<Finger> fingers = new(10);

    internal Pointer(Stage stage) => this.stage = stage;

    private readonly record struct Finger(int Number, Vector2 Point);

    /// <summary>The last event, for code that calls a handler directly.</summary>
    public PointerEvent Event { get; } = new();

    /// <summary>
    /// Increases with every press and release, and when a key presses a control. Screens that notice an increase
    /// update themselves, because the press may have changed what they show.
    /// </summary>
    public int Touches { get; private set; }

    /// <summary>True when no mouse or finger has moved or pressed for so long that the player may be away. The wheel and the keys don't count.</summary>
    public bool IsLeft => stage.Clock.Seconds - lastUsed > LeftAfter;

    /// <summary>True while a mouse button or a finger is down.</summary>
    public bool IsDown => fingers.Count > 0;

    /// <summary>Raised for every press before any object handles it. Observers can't stop the press.</summary>
    public event Action<PointerEvent>? Pressed;

    /// <summary>Raised for every release before any object handles it. Observers can't stop the release.</summary>
    public event Action<PointerEvent>? Released;

    public void Press(Vector2 point, int finger = Mouse)
    {
        // If the finger still counts as down, its release was never reported, for instance because it happened outside the window.
        if (Find(finger) >= 0) Lift(finger, point, click: false);
        lastUsed = stage.Clock.Seconds;
        if (finger == Mouse) mouse = point;
        fingers.Add(new Finger(finger, point));
        Touches++;
        var hit = stage.At(point);
        CountClicks(point);
        touchedAt = lastUsed;
        Say(point, point, hit);
        Tell(Pressed);
        if (leader is null) BeginPress(finger, point, hit);
        // Another finger may have stayed down after the last press: the two can pinch again.
        MeasurePinch();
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

    /// <summary>Ends every press and drag without a click, for instance when the window is no longer the active one.</summary>
    public void Cancel()
    {
        while (fingers.Count > 0) Lift(fingers[^1].Number, fingers[^1].Point, click: false);
    }

    /// <summary>Forgets all objects, because their scene has ended.</summary>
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

    private static void Send<T>(SceneObject to, Action<Behaviour> call)
    {
        for (var i = 0; i < to.Behaviours.Count; i++)
            if (to.Behaviours[i] is T and Behaviour { Enabled: true } behaviour) Stage.Guard(behaviour, call);
    }
}
