using System.Numerics;

namespace Quorvel.Engine;

/// <summary>
/// The speed of something that a hand pulls along and lets go. It is the hand's own speed, however many events report its path and however many frames show it.
/// </summary>
public sealed class Momentum
{
    /// <summary>Seconds in which older movements lose two thirds of their weight, and after which a hand that holds still throws nothing.</summary>
    private const float Memory = 0.04f, Rest = 0.1f;

    private Vector2 way;
    private float since;
    private bool held, measures;

    /// <summary>In units per second.</summary>
    public Vector2 Speed { get; set; }

    public void Take() => (held, measures, way, since, Speed) = (true, false, default, 0, default);

    /// <summary>Nobody knows how long the first movement took: it only starts the clock.</summary>
    public void Pull(Vector2 by)
    {
        if (held && measures) way += by;
        measures = true;
    }

    public void LetGo() => held = false;

    public void Stop() => (held, way, Speed) = (false, default, default);

    /// <summary>Call this once in each displayed frame: it returns for how many of its seconds the thing moves by itself.</summary>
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
        // The hand had only a part of the frame in which it let go, but that doesn't make it slower.
        if (held || now.LengthSquared() > Speed.LengthSquared()) Speed = now;
        var byHand = held ? seconds : Math.Min(seconds, way.Length() / Speed.Length());
        (way, since) = (default, 0);
        return seconds - byHand;
    }
}
