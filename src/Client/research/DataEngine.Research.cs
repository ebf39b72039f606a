namespace Quorvel.Client;

/// <summary>What the people learn, and what battles must know of it.</summary>
public partial class DataEngine
{
    /// <summary>Finds what is being learned now, the first of it where it's several.</summary>
    public virtual string refreshUpgradingCivilizationID()
    {
        var records = d.db.At("civilizations");
        foreach (var name in records.Keys())
            if (records.Flag(name, "upgrading")) return cacheCivilizationID = name;
        return cacheCivilizationID = "";
    }

    /// <summary>The strength of strategies has changed: the next battle is fought with what the server knows.</summary>
    public virtual void tellStrategies()
    {
        sync.setStrategy();
        sync.hurry();
    }
}
