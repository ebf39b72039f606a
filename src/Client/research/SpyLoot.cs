namespace Quorvel.Client;

/// <summary>
/// What spies find on a march. The amounts of money, civilization points and time sand depend on the march's value and on
/// chance. The number of gems depends only on chance.
/// </summary>
public readonly record struct SpyLoot(long Money, long CivilizationRes, long TimeSand, long Gems)
{
    private const float LeastSand = 0.6f;

    public (string Resource, long Amount)[] Goods => [.. Stores, ("gem", Gems)];

    /// <summary>The loot that takes up space in the stores.</summary>
    public (string Resource, long Amount)[] Stores => [("money", Money), ("civilizationRes", CivilizationRes), ("timeSand", TimeSand)];

    public static SpyLoot Draw(DataEngine i, long value)
    {
        return Of(i, value, draw(0, 0.3f), draw(0, 0.3f), draw(0, 0.3f), draw(0.9f, 3), draw(0.9f, 3), draw(LeastSand, mostSand(i)), draw(1, 10));

        float draw(float least, float most) => (float)(least + i.random.NextDouble() * (most - least));
    }

    /// <summary>What the spies find on a march with average luck.</summary>
    public static SpyLoot Usual(DataEngine i, long value) => Of(i, value, 0.15f, 0.15f, 0.15f, 1.95f, 1.95f, (LeastSand + mostSand(i)) / 2, 5.5f);

    private static SpyLoot Of(DataEngine i, float value, float a, float b, float c, float money, float learning, float sand, float gems)
    {
        var rest = (1 - a - b - c) / 3;
        return new SpyLoot(
            (long)MathF.Floor(value * ((a + rest) * money)), (long)MathF.Floor(value * ((b + rest) * learning) / 10),
            Math.Min((long)MathF.Floor(value * ((c + rest) * sand) / 3.3f), i.d.db.Long("gameSettings", "spyTSMax")), (long)MathF.Floor(gems));
    }

    private static float mostSand(DataEngine i) => i.d.db.Int("gameSettings", "spyTSRatio") / 100f;
}
