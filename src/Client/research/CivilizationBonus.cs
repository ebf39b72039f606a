namespace Quorvel.Client;

/// <summary>The permanent bonus that all soldiers of certain types get once the player's people have learned a civilization.</summary>
public sealed record CivilizationBonus(string Stat, int Gain, string[] Soldiers)
{
    private static readonly string[] onLand = ["lightInfantry", "heavyInfantry", "cavalry", "longRange"], onLandAndSea = [.. onLand, "navy"];

    private static readonly Dictionary<int, CivilizationBonus> all = new()
    {
        [2] = new("atk", 5, ["heavyInfantry"]),
        [6] = new("atk", 10, onLand),
        [9] = new("morale", 10, onLandAndSea),
        [12] = new("armor", 5, onLandAndSea),
        [13] = new("united", 10, onLandAndSea),
        [31] = new("atk", 100, Names.Units),
        [36] = new("miss", 20, Names.Units),
        [37] = new("atk", 300, Names.Units),
    };

    /// <summary>Null if soldiers gain nothing.</summary>
    public static CivilizationBonus Of(int number) => all.GetValueOrDefault(number);
}
