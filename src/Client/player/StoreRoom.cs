namespace Quorvel.Client;

/// <summary>
/// How much of a resource the city holds, and which buildings have room for it. Whoever claims, sells or pays asks here what would find no
/// room, and which price can't be saved up.
/// </summary>
public readonly struct StoreRoom(DataEngine i, string resource)
{
    /// <summary>What these buildings hold counts together; null for what needs no room.</summary>
    public readonly string building = resource switch { "money" => "Treasury", "material" => "Warehouse", "timeSand" => "Palace", "civilizationRes" => "EvolutionLab", _ => null };

    public long size => building is null ? long.MaxValue : i.d.db.Long("playerInfo", resource, "maxPoints");

    /// <summary>The room that is left: none when stocks that were bought exceed the store.</summary>
    public long free => building is null ? long.MaxValue : Math.Max(0, size - i.held(resource));

    /// <summary>Whether there can ever be more room: a building has a next level, or there may be one more, whatever palace that takes.</summary>
    public bool canGrow
    {
        get
        {
            if (building is null) return false;
            if (new BuildTerms(i, building).exists) return true;
            var buildings = i.d.db.At("buildings");
            for (var at = 0; at < buildings?.Count; at++)
                if (buildings[at].Text("type") == building && new UpgradeTerms(i, building, buildings[at].Int("lv") + 1).exists) return true;
            return false;
        }
    }

    public long Fitting(long amount) => Math.Min(amount, free);

    /// <summary>
    /// How much of the amount would find no room now. Up to a thousandth of the store counts as nothing:
    /// the player is neither asked nor told about it.
    /// </summary>
    public long Lost(long amount) => amount - free is var lost && lost > size / 1000 ? lost : 0;

    /// <summary>
    /// The same, where it is worth asking the player first: up to a hundredth of the store, as the
    /// day's reward brings, isn't worth a question.
    /// </summary>
    public long Regretted(long amount) => Lost(amount) is var lost && lost > size / 100 ? lost : 0;

    /// <summary>The player has this much, or can save it up.</summary>
    public bool Holds(long price) => price <= size || price <= i.held(resource);
}
