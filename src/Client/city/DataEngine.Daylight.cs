namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>The device's own time and date.</summary>
    public TimeProvider clock = TimeProvider.System;

    /// <summary>Calculates and stores the hours of today's sunrise and sunset at a position that is given in degrees.</summary>
    public virtual void sunInfo(float latitude, float longitude)
    {
        var declination = Sun.Declination(clock.GetLocalNow().DateTime);
        var half = Math.Tan(declination) * Math.Tan(latitude * 0.017453292f);
        var length = (float)(2 * (float)Math.Atan(half) / (2 * Math.PI) * 24 + 12);
        var (sunrise, sunset) = (12 - length * 0.5f, length * 0.5f + 12);
        if (allowDebug) xDebug.Log("本地日出时间为:" + sunrise);
        if (allowDebug) xDebug.Log("本地日落时间为:" + sunset);

        var location = player["location"];
        location.Set(
            ("allowLocation", true), ("sunRise", (int)sunrise), ("sunSet", (int)sunset), ("latitude", latitude * 100),
            ("longitude", longitude * 100));
    }

    /// <summary>Returns true by day. If the hours of sunrise and sunset aren't known, the day lasts from 6 a.m. to 6 p.m.</summary>
    public virtual bool dayOrNight()
    {
        var now = clock.GetLocalNow();
        var hour = now.Hour + now.Minute / 60f;
        var location = player["location"];
        return location?["allowLocation"] is { b: true }
            ? hour >= location["sunRise"].GetNumber() && hour <= location["sunSet"].GetNumber()
            : hour is >= 6 and <= 18;
    }
}
