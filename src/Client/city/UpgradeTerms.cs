namespace Quorvel.Client;

/// <summary>
/// What the player needs for a level of a building, and whether he meets each requirement. The upgrade screen shows this, and
/// <see cref="Building.upgrade"/> checks it before it takes the price.
/// </summary>
public readonly struct UpgradeTerms(DataEngine i, string type, int lv)
{
    private readonly XSONObject row = i.d.db.At("Buildings", type, "lv" + lv);

    /// <summary>False beyond the highest level.</summary>
    public bool exists => row is not null;

    /// <summary>The price in material, reduced by the king's bonus.</summary>
    public long price => row is null ? 0 : Round.ToLong(row.Long("buildMaterial") * i.bm.getKingBuildingResBuff(type));
    public long seconds => row is null ? 0 : Round.ToLong(row.Long("buildTime") * i.bm.getKingBuildingTimeBuff(type));

    public int playerLv => row.Int("unlockPres");
    public int palaceLv => row.Int("unlockPalaceLv");

    /// <summary>The number of the civilization that the people must have learned; 0 for none.</summary>
    public int civilization => row.Int("unlockCiv");

    /// <summary>For barracks: how many stars the newest type of soldiers must have earned. The previous level unlocked this type.</summary>
    public int stars => before.Int("starNeed");
    public string soldiers => before.Text("unlockUnit");

    public bool canPay => i.held("material") >= price;
    public bool hasPlayerLv => i.d.db.Int("playerInfo", "prestigeLv") >= playerLv;
    public bool hasPalace => i.d.db.Int("buildings", "palaceLv") >= palaceLv;
    public bool hasCivilization => civilization == 0 || new CivilizationTerms(i, civilization).isKnown;
    public bool hasStars => i.d.db.At("units", i.d.db.Text("Units", soldiers, "unitType"), "star") is not { } star || star.Int() >= stars;

    /// <summary>
    /// Whether the upgrade may begin. This doesn't check whether the building is already being upgraded, because the screens offer no
    /// upgrade during that time.
    /// </summary>
    public bool met => exists && canPay && type switch
    {
        "Palace" => hasPlayerLv,
        "Barrack" => hasPalace && hasCivilization && hasStars,
        "Bank" or "Factory" or "BlackSuite" => hasPalace && hasCivilization,
        _ => hasPalace,
    };

    private XSONObject before => i.d.db.At("Buildings", type, "lv" + (lv - 1));
}
