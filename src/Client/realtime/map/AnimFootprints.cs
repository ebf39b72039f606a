using System.Collections;
using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Now and then, an invisible walker crosses the land and leaves footprints that fade.</summary>
public class AnimFootprints : GameBehaviour
{
    private const float FirstPause = 5, Margin = 0.8f;

    /// <summary>Seconds since the last walk began, and seconds from one walk to the next.</summary>
    public float timer, nextGenerate;
    public bool allowGenerate;

    /// <summary>The minimum number of seconds from one walk to the next, and the maximum that is added at random.</summary>
    public float minInterval, randomInternal;

    public float stepDistance, footDistance, refWidth, refHeight;

    public override void OnEnabled() => (timer, nextGenerate) = (0, FirstPause);

    public override void OnFrame()
    {
        if (!allowGenerate) return;
        timer += Stage.Clock.Step;
        if (timer < nextGenerate) return;
        (timer, nextGenerate) = (0, minInterval + draw() * randomInternal);
        Run(generateAnimation());
    }

    /// <summary>Lets the walker cross the land once, along a curve. The walk ends early if the land is no longer shown.</summary>
    public virtual IEnumerator generateAnimation()
    {
        var half = new Vector2(refWidth, refHeight) * Margin / 2;
        var gap = draw() * 0.12f + 0.9f;
        var (startX, startY) = (draw() * 2 * half.X - half.X, draw() * 2 * half.Y - half.Y);
        var (endX, endY) = (goal(startX, half.X, 0.3f), goal(startY, half.Y, 0.5f));
        var bendX = Math.Clamp(startX + (draw() * 0.38f + 0.3f) * (endX - startX), -0.7f * half.X, 0.7f * half.X);
        var bendY = Math.Clamp(startY + (draw() * 0.38f + 0.3f) * (endY - startY), -0.7f * half.Y, 0.7f * half.Y);
        var (start, bend, end) = (new Vector3(startX, startY, 0), new Vector3(bendX, bendY, 0), new Vector3(endX, endY, 0));
        var (curve, steps) = (new Bezier(start, bend - start, default, end), (int)MathF.Round((Vector3.Distance(start, bend) + Vector3.Distance(bend, end)) / stepDistance));
        var waited = 0f;
        for (var step = 0; step <= steps - 3; step++)
        {
            for (; waited < gap; waited += Stage.Clock.Step)
            {
                if (!Object.ActiveInScene) yield break;
                yield return null;
            }
            waited = 0;
            var (place, next) = (curve.GetPointAtTime((step + 1f) / steps), curve.GetPointAtTime((step + 2f) / steps));
            var heading = calcRotationAngle(place, next);
            var (sin, cos) = MathF.SinCos(MathF.Atan2(next.Y - place.Y, next.X - place.X) - (draw() * 0.3f + 0.8f));
            var (right, turned) = (place + new Vector3(cos, sin, 0) * footDistance, heading * (draw() * 0.38f + 0.8f));
            if (place.X <= half.X && place.Y <= half.Y && right.X <= half.X && right.Y <= half.Y)
            {
                put("leftFootPrint", place, heading);
                Run(generateRightFoot(right, turned, gap / 2));
            }
            yield return null;
        }
    }

    public virtual IEnumerator generateRightFoot(Vector3 pos, float rot, float delay)
    {
        for (var waited = 0f; waited < delay; waited += Stage.Clock.Step) yield return null;
        if (Object.ActiveInScene) put("rightFootPrint", pos, rot);
    }

    /// <summary>By how many degrees to turn a footprint that points up, so that it points from one position to the next.</summary>
    public virtual float calcRotationAngle(Vector3 startPos, Vector3 endPos)
    {
        var (dx, dy) = (endPos.X - startPos.X, endPos.Y - startPos.Y);
        if (dx == 0 && dy == 0) return 0;
        var angle = float.RadiansToDegrees(MathF.Atan2(dy, dx)) - 90;
        return angle < -180 ? angle + 360 : angle;
    }

    /// <summary>Puts a footprint on the land. Prints that have faded are reused.</summary>
    private void put(string foot, Vector3 place, float turned)
    {
        SceneObject print = null;
        for (var at = 0; at < Object.Children.Count && print is null; at++)
            if (Object.Children[at] is { Active: false } faded && faded.Name == foot) print = faded;
        print ??= Stage.Templates.Instantiate("Objects/" + foot, Object);
        (print.LocalPosition, print.LocalEuler, print.LocalScale, print.Active) = (place, new Vector3(0, 0, turned), Vector3.One, true);
    }

    /// <summary>Chooses one coordinate of the point where a walk ends: the edge nearer to the start, or a random position in the other half.</summary>
    private float goal(float start, float half, float near)
    {
        var side = start >= 0 ? 1 : -1;
        return draw() > near ? side * half : side * Math.Max(side * start - half * (1 + draw()), -half);
    }

    private float draw() => Stage.Random.NextSingle();
}
