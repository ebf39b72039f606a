namespace Quorvel.Client;

/// <summary>How a building grows. Its first level is built like all others, from level 0.</summary>
public abstract partial class Building
{
    /// <summary>The city remembers the highest level that a building of this type ever reached, else the last one.</summary>
    protected virtual bool countsHighest => true;

    /// <summary>Pays for the next level and begins it, if the player may have it. What is missing, the screens have shown before.</summary>
    public virtual void upgrade()
    {
        var lv = record.Int("lv") + 1;
        if (levelRow(lv) is not { } next || !isUnlocked(next) || !checkCivilization(lv)) return;
        var price = Round.ToLong(next.Long("buildMaterial") * i.bm.getKingBuildingResBuff(type));
        var seconds = Round.ToLong(next.Long("buildTime") * i.bm.getKingBuildingTimeBuff(type));
        var material = player["material"]["curPoints"];
        if (material.GetNumber() < price) return;

        material.IncNumber(-price);
        record.Set(("upgrading", true), ("upgradeUntil", i.d.serverTime + seconds * 1000));
        i.sync.setBuilding();
        i.syncLocalDB();
    }

    protected virtual bool isUnlocked(XSONObject next) => buildings.Int("palaceLv") >= next.Int("unlockPalaceLv");

    /// <summary>The player's people know what that level takes.</summary>
    public virtual bool checkCivilization(int nextLv) =>
        levelRow(nextLv).Int("unlockCiv") is var needed && (needed == 0 || i.d.db.Int("civilizations", "civilization" + needed, "curStat") == 1);

    /// <summary>True when a level has just been finished.</summary>
    public virtual bool checkUpgrade()
    {
        if (!isUpgradeDue(record)) return false;
        doUpgrade();
        return true;
    }

    protected virtual bool isUpgradeDue(XSONObject record) => record.Long("upgradeUntil") is not 0 and var until && i.d.serverTime >= until;

    public virtual void doUpgrade()
    {
        var lv = record.Int("lv") + 1;
        record.Set(("lv", lv), ("upgrading", false), ("upgradeUntil", 0));
        if (!countsHighest || lv > buildings.Int(counter("Lv"))) buildings.SetField(counter("Lv"), lv);
        if (levelRow(lv) is { } row)
        {
            onLevel(lv, row);
            i.incExp(row.Long("expGained"));
        }
        i.sync.setBuilding();
        i.syncLocalDB();
        i.updateQuests();
    }

    /// <summary>What a new level brings beside its number.</summary>
    protected virtual void onLevel(int lv, XSONObject row) { }

    /// <summary>How much more a level holds than the one before.</summary>
    protected long growth(int lv, string field) => levelRow(lv).Long(field) - levelRow(lv - 1).Long(field);
}
