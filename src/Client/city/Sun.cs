namespace Quorvel.Client;

/// <summary>
/// Latitude and longitude, in radians, of the place on Earth where the sun is at the zenith. They determine where it is night on the world map.
/// </summary>
public readonly record struct Sun(float Latitude, float Longitude)
{
    public static Sun At(DateTime universalTime) => new(Declination(universalTime), (float)((0.5 - universalTime.TimeOfDay.TotalDays) * 2 * Math.PI));

    /// <summary>The latitude at which the sun passes through the zenith on the given day.</summary>
    public static float Declination(DateTime now)
    {
        var year = (now - new DateTime(now.Year, 3, 21)).TotalDays / 365;
        if (year < 0) year++;
        return (float)Math.Asin(0.39874906601157145 * Math.Sin((float)(year * 2 * Math.PI)));
    }

    /// <summary>
    /// The sine of the sun's height above the horizon; negative at night. Latitude and longitude of the observer are in radians.
    /// </summary>
    public float Height(float latitude, float longitude) =>
        MathF.Sin(latitude) * MathF.Sin(Latitude) + MathF.Cos(latitude) * MathF.Cos(Latitude) * MathF.Cos(longitude - Longitude);
}
