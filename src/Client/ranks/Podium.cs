using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The first three of a list have medals.</summary>
public static class Podium
{
    private const int Medals = 3;

    /// <param name="place">From 1.</param>
    public static void ShowPlace(this Image medal, Text number, int place)
    {
        (number.Value, number.Instead) = (place.ToString(), place <= Medals ? "" : null);
        medal.Object.Active = place <= Medals;
        if (medal.Object.Active) medal.SpriteName = "SC" + place;
    }
}
