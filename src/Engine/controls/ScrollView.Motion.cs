using System.Numerics;

namespace Quorvel.Engine;

/// <summary>Scrolling by drag, throw and wheel.</summary>
public sealed partial class ScrollView : IPointerDrag, IPointerScroll
{
    private const float WheelStep = 64;

    /// <summary>How many seconds it takes a glide, the return from beyond an end, and scrolling by the wheel to lose two thirds of their speed.</summary>
    private const float GlideTime = 0.35f, ReturnTime = 0.08f, WheelTime = 0.06f;

    /// <summary>Speeds in units per second. Below the first, a glide ends. Above the second, a press stops the glide and does nothing else.</summary>
    private const float Slowest = 8, Catching = 80;

    private readonly Momentum momentum = new();
    private Motion? motion;
    private Vector2? aim;

    /// <summary>If true, the content glides on after a drag.</summary>
    public bool Inertia { get; set; } = true;

    private bool Moving => motion is { Enabled: true };

    /// <summary>Enabled only while the content moves, so that a view at rest needs no work per frame.</summary>
    private sealed class Motion(ScrollView view) : Behaviour
    {
        public override void OnDisplayFrame(float seconds) => view.Move(seconds);
    }

    public override void OnDisabled()
    {
        Rest();
        Place(Inside(offset));
    }

    bool IPointerDrag.TakesDrag(PointerEvent pointer) =>
        (Math.Abs(pointer.Delta.X) > Math.Abs(pointer.Delta.Y) ? Room.X : Room.Y) > 0;

    void IPointerDrag.OnDragStart(PointerEvent pointer)
    {
        Rest();
        momentum.Take();
        Start();
    }

    void IPointerDrag.OnDrag(PointerEvent pointer)
    {
        var moved = Object.FromScreen(pointer.Position - pointer.Delta) - Object.FromScreen(pointer.Position);
        var room = Room;
        moved = new Vector2(Pull(moved.X, offset.X, room.X, Object.Width), Pull(moved.Y, offset.Y, room.Y, Object.Height));
        momentum.Pull(moved);
        Place(offset + moved);
        ShowBars();
    }

    void IPointerDrag.OnDragEnd(PointerEvent pointer)
    {
        if (Inertia) momentum.LetGo();
        else momentum.Stop();
    }

    bool IPointerScroll.TakesScroll(PointerEvent pointer) => pointer.Pinch == 1 && Steps(pointer) != Vector2.Zero;

    void IPointerScroll.OnScroll(PointerEvent pointer)
    {
        momentum.Stop();
        aim = Inside((aim ?? offset) + Steps(pointer) * WheelStep);
        Start();
    }

    /// <summary>Stops a glide when the player presses. Returns true if it was so fast that he can only have meant to stop it.</summary>
    internal bool Catch()
    {
        var caught = momentum.Speed.Length() > Catching;
        momentum.Stop();
        aim = null;
        return caught;
    }

    /// <summary>
    /// How many steps the wheel scrolls in each direction. If the wheel only turns up and down, it scrolls sideways while Shift is held, or
    /// if the view can't scroll in any other direction.
    /// </summary>
    private Vector2 Steps(PointerEvent pointer)
    {
        var steps = new Vector2(pointer.Scroll.X, -pointer.Scroll.Y);
        var room = Room;
        if (steps.X == 0 && room.X > 0 && (room.Y <= 0 || Stage.Keyboard.Shift)) steps = new Vector2(steps.Y, 0);
        return new Vector2(room.X > 0 ? steps.X : 0, room.Y > 0 ? steps.Y : 0);
    }

    /// <summary>How far the content follows the finger. Beyond an end, it follows less and less.</summary>
    private static float Pull(float moved, float at, float room, float length)
    {
        if (room <= 0) return 0;
        var beyond = moved < 0 ? -at : at - room;
        return beyond <= 0 ? moved : moved * 0.5f * Math.Max(0, 1 - 2 * beyond / length);
    }

    private void Start()
    {
        motion ??= Object.Add(new Motion(this));
        motion.Enabled = true;
    }

    private void Rest()
    {
        momentum.Stop();
        aim = null;
        if (motion is not null) motion.Enabled = false;
    }

    private void Move(float seconds)
    {
        seconds = momentum.SecondsAlone(seconds);
        if (seconds <= 0) return;
        var (place, velocity) = (offset, momentum.Speed);
        if (aim is { } target)
        {
            target = Inside(target);
            place = Vector2.Lerp(target, offset, Left(seconds, WheelTime));
            if (Vector2.Distance(place, target) < 0.5f) (place, aim) = (target, null);
        }
        else
        {
            var room = Room;
            (place.X, velocity.X) = Glide(offset.X, velocity.X, room.X, seconds);
            (place.Y, velocity.Y) = Glide(offset.Y, velocity.Y, room.Y, seconds);
        }
        momentum.Speed = velocity;
        Place(place);
        ShowBars();
        if (aim is null && velocity == Vector2.Zero && offset == Inside(offset)) Rest();
    }

    private static (float Place, float Velocity) Glide(float place, float velocity, float room, float seconds)
    {
        var end = Math.Clamp(place, 0, room);
        if (place != end)
        {
            // A throw that goes beyond the end is slowed down there, and the content returns.
            velocity *= Left(seconds, ReturnTime / 2);
            place = end + (place - end) * Left(seconds, ReturnTime) + velocity * seconds;
            if (Math.Abs(place - end) < 0.5f || (Math.Abs(velocity) < Slowest && Math.Sign(place - end) != Math.Sign(place - end + velocity))) return (end, 0);
            return (place, Math.Abs(velocity) < Slowest ? 0 : velocity);
        }
        var left = Left(seconds, GlideTime);
        place += velocity * GlideTime * (1 - left);
        velocity *= left;
        return (place, Math.Abs(velocity) < Slowest ? 0 : velocity);
    }

    /// <summary>The share of a value that is left after the given seconds if it loses two thirds in each span of time.</summary>
    private static float Left(float seconds, float span) => MathF.Exp(-seconds / span);
}
