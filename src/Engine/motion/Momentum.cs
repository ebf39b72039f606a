using System.Numerics;

namespace Quorvel.Engine;

/// <summary>
/// The speed of something that the player drags and lets go. It doesn't depend on how many events report the
/// movement, or on how many frames show it.
/// </summary>
public sealed class Momentum
{
    /// <summary>
    /// Memory: how many seconds it takes older movements to lose two thirds of their weight. Rest: if the hand has
    /// held still for this many seconds, the object stays where it is when the hand lets go.
    /// </summary>
    private const float Memory = 0.04f, Rest = 0.1f;

    private Vector2 way;
    private float since;
    private bool held, measures;

    /// <summary>In units per second.</summary>
    public Vector2 Speed { get; set; }

    public void Take() => (held, measures, way, since, Speed) = (true, false, default, 0, default);

    /// <summary>Adds a movement of the hand. The first one doesn't count, since nobody knows how long it took.</summary>
    public void Pull(Vector2 by)
    {
        if (held && measures) way += by;
        measures = true;
    }

    public void LetGo() => held = false;

    public void Stop() => (held, way, Speed) = (false, default, default);

    /// <summary>
    /// Call this once in each displayed frame, with the frame's length. Returns how many of these seconds the object
    /// moves by itself.
    /// </summary>
    public float SecondsAlone(float seconds)
    {
        if (seconds <= 0) return 0;
        since += seconds;
        if (way == default)
        {
            if (held && since >= Rest) Speed = default;
            return held ? 0 : seconds;
        }
        var now = Vector2.Lerp(way / since, Speed, MathF.Exp(-since / Memory));
        // In the frame in which the hand lets go, it moves for only a part of the time, so the speed measured there is too low. The
        // previous speed is kept unless it was even lower.
        if (held || now.LengthSquared() > Speed.LengthSquared()) Speed = now;
        var byHand = held ? seconds : Math.Min(seconds, way.Length() / Speed.Length());
        (way, since) = (default, 0);
        return seconds - byHand;
    }
}
