using System.Numerics;

namespace Quorvel.Client;

/// <summary>A cubic curve from p0 to p3. The control points are relative to the ends: p1 to p0, and p2 to p3.</summary>
public sealed class Bezier(Vector3 v0, Vector3 v1, Vector3 v2, Vector3 v3)
{
    public Vector3 p0 = v0, p1 = v1, p2 = v2, p3 = v3;

    private Vector3 b0, b1, b2, b3;
    private Vector3 cubic, square, linear;

    public Vector3 GetPointAtTime(float t)
    {
        CheckConstant();
        float t2 = t * t, t3 = t2 * t;
        return p0 + ((cubic * t3 + square * t2) + linear * t);
    }

    private void CheckConstant()
    {
        if (Same(p0, b0) && Same(p1, b1) && Same(p2, b2) && Same(p3, b3)) return;
        SetConstant();
        (b0, b1, b2, b3) = (p0, p1, p2, p3);
    }

    private void SetConstant()
    {
        var first = p0 + p1;
        var second = p3 + p2;
        linear = (first - p0) * 3;
        square = (second - first) * 3 - linear;
        cubic = p3 - p0 - linear - square;
    }

    private static bool Same(Vector3 a, Vector3 b)
    {
        var d = a - b;
        return d.Z * d.Z + (d.X * d.X + d.Y * d.Y) < 9.99999944e-11f;
    }
}
