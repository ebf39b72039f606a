namespace Quorvel.Client;

/// <summary>
/// What the player needs for one more building of a type, and whether he has it. The shop shows the answers, and they are checked
/// again when the player places the building.
/// </summary>
public readonly struct BuildTerms(DataEngine i, string type)
{
    public int count => i.d.db.Int("buildings", Building.counter(type, "Nr"));

    /// <summary>How many buildings of the type the palace allows at its present level.</summary>
    public int limit => limitAt(palaceNow);

    /// <summary>Whether the player has as many as the palace allows at its present level.</summary>
    public bool isFull => count >= limit;

    /// <summary>Whether one more may be built now. Some types may be built only once, whatever the palace allows.</summary>
    public bool hasRoom => count < (type is "Palace" or "Cemetery" or "ForeignMinistry" or "Intelligence" ? 1 : limit);

    /// <summary>The price in material.</summary>
    public long price => i.d.db.Long("Buildings", type, "lv1", "buildMaterial");
    public bool canPay => i.held("material") >= price;

    /// <summary>Whether there is a palace level that allows one more.</summary>
    public bool exists => nextPalace > 0;

    /// <summary>The palace level that one more building requires, whether or not the palace has reached it.</summary>
    public int palaceLv => Math.Max(i.d.db.Int("Buildings", type, "lv1", "unlockPalaceLv"), nextPalace);

    public bool hasPalace => palaceNow >= palaceLv;

    /// <summary>The lowest palace level that allows one more; 0 if none does.</summary>
    private int nextPalace
    {
        get
        {
            var standing = count;
            for (var lv = 1; type != "Palace" && i.d.db.At("Buildings", "Palace", "lv" + lv) is not null; lv++)
                if (limitAt(lv) > standing) return lv;
            return 0;
        }
    }

    private int palaceNow => i.d.db.Int("buildings", "palaceLv");

    private int limitAt(int palaceLv) => type == "Palace" ? 1 : i.d.db.Int("Buildings", "Palace", "lv" + palaceLv, "max" + type);
}
