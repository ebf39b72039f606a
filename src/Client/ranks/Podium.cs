using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Shows a place in a list: as a medal for the first three, and as a number for all others.</summary>
public static class Podium
{
    private const int Medals = 3;

    /// <param name="place">The place, from 1.</param>
    public static void ShowPlace(this Image medal, Text number, int place)
    {
        var isMedal = place is > 0 and <= Medals;
        (number.Value, number.Instead) = (place.ToString(), isMedal ? "" : null);
        medal.Object.Active = isMedal;
        if (isMedal) medal.SpriteName = "SC" + place;
    }
}
