namespace Quorvel.Client;

/// <summary>What the people learn, and what the server must know for battles.</summary>
public partial class DataEngine
{
    /// <summary>Finds what is being learned now; the first one if there are several.</summary>
    public virtual string refreshUpgradingCivilizationID()
    {
        var records = d.db.At("civilizations");
        foreach (var name in records.Keys())
            if (records.Flag(name, "upgrading")) return cacheCivilizationID = name;
        return cacheCivilizationID = "";
    }

    /// <summary>Tells the server that the strength of strategies has changed, as the next battle is fought with what it knows.</summary>
    public virtual void tellStrategies()
    {
        sync.setStrategy();
        sync.hurry();
    }
}
