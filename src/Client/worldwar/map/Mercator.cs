using System.Numerics;

namespace Quorvel.Client;

/// <summary>
/// The world as a square whose sides are 1: x runs from the 180th meridian eastward, y from the north down. Shapes keep their proportions.
/// </summary>
public static class Mercator
{
    private const float Radians = MathF.PI / 180;

    /// <summary>The highest latitude that is shown, both north and south.</summary>
    public const float HighestLatitude = 85.05f;

    /// <param name="latitude">In degrees, like the longitude.</param>
    public static Vector2 Place(float latitude, float longitude)
    {
        latitude = Math.Clamp(latitude, -HighestLatitude, HighestLatitude) * Radians;
        return new Vector2(longitude / 360 + 0.5f, 0.5f - MathF.Asinh(MathF.Tan(latitude)) / (2 * MathF.PI));
    }

    /// <summary>The latitude of places with this y, in radians.</summary>
    public static float Latitude(float y) => MathF.Atan(MathF.Sinh((0.5f - y) * 2 * MathF.PI));

    public static float Longitude(float x) => (x - 0.5f) * 2 * MathF.PI;
}
