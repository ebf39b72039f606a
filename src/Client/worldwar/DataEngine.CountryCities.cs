namespace Quorvel.Client;

/// <summary>The great cities of each country, and the country of a place.</summary>
public partial class DataEngine
{
    private const int MostFound = 40;

    public virtual bool isCountryMajorCitiesExist(string country) => getCountryMajorCitiesID(country) is not null;

    /// <summary>The ids of a country's great cities; null for a country that has none.</summary>
    public virtual XSONObject getCountryMajorCitiesID(string country) => countryCityMap.At(country);

    public virtual int getCountryMajorCitiesIDCount(string country) => getCountryMajorCitiesID(country)?.Count ?? 0;

    /// <summary>The code of a country with cities whose name in the player's language begins like this; null if there is none.</summary>
    internal string findCountry(string name) =>
        name == "" ? null : countryCityMap.keys.FirstOrDefault(code => lng.getText(code).StartsWith(name, StringComparison.OrdinalIgnoreCase));

    /// <summary>The cities that are fought over and whose names begin with this, or else contain it.</summary>
    internal XSONObject findCities(string name) => new([.. cityData.keys.Where(id => name != "" && isFoughtOver(id) && cityXSON.HasField(id))
        .Select(id => (id, at: Math.Max(u.getCityName(id).IndexOf(name, StringComparison.OrdinalIgnoreCase), cityData.Text(id, "na").IndexOf(name, StringComparison.OrdinalIgnoreCase))))
        .Where(static city => city.at >= 0).OrderBy(static city => city.at).Take(MostFound).Select(static city => XSONObject.StringObject(city.id))]);

    /// <summary>The country of the city that is nearest to a place in hundredths of a degree.</summary>
    public virtual string calcPlayerNation(int longitude, int latitude) =>
        cityData.keys.Select(id => cityData[id]).MinBy(city => getDistance(latitude, longitude, city.Int("la"), city.Int("lo"))).Text("co");
}
