using System.Globalization;

namespace Quorvel.Client;

/// <summary>
/// What the next step of a strategy costs, and whether the player can pay for it. The strategy's row on the screen shows these figures,
/// and the code that upgrades the strategy uses them, too.
/// </summary>
public readonly struct StrategyTerms
{
    private readonly DataEngine i;
    private readonly string name;
    private readonly XSONObject record, row, level;

    public StrategyTerms(DataEngine i, string name)
    {
        (this.i, this.name) = (i, name);
        (record, row) = (i.d.db.At("strategies", name), i.d.db.At("Strategies", name));
        var target = strength + step;
        if (record is not null && target <= most) level = i.d.db.At("Strategies", target.ToString(CultureInfo.InvariantCulture));
    }

    /// <summary>The player's own part of the strength, without his brotherhood's.</summary>
    public int strength => record.Int("raw");
    public int step => row.Int("upgradeStep");
    public int most => row.Int("maxStrength");

    public bool isRunning => record.Flag("upgrading");
    public bool isFull => record is not null && strength >= most;

    // The costs are 0 after the last step.
    public int material => level.Int("upgradeMaterial");
    public int civRes => level.Int("upgradeCivRes");
    public int seconds => level.Int("upgradeTime");

    public bool hasMaterial => i.held("material") >= material;
    public bool hasCivRes => i.held("civilizationRes") >= civRes;

    /// <summary>The level that the intelligence bureau must have for this strategy.</summary>
    public int bureauLv => i.d.db.Int("gameSettings", "strategyControl", name);
    public bool isOpen => i.d.db.Int("buildings", "intelligenceLv") >= bureauLv;

    public bool met => level is not null && !isRunning && hasMaterial && hasCivRes;
}
