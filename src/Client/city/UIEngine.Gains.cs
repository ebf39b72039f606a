namespace Quorvel.Client;

/// <summary>A value that goes up with a building's level: its name, what it is now, and how much is added.</summary>
public sealed record Gain(string Name, string Now, string More);

public partial class UIEngine
{
    /// <summary>
    /// For each value that a building's level can raise, the key of the text that names it. Values such as "maxBank" aren't listed: they limit
    /// how many buildings of one type the city can have, and are shown under the name of that type.
    /// </summary>
    private static readonly Dictionary<string, string> gainNames = new()
    {
        ["auto"] = "Production", ["print"] = "Alchemy", ["maxMoney"] = "MaxStorage", ["maxMaterial"] = "MaxStorage", ["maxTimeSand"] = "MaxStorage",
        ["maxCivRes"] = "MaxStorage", ["maxPopulation"] = "Population", ["maxSpies"] = "Spies", ["moreWorks"] = "Builders",
    };

    /// <summary>What the next level of the shown building raises.</summary>
    public virtual List<Gain> getActiveBuildingGains() => gainsOf(active, 1);

    /// <summary>
    /// What a building's present level has brought, in one line: a new kind of soldier, or the first value that it
    /// raised. Empty for a palace, because its levels unlock too much for one line.
    /// </summary>
    public string getLevelGain(XSONObject building) => building.Text("type") switch
    {
        "Palace" => "",
        "Barrack" => levelOf(building).Text("unlockUnit") is { Length: > 0 } unit ? getUnitShowNameByName(unit) : "",
        _ => gainsOf(building, 0) is [var gain, ..] ? gain.Name + " " + gain.More : "",
    };

    /// <summary>What a level raises compared with the level before it.</summary>
    /// <param name="above">0 for the building's present level, 1 for the next one.</param>
    private List<Gain> gainsOf(XSONObject building, int above)
    {
        var gains = new List<Gain>();
        if (levelOf(building, above) is not { } next) return gains;
        var now = levelOf(building, above - 1);
        foreach (var field in next.keys)
        {
            var more = next.Long(field) - now.Long(field);
            if (more <= 0 || gainName(field) is not { } name) continue;
            var times = field == "auto" ? hourly(building) : 1;
            // The table doesn't include the builders that every city has.
            var before = field == "moreWorks" ? i.getBuildingMaxUpgrade() : now.Long(field) * times;
            gains.Add(new Gain(name, getNumberText(before), "+" + getNumberText(more * times)));
        }
        return gains;
    }

    private string gainName(string field) => gainNames.TryGetValue(field, out var key) ? text(key)
        : field.StartsWith("max", StringComparison.Ordinal) && looks.ContainsKey(field[3..]) ? getBuildingNameByType(field[3..])
        : null;
}
