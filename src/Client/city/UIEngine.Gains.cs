namespace Quorvel.Client;

/// <summary>A value that a level raises: its name, what it is now, and how much is added.</summary>
public sealed record Gain(string Name, string Now, string More);

public partial class UIEngine
{
    /// <summary>How the levels' values are called. "maxBank" and the like are called as the buildings are.</summary>
    private static readonly Dictionary<string, string> gainNames = new()
    {
        ["auto"] = "Production", ["print"] = "Alchemy", ["maxMoney"] = "MaxStorage", ["maxMaterial"] = "MaxStorage", ["maxTimeSand"] = "MaxStorage",
        ["maxCivRes"] = "MaxStorage", ["maxPopulation"] = "Population", ["maxSpies"] = "Spies", ["moreWorks"] = "Builders",
    };

    /// <summary>What the next level of the shown building raises.</summary>
    public virtual List<Gain> getActiveBuildingGains()
    {
        var gains = new List<Gain>();
        if (levelOf(active, 1) is not { } next) return gains;
        var now = levelOf(active);
        foreach (var field in next.keys)
        {
            var more = next.Long(field) - now.Long(field);
            if (more <= 0 || gainName(field) is not { } name) continue;
            var times = field == "auto" ? hourly(active) : 1;
            // Every city has some builders, whatever its palace.
            var before = field == "moreWorks" ? i.getBuildingMaxUpgrade() : now.Long(field) * times;
            gains.Add(new Gain(name, getNumberText(before), "+" + getNumberText(more * times)));
        }
        return gains;
    }

    private string gainName(string field) => gainNames.TryGetValue(field, out var key) ? text(key)
        : field.StartsWith("max", StringComparison.Ordinal) && looks.ContainsKey(field[3..]) ? getBuildingNameByType(field[3..])
        : null;
}
