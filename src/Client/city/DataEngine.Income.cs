namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>
    /// What the player gets fills the room that is left; the rest is lost. A stock above it, of parts that were bought, keeps what it has.
    /// Returns what was booked: that is what he is told.
    /// </summary>
    internal long earn(string resource, long amount)
    {
        var booked = new StoreRoom(this, resource).Fitting(amount);
        if (booked != 0) incResource(resource, booked);
        return booked;
    }

    /// <summary>Adds to what the player owns, by its name. False when there is no such resource.</summary>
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
