namespace Quorvel.Client;

/// <summary>The great cities of each country, and the country of a place.</summary>
public partial class DataEngine
{
    public virtual bool isCountryMajorCitiesExist(string country) => getCountryMajorCitiesID(country) is not null;

    /// <summary>Null for a country that has none.</summary>
    public virtual XSONObject getCountryMajorCitiesID(string country) => countryCityMap.At(country);

    public virtual int getCountryMajorCitiesIDCount(string country) => getCountryMajorCitiesID(country)?.Count ?? 0;

    /// <summary>The country of the city that is nearest to a place in hundredths of a degree.</summary>
    public virtual string calcPlayerNation(int longitude, int latitude) =>
        cityData.keys.Select(id => cityData[id]).MinBy(city => getDistance(latitude, longitude, city.Int("la"), city.Int("lo"))).Text("co");
}
