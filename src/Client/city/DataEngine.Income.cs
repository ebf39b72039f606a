namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>What buildings make fills the room that is left. A stock above it, of parts that were bought, keeps what it has.</summary>
    internal void earn(string resource, long amount)
    {
        if (resourceVacancy(resource) > 0) incResource(resource, amount);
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
