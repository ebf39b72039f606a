namespace Quorvel.Client;

/// <summary>What one more building of a type takes, and whether the player has it. The shop shows these answers; buying and placing ask them.</summary>
public readonly struct BuildTerms(DataEngine i, string type)
{
    public int count => i.d.db.Int("buildings", Building.counter(type, "Nr"));

    /// <summary>How many the shop offers at the palace's present level.</summary>
    public int limit => limitAt(palaceNow);

    /// <summary>The player has all that he may have now.</summary>
    public bool isFull => count >= limit;

    /// <summary>The city has room for one more. Some types stand only once, whatever the palace allows.</summary>
    public bool hasRoom => count < (type is "Palace" or "Cemetery" or "ForeignMinistry" or "Intelligence" ? 1 : limit);

    /// <summary>In material.</summary>
    public long price => i.d.db.Long("Buildings", type, "lv1", "buildMaterial");
    public bool canPay => i.held("material") >= price;

    /// <summary>False when the player has as many as any palace allows.</summary>
    public bool exists => nextPalace > 0;

    /// <summary>The palace level that one more takes, whether it is reached or not.</summary>
    public int palaceLv => Math.Max(i.d.db.Int("Buildings", type, "lv1", "unlockPalaceLv"), nextPalace);

    public bool hasPalace => palaceNow >= palaceLv;

    /// <summary>The first palace level that allows one more; 0 for none.</summary>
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
