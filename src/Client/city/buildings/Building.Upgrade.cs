namespace Quorvel.Client;

/// <summary>How a building grows. A new building has level 0 until its first level is finished.</summary>
public abstract partial class Building
{
    /// <summary>
    /// Whether the city records the highest level that any building of this type has reached. If false, it records the level that was reached last.
    /// </summary>
    protected virtual bool countsHighest => true;

    /// <summary>Pays for the next level and begins it. If something is missing, nothing happens: the upgrade screen has already said what is missing.</summary>
    public virtual void upgrade()
    {
        var terms = new UpgradeTerms(i, type, record.Int("lv") + 1);
        if (!terms.met) return;
        player["material"]["curPoints"].IncNumber(-terms.price);
        record.Set(("upgrading", true), ("upgradeUntil", i.d.serverTime + terms.seconds * 1000));
        i.sync.setBuilding();
        i.syncLocalDB();
    }

    /// <summary>Whether the people have learned the civilization that a level requires.</summary>
    public virtual bool checkCivilization(int nextLv) => new UpgradeTerms(i, type, nextLv).hasCivilization;

    /// <summary>Finishes the next level if its time is up. Returns whether it did.</summary>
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
        // Some quests open only while the building has exactly this level. They are opened at once, because updateQuests only marks the quests for a
        // later check, and by then gems may have finished the next level, too.
        i.tk?.openQuestsOf(counter("Lv"), lv);
        i.updateQuests();
    }

    /// <summary>Gives the player what the new level brings, such as more storage space.</summary>
    protected virtual void onLevel(int lv, XSONObject row) { }

    /// <summary>How much more the building can hold at this level than at the one before.</summary>
    protected long growth(int lv, string field) => levelRow(lv).Long(field) - levelRow(lv - 1).Long(field);
}
