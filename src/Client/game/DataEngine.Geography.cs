namespace Quorvel.Client;

/// <summary>The world's tables, once they are loaded.</summary>
public partial class DataEngine
{
    /// <summary>Cities by their ids; the cities of a nation; its capital; the nation of a capital.</summary>
    public XSONObject cityData, countryCityMap, countryCapitalMap, capitalCountryMap;
}
