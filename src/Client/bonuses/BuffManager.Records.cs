namespace Quorvel.Client;

/// <summary>The player's bonuses. They are worked out from the database and kept only in memory.</summary>
public partial class BuffManager
{
    public UIEngine u;
    public DataEngine i;

    /// <summary>What the player's cities add to the values of each unit type, in percent.</summary>
    public XSONObject lightInfantry, heavyInfantry, cavalry, longRange, airForce, navy;

    /// <summary>The council's bonus for the player's brotherhood, in hundredths of a percent.</summary>
    public XSONObject worldWar;

    public XSONObject resources;

    /// <summary>What the player's cities give for each of the twelve kinds of bonus, in percent.</summary>
    public XSONObject cityBuff;

    public int lvFactor;

    /// <summary>What the king's policies and equipment give, by name, in percent.</summary>
    public XSONObject kingPolicyBuff, kingEquipmentBuff;

    public virtual void init(DataEngine engine)
    {
        i = engine;
        u = engine.u;
        lightInfantry = none();
        heavyInfantry = none();
        cavalry = none();
        longRange = none();
        airForce = none();
        navy = none();
        worldWar = new XSONObject("""{"active":false,"buff":0,"matchBuff":0}""");
        cityBuff = XSONObject.obj;
        for (var kind = 1; kind <= 12; kind++) cityBuff.AddField(kind.ToString(), 0);
        resources = XSONObject.obj;
        updateKingBuff();
        updateResourceBuff();
        updateWorldWarBuff();

        static XSONObject none()
        {
            var record = XSONObject.obj;
            foreach (var stat in Names.Stats.Append("def")) record.AddField(stat, 0);
            return record;
        }
    }

    public virtual void update()
    {
        updateWorldWarBuff();
        updateResourceBuff();
    }

    /// <summary>The record of a unit type; null for an unknown name.</summary>
    public virtual XSONObject unitBuff(string unitType) => unitType switch
    {
        nameof(lightInfantry) => lightInfantry,
        nameof(heavyInfantry) => heavyInfantry,
        nameof(cavalry) => cavalry,
        nameof(longRange) => longRange,
        nameof(airForce) => airForce,
        nameof(navy) => navy,
        _ => null,
    };

    public virtual void updateWorldWarBuff()
    {
        var (ubid, buff, active) = (i.d.db.Text("interact", "ubid"), 0, false);
        var seats = i.d.db.At("councils", "current", "brotherhoods");
        for (var at = 0; ubid != "" && !active && at < seats?.Count; at++)
            if (seats[at].Text("ubid") == ubid) (buff, active) = (seats[at].Int("buff"), true);
        if (worldWar.Flag("active") != active || worldWar.Int("buff") != buff) worldWar.Set(("active", active), ("buff", buff), ("matchBuff", Round.ToInt(buff / 2f)));
    }

    public virtual float getWorldWarBuff() => worldWar.Flag("active") ? worldWar.Int("buff") / 100f / 100 : 0;
    public virtual float getWorldWarMatchBuff() => worldWar.Flag("active") ? worldWar.Int("matchBuff") / 100f / 100 : 0;

    public virtual float getPercent(int number) => number / 100f;
    public virtual float getPercent(long number) => number / 100f;
}
