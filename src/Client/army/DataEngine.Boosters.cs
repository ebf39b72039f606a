namespace Quorvel.Client;

/// <summary>Boosters: items that make soldiers stronger for a day or a week.</summary>
public partial class DataEngine
{
    /// <summary>The percentage by which boosters strengthen the player's soldiers.</summary>
    public virtual int getUnitItemAtkBuff(string unitType) => boosters(d.db, unitType, "Atk");
    public virtual int getUnitItemHealthBuff(string unitType) => boosters(d.db, unitType, "Health");

    /// <summary>The fraction by which boosters strengthen the soldiers in the given player's record.</summary>
    public virtual float getUnitItemAtkBuff(XSONObject pointer, string unitType) => boosters(pointer, unitType, "Atk") / 100f;
    public virtual float getUnitItemHealthBuff(XSONObject pointer, string unitType) => boosters(pointer, unitType, "Health") / 100f;

    /// <summary>
    /// How many milliseconds the running booster has left; 0 if none is running. If several are running, the one that comes first in
    /// <see cref="boosterNames"/> counts.
    /// </summary>
    public virtual long getUnitItemAtkBuffCountdown(string unitType) => boosterLeft(unitType, "Atk");
    public virtual long getUnitItemHealthBuffCountdown(string unitType) => boosterLeft(unitType, "Health");

    /// <summary>How many milliseconds the effect of an item such as "DoubleLoot" still lasts; 0 or less if it isn't active.</summary>
    public virtual long getPlayerItemV2Countdown(string pkgName) => player.Long("advancedBuff", pkgName) - d.serverTime;

    private static string[] boosterNames(string unitType, string value) =>
        ["all" + value + "7Day", unitType + value + "7Day", "all" + value + "1Day", unitType + value + "1Day"];

    private int boosters(XSONObject player, string unitType, string value)
    {
        var (ends, effects, sum) = (player["buff"], d.db.At("gameSettings", "itemControl"), 0);
        foreach (var name in boosterNames(unitType, value))
            if (ends.At(name) is { } end && end.Long() >= d.serverTime) sum += effects.Int(name, "buffEffect");
        return sum;
    }

    private long boosterLeft(string unitType, string value)
    {
        foreach (var name in boosterNames(unitType, value))
            if (d.db.Long("buff", name) - d.serverTime is >= 0 and var left) return left;
        return 0;
    }
}
