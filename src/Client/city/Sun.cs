namespace Quorvel.Client;

/// <summary>
/// The place on earth where the sun is at the zenith, in radians. Daylight in the city and night on the picture of the world follow from it.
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

    /// <summary>The sine of the sun's height above the horizon of a place, given in radians. Below 0 the sun has set.</summary>
    public float Height(float latitude, float longitude) =>
        MathF.Sin(latitude) * MathF.Sin(Latitude) + MathF.Cos(latitude) * MathF.Cos(Latitude) * MathF.Cos(longitude - Longitude);
}
