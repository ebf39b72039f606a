namespace Quorvel.Client;

/// <summary>
/// How much of a resource the city can hold, and in which kind of building. Also calculates how much of an amount
/// would be lost because the store is full, and whether the player can ever save enough to pay a price.
/// </summary>
public readonly struct StoreRoom(DataEngine i, string resource)
{
    /// <summary>
    /// The kind of building that stores the resource; null for a resource that has no limit. All buildings of this kind share one stock.
    /// </summary>
    public readonly string building = resource switch { "money" => "Treasury", "material" => "Warehouse", "timeSand" => "Palace", "civilizationRes" => "EvolutionLab", _ => null };

    public long size => building is null ? long.MaxValue : i.d.db.Long("playerInfo", resource, "maxPoints");

    /// <summary>
    /// What is in the store, and the prizes of a bet that the player is still looking at. Nothing else may take the room that his stake has left for them.
    /// </summary>
    public long filled => i.held(resource) + i.won(resource);

    /// <summary>How much more the store can hold. This is 0 if the player has bought more than fits into it.</summary>
    public long free => building is null ? long.MaxValue : Math.Max(0, size - filled);

    /// <summary>
    /// Whether the player can ever store more, by raising a building's level or adding
    /// another building, even if he must raise the palace's level first.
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
    /// How much of the amount would be lost now, because the store has no room for it. A loss
    /// of up to a thousandth of the store's size counts as 0: it isn't worth mentioning.
    /// </summary>
    public long Lost(long amount) => amount - free is var lost && lost > size / 1000 ? lost : 0;

    /// <summary>
    /// Like <see cref="Lost"/>, for actions where the game asks the player before something is lost. Here, a loss
    /// of up to a hundredth of the store's size counts as 0: it isn't worth a question.
    /// </summary>
    public long Regretted(long amount) => Lost(amount) is var lost && lost > size / 100 ? lost : 0;

    /// <summary>Whether the player has this much, or can save it up without a larger store.</summary>
    public bool Holds(long price) => price <= size || price <= i.held(resource);
}
