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

    /// <summary>Stocks that were bought may lie above the store: then there is none.</summary>
    public long free => building is null ? long.MaxValue : Math.Max(0, size - i.held(resource));

    public long Fitting(long amount) => Math.Min(amount, free);

    /// <summary>What of it would find no room now. About a thousandth of a store nobody is asked, nor told.</summary>
    public long Lost(long amount) => amount - free is var lost && lost > size / 1000 ? lost : 0;

    /// <summary>So much that the player is asked first: a hundredth of a store, as the day's reward brings, isn't worth a question.</summary>
    public long Regretted(long amount) => Lost(amount) is var lost && lost > size / 100 ? lost : 0;

    /// <summary>The player has so much, or can save it.</summary>
    public bool Holds(long price) => price <= size || price <= i.held(resource);
}
