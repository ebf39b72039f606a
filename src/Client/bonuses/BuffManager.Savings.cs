namespace Quorvel.Client;

/// <summary>The king's discounts, as factors by which prices and times are multiplied.</summary>
public partial class BuffManager
{
    public virtual float getKingSpyTSBuff() => saved("trainSpyTSBuff");
    public virtual float getKingSpyMaterialBuff() => saved("trainSpyMaterialBuff");
    public virtual float getKingSpyMarchTimeBuff() => saved("spyMarchTimeBuff");
    public virtual float getKingAlchemyTimeBuff() => saved("alchemyTimeBuff");
    public virtual float getKingEvolveTimeBuff() => saved("evolveTimeBuff");
    public virtual float getKingTrainMoneyBuff() => saved("trainMoneyBuff");

    /// <summary>The category of a building. The king gives a separate discount for each category.</summary>
    public virtual string getBuildingType(string buildingType) => buildingType switch
    {
        "Bank" or "Treasury" or "Factory" or "Warehouse" => "Resource",
        "Barrack" or "BlackSuite" or "Camp" or "Cemetery" or "Intelligence" => "Military",
        _ => "Civilization",
    };

    public virtual float getKingBuildingResBuff(string type) => saved(getBuildingType(type) switch
    {
        "Military" => "militaryBuildingResBuff",
        "Resource" => "resourceBuildingResBuff",
        _ => "civBuildingResBuff",
    });

    /// <summary>Includes the discount from the package that speeds up building, while that package is active.</summary>
    public virtual float getKingBuildingTimeBuff(string type)
    {
        var king = kingPolicyBuff.Int(getBuildingType(type) switch
        {
            "Military" => "militaryBuildingTimeBuff",
            "Resource" => "resourceBuildingTimeBuff",
            _ => "civBuildingTimeBuff",
        });
        var package = i.d.db.Long("playerInfo", "advancedBuff", "ReduceBuildingTime") is not 0 and var until && until >= i.d.serverTime
            ? i.d.db.Int("gameSettings", "itemControlV2", "ReduceBuildingTime", "effect") : 0;
        return Math.Max(0, 1 - king / 100f - package / 100f);
    }

    private float saved(string field) => left(kingPolicyBuff.Int(field));

    /// <summary>The factor for a discount of the given percentage, such as 0.8 for 20 percent.</summary>
    private static float left(int percent) => Math.Max(0, 1 - percent / 100f);
}
