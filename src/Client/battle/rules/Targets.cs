namespace Quorvel.Client;

/// <summary>
/// Whom a soldier strikes, and how well. Each type of soldiers has its favorites, which change when the type advances to a higher phase
/// (see <see cref="DataEngine.advanceUnit"/>).
/// </summary>
public sealed class Targets
{
    private const int light = 0, heavy = 1, cavalry = 2, longRange = 3, airForce = 4, navy = 5;

    /// <param name="Weight">How likely the type is to be chosen, compared with the others. The weight counts once for each living legion of the type.</param>
    /// <param name="Multiplier">A factor for the damage of a strike against this type.</param>
    public readonly record struct Target(int Type, int Weight, float Multiplier = 1);

    private static readonly (int Striker, int FirstPhase, int LastPhase, Targets Targets)[] all =
    [
        (light, int.MinValue, 5, new(new(heavy, 5), new(cavalry, 4), new(light, 1))),
        (light, 6, int.MaxValue, new(new(heavy, 4), new(cavalry, 3), new(light, 3))),
        (heavy, int.MinValue, 2, new(new(heavy, 6), new(cavalry, 4))),
        (heavy, 3, 4, new(new(heavy, 6), new(cavalry, 4, 1.6f))),
        (heavy, 5, int.MaxValue, new(new(heavy, 4), new(cavalry, 3), new(light, 3))),
        (cavalry, 1, int.MaxValue, new(new(heavy, 5), new(cavalry, 4), new(light, 1))),
        (longRange, 1, 2, new(new(heavy, 3), new(cavalry, 1), new(light, 3), new(longRange, 3))),
        (longRange, 3, 3, new(new(heavy, 2), new(cavalry, 3, 1.5f), new(light, 2), new(longRange, 3))),
        (longRange, 4, 4, new(new(heavy, 1), new(cavalry, 3, 1.5f), new(airForce, 3, 1.5f), new(longRange, 3))),
        (airForce, 1, 1, new(new(heavy, 2), new(cavalry, 2, 1.3f), new(light, 2), new(longRange, 2), new(airForce, 1), new(navy, 1))),
        (airForce, 2, 2, new(new(heavy, 2), new(cavalry, 2, 1.3f), new(light, 2), new(longRange, 2), new(airForce, 1, 1.3f), new(navy, 1))),
        (navy, 1, 1, new(new(heavy, 2), new(cavalry, 2), new(light, 2), new(longRange, 1), new(navy, 3))),
        (navy, 2, int.MaxValue, new(new(heavy, 2), new(cavalry, 2, 1.3f), new(light, 2), new(longRange, 2), new(airForce, 1, 1.3f), new(navy, 1, 1.3f))),
    ];

    private readonly Target[] targets;

    private Targets(params Target[] targets) => this.targets = targets;

    /// <summary>The targets for a type of soldiers in the given phase; null if these soldiers can't strike.</summary>
    public static Targets Of(int striker, int phase)
    {
        foreach (var row in all)
            if (row.Striker == striker && phase >= row.FirstPhase && phase <= row.LastPhase) return row.Targets;
        return null;
    }

    /// <summary>
    /// Uses a random number to choose the type to strike. Types with more weight or more living legions are chosen more often. Returns null if none of
    /// the favorites is alive: then the strike hits all legions.
    /// </summary>
    public Target? Choose(float dice, ReadOnlySpan<int> alive)
    {
        var weights = 0;
        foreach (var target in targets) weights += target.Weight * alive[target.Type];
        if (weights == 0) return null;
        float before = 0;
        for (var at = 0; at < targets.Length; at++)
        {
            var (type, weight, _) = targets[at];
            var end = before + alive[type] * (weight * (1f / weights));
            if (alive[type] >= 1 && (at == 0 || dice > before) && (dice <= end || at == targets.Length - 1)) return targets[at];
            before = end;
        }
        return null;
    }
}
