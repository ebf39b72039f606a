namespace Quorvel.Client;

/// <summary>A battle is won by what it destroys of the enemy's army, measured by what the soldiers cost.</summary>
public partial class DataEngine
{
    private const int MostStars = 3;

    /// <summary>The percentage that brings the first, second or third star.</summary>
    public int getStarRate(int star) => star < 1 ? 0 : d.db.Int("gameSettings", "pvpControl", $"s{star}Rate");

    /// <summary>How far a battle came, and what one more star would have taken; null when it brought all three.</summary>
    public (int Destroyed, int Needed)? getMissedStar(XSONObject report)
    {
        var (lost, whole) = (report.Long("defenderWarValue"), report.Long("defenderTotalValue"));
        return getMissedStar(report.Int("stars"), whole == 0 ? 0 : (int)(100 * lost / whole));
    }

    public (int Destroyed, int Needed)? getMissedStar(int stars, int destroyed)
    {
        if (stars >= MostStars) return null;
        var needed = getStarRate(stars + 1);
        // Borrowed soldiers fall without being counted in a report: its stars tell better than the rest.
        return (Math.Clamp(destroyed, getStarRate(stars), needed - 1), needed);
    }
}
