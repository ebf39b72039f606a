namespace Quorvel.Client;

/// <summary>What it costs to join two scrolls into a compound one, and whether the player can pay for it.</summary>
public readonly struct CraftTerms(DataEngine i, string craftID, int number = 1)
{
    /// <summary>The compound scroll's row in its table; null for an unknown scroll.</summary>
    public readonly XSONObject row = i.d.db.At("CompoundScrolls", craftID);

    public readonly string com1 = i.u.getScrollCraftCom1ID(craftID), com2 = i.u.getScrollCraftCom2ID(craftID);

    public long money => row.Long("money") * number;
    public long timeSand => row.Long("timeSand") * number;

    public bool hasCom1 => has(com1);
    public bool hasCom2 => has(com2);
    public bool hasMoney => i.held("money") >= money;
    public bool hasTimeSand => i.held("timeSand") >= timeSand;

    public bool met => row is not null && number > 0 && i.d.db.At("compoundScrolls", craftID) is not null && hasCom1 && hasCom2 && hasMoney && hasTimeSand;

    private bool has(string scroll) => i.d.db.At("scrolls", scroll, "lv1Count") is { } held && held.Long() >= number;
}
