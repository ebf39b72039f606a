namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>
    /// What the player gets fills the room that is left; the rest is lost. A stock above the limit, from parts that were bought, keeps what it has.
    /// Returns what was booked: that is what the player is told.
    /// </summary>
    internal long earn(string resource, long amount)
    {
        var booked = new StoreRoom(this, resource).Fitting(amount);
        if (booked != 0) incResource(resource, booked);
        return booked;
    }

    /// <summary>Brings in what a bank has printed, once it is due. What finds no room waits there until there is some. Returns what was booked.</summary>
    internal long harvest(XSONObject bank)
    {
        if (bank.Long("harvestTime") is not (not 0 and var due) || d.serverTime < due) return 0;
        var (printed, booked) = (bank.Long("harvestMoney"), earn("money", bank.Long("harvestMoney")));
        if (booked == printed) bank.Set(("printing", false), ("harvestTime", 0));
        // Banks ask every few seconds, and each change is saved and uploaded.
        else if (booked > 0) bank.SetField("harvestMoney", printed - booked);
        return booked;
    }

    /// <summary>Adds to one of the player's resources, by its name. False when there is no such resource.</summary>
    internal bool incResource(string resource, long amount)
    {
        switch (resource)
        {
            case "money": incMoney(amount); return true;
            case "material": incMaterial(amount); return true;
            case "timeSand": incTimeSand(amount); return true;
            case "civilizationRes": incCivilizationRes(amount); return true;
            case "gem": incGem(amount); return true;
            case "exp": incExp(amount); return true;
            default: return false;
        }
    }
}
