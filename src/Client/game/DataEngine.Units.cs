namespace Quorvel.Client;

/// <summary>The player's soldiers.</summary>
public partial class DataEngine
{
    /// <summary>Counts anew what the soldiers at home take up.</summary>
    public virtual int updateCurrentPopulation() => 0;

    public virtual long calcMilitaryPower() => 0;
}
