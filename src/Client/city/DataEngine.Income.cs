namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>
    /// Adds as much of a resource as the city can store; the rest is lost. A stock that purchases have raised above the limit stays as it
    /// is. Returns how much was added, because the player is told that amount.
    /// </summary>
    internal long earn(string resource, long amount)
    {
        var booked = new StoreRoom(this, resource).Fitting(amount);
        if (booked != 0) incResource(resource, booked);
        return booked;
    }

    /// <summary>
    /// Pays out the money that a bank has printed, if it is due. Money that the city can't store stays in the bank. Returns how much was paid out.
    /// </summary>
    internal long harvest(XSONObject bank)
    {
        if (bank.Long("harvestTime") is not (not 0 and var due) || d.serverTime < due) return 0;
        var (printed, booked) = (bank.Long("harvestMoney"), earn("money", bank.Long("harvestMoney")));
        if (booked == printed) bank.Set(("printing", false), ("harvestTime", 0));
        // Banks try this every few seconds, and each change is saved and uploaded. So nothing is written when nothing was paid out.
        else if (booked > 0) bank.SetField("harvestMoney", printed - booked);
        return booked;
    }

    /// <summary>Adds to the resource with the given name. Returns false if there is no such resource.</summary>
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
