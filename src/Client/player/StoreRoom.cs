namespace Quorvel.Client;

/// <summary>
/// How much of a resource the city holds, and which buildings have room for it. Claims, sales and payments find
/// out here how much there would be no room for, and which price the player can't save up.
/// </summary>
public readonly struct StoreRoom(DataEngine i, string resource)
{
    /// <summary>
    /// The kind of building that stores the resource; null for a resource that needs no room. All buildings of this kind share one stock.
    /// </summary>
    public readonly string building = resource switch { "money" => "Treasury", "material" => "Warehouse", "timeSand" => "Palace", "civilizationRes" => "EvolutionLab", _ => null };

    public long size => building is null ? long.MaxValue : i.d.db.Long("playerInfo", resource, "maxPoints");

    /// <summary>The room that is left. It is 0 when the player has bought more than the store can hold.</summary>
    public long free => building is null ? long.MaxValue : Math.Max(0, size - i.held(resource));

    /// <summary>
    /// Whether the player can ever get more room, by raising a building's level or
    /// adding another one, even if that needs a higher palace first.
    /// </summary>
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
    /// How much of the amount there would be no room for now. Up to a thousandth of the
    /// store counts as nothing: the player isn't bothered with it.
    /// </summary>
    public long Lost(long amount) => amount - free is var lost && lost > size / 1000 ? lost : 0;

    /// <summary>
    /// Like <see cref="Lost"/>, for deeds that ask the player first. Up to a hundredth of the
    /// store, as much as the day's reward gives, isn't worth a question.
    /// </summary>
    public long Regretted(long amount) => Lost(amount) is var lost && lost > size / 100 ? lost : 0;

    /// <summary>The player has this much, or can save it up.</summary>
    public bool Holds(long price) => price <= size || price <= i.held(resource);
}
