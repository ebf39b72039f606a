namespace Quorvel.Client;

/// <summary>Finds the civilization that the player's people are learning, and tells the server when strategies have become stronger or weaker.</summary>
public partial class DataEngine
{
    /// <summary>Finds the civilization that is being learned now; the first one if there are several.</summary>
    public virtual string refreshUpgradingCivilizationID()
    {
        var records = d.db.At("civilizations");
        foreach (var name in records.Keys())
            if (records.Flag(name, "upgrading")) return cacheCivilizationID = name;
        return cacheCivilizationID = "";
    }

    /// <summary>Tells the server at once that the strength of strategies has changed, because battles are fought on the server.</summary>
    public virtual void tellStrategies()
    {
        sync.setStrategy();
        sync.hurry();
    }
}
