using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The road for all marches from one place of the battle map to another. It is to the right of the straight line, as seen by the marching army, so
/// that armies from the other direction can pass.
/// </summary>
public class RTSMarchContainer : GameBehaviour
{
    public SceneObject startObj, endObj;

    /// <summary>The direction of the march in degrees, counterclockwise from east.</summary>
    public float forwardAngle;

    public float distance, height = 30, off1 = 6;

    /// <summary>The distance between the straight line and the middle of the road. If that line is vertical, the road is only half as far from it.</summary>
    public float offsetHeight => height + off1;

    private float aside;

    /// <summary>
    /// The road's y coordinate at the given x, both measured from the middle of the road. The road curves away from the straight line and
    /// comes back to it at the end.
    /// </summary>
    public float RoadAt(float x) => distance > 0 ? aside * 4 * x * x / (distance * distance) : 0;

    /// <summary>Lays the road from one place of the map to another, and returns its direction in degrees.</summary>
    public virtual float setInitPoints(SceneObject s1, SceneObject e1)
    {
        (startObj, endObj) = (s1, e1);
        var (from, way) = (s1.Position, e1.Position - s1.Position);
        var middle = from + way / 2;
        distance = new Vector2(way.X, way.Y).Length();
        if (way.X == 0)
        {
            forwardAngle = way.Y >= 0 ? 90 : 270;
            aside = offsetHeight / 2;
            middle.X += way.Y >= 0 ? aside : -aside;
        }
        else
        {
            var angle = MathF.Atan2(way.Y, way.X);
            forwardAngle = float.RadiansToDegrees(angle < 0 ? angle + 2 * MathF.PI : angle);
            aside = offsetHeight;
            middle += new Vector3(aside * MathF.Sin(angle), -aside * MathF.Cos(angle), 0);
        }
        Object.Position = middle;
        Object.LocalEuler = Object.LocalEuler with { Z = forwardAngle };
        Object.Size = new Vector2(distance, height);
        return forwardAngle;
    }

    /// <summary>Call this after one of the two places has moved.</summary>
    public virtual void manualUpdate() => setInitPoints(startObj, endObj);
}
