namespace Quorvel.Client;

/// <summary>A victory depends on how much of the enemy's army is destroyed, measured by the price of the soldiers.</summary>
public partial class DataEngine
{
    private const int MostStars = 3;

    private static readonly string[] starRates = ["s1Rate", "s2Rate", "s3Rate"];

    /// <summary>The percentage of the enemy's army that must be destroyed for the first, second or third star.</summary>
    public int getStarRate(int star) => star < 1 ? 0 : d.db.Int("gameSettings", "pvpControl", starRates[star - 1]);

    /// <summary>The percentage that was destroyed, and the percentage that one more star would have needed; null if all three were won.</summary>
    public (int Destroyed, int Needed)? getMissedStar(XSONObject report) => getMissedStar(report.Int("stars"), counted(report));

    public (int Destroyed, int Needed)? getMissedStar(int stars, int counted) => stars >= MostStars ? null : (getDestroyed(stars, counted), getStarRate(stars + 1));

    /// <summary>The percentage of the enemy's army that a battle has destroyed.</summary>
    public int getDestroyed(XSONObject report) => getDestroyed(report.Int("stars"), counted(report));

    /// <summary>A report doesn't count borrowed soldiers who fell, so the percentage is corrected to fit the report's stars.</summary>
    private int getDestroyed(int stars, int counted) => Math.Clamp(counted, getStarRate(stars), stars >= MostStars ? 100 : getStarRate(stars + 1) - 1);

    private static int counted(XSONObject report) => (int)(100 * report.Long("defenderWarValue") / Math.Max(1, report.Long("defenderTotalValue")));
}
