namespace Quorvel.Client;

/// <summary>Where on the earth the sun stands in the zenith, in radians: the hours of light in the city and the night on the world's picture follow it.</summary>
public readonly record struct Sun(float Latitude, float Longitude)
{
    public static Sun At(DateTime universalTime) => new(Declination(universalTime), (float)((0.5 - universalTime.TimeOfDay.TotalDays) * 2 * Math.PI));

    /// <summary>The latitude at which it passes through the zenith on a day.</summary>
    public static float Declination(DateTime now)
    {
        var year = (now - new DateTime(now.Year, 3, 21)).TotalDays / 365;
        if (year < 0) year++;
        return (float)Math.Asin(0.39874906601157145 * Math.Sin((float)(year * 2 * Math.PI)));
    }

    /// <summary>Sine of its height above the horizon of a place, in radians: below 0 it has set.</summary>
    public float Height(float latitude, float longitude) =>
        MathF.Sin(latitude) * MathF.Sin(Latitude) + MathF.Cos(latitude) * MathF.Cos(Latitude) * MathF.Cos(longitude - Longitude);
}
