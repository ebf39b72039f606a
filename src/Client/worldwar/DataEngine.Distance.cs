/*
 * Finds the great-circle distance by the spherical law of cosines, working in radians and turning
 * the resulting angle back into degrees.
 */
namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>The distance in kilometers between two places, whose coordinates are in hundredths of a degree.</summary>
    public virtual float getDistance(int lat1, int lng1, int lat2, int lng2)
    {
        double a = deg2rad(lat1 / 100f), b = deg2rad(lat2 / 100f), turn = deg2rad((double)(lng1 / 100f - lng2 / 100f));
        var cosine = Math.Sin(a) * Math.Sin(b) + Math.Cos(a) * Math.Cos(b) * Math.Cos(turn);
        // For equal places, rounding can lift the cosine just above 1, where Acos gives NaN. A
        // degree is 60 nautical miles, so the factors make it about 111.19 km.
        return (float)(rad2deg(Math.Acos(Math.Min(cosine, 1))) * 60.0 * 1.1515f * 1.609344f);
    }

    public virtual float deg2rad(float degrees) => (float)(degrees * Math.PI / 180);
    public virtual float deg2rad(double degrees) => (float)(degrees * Math.PI / 180);
    public virtual float rad2deg(float radians) => (float)(radians * 180f / Math.PI);
    public virtual float rad2deg(double radians) => (float)(radians * 180 / Math.PI);
}
