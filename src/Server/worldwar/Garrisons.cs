using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The soldiers who defend a city no matter who holds it. How many and how strong they are depends only on the city's stars.</summary>
public static class Garrisons
{
    /// <summary>How full the garrison's camps are in a city with one star. The first army that a newcomer can send there should beat the garrison.</summary>
    private const double Town = 0.5;

    private static readonly BSONObject[] units = [.. Enumerable.Range(1, 5).Select(Make)];

    /// <summary>The barracks level that unlocks soldiers like those of the garrison.</summary>
    private static int Level(int stars) => stars == 1 ? 3 : 4 * stars;

    /// <summary>A copy of the garrison, with all attributes of its soldiers.</summary>
    public static BSONObject Of(int stars) => units[stars - 1].Copy();

    public static long Value(int stars) => Troops.Value(units[stars - 1]);

    private static BSONObject Make(int stars)
    {
        var level = Level(stars);
        var made = Troops.Make(level, (long)(GameTables.Places(level) * (stars == 1 ? Town : 1)));
        foreach (var unit in made.list) unit.SetField("star", Math.Min(1 + level / 5, 5));
        return made;
    }
}
