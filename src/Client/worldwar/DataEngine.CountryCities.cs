using System.Globalization;

namespace Quorvel.Client;

/// <summary>The great cities of each country, and the country of a place.</summary>
public partial class DataEngine
{
    private const int MostFound = 40;

    /// <summary>A search for at least this many letters also finds them inside a word. Fewer letters would be in many names by chance.</summary>
    private const int FewestInside = 4;

    /// <summary>From this character on, a single character may be a whole word, as in Chinese.</summary>
    private const char FirstIdeograph = '\u2E80';

    /// <summary>Other codes by which people know a country.</summary>
    private static readonly Dictionary<string, string> otherCodes = new(StringComparer.OrdinalIgnoreCase) { ["GB"] = "UK", ["USA"] = "US", ["UAE"] = "AE" };

    public virtual bool isCountryMajorCitiesExist(string country) => getCountryMajorCitiesID(country) is not null;

    /// <summary>The ids of a country's great cities; null for a country that has none.</summary>
    public virtual XSONObject getCountryMajorCitiesID(string country) => countryCityMap.At(country);

    public virtual int getCountryMajorCitiesIDCount(string country) => getCountryMajorCitiesID(country)?.Count ?? 0;

    /// <summary>
    /// Finds a country by the first letters of its name in the player's language, or by a code that the tables don't use, such as "USA". Returns
    /// the country's code in the tables, or null if no country with great cities has such a name.
    /// </summary>
    internal string findCountry(string letters) =>
        letters == "" ? null : otherCodes.GetValueOrDefault(letters) ?? countryCityMap.keys.FirstOrDefault(code => placeIn(lng.getText(code), letters) == 0);

    /// <summary>The cities that are fought over and whose names contain these letters. Names that begin with the letters come first.</summary>
    internal XSONObject findCities(string letters) => new([.. cityData.keys.Where(id => letters != "" && isFoughtOver(id) && cityXSON.HasField(id))
        .Select(id => (id, at: Math.Max(placeIn(u.getCityName(id), letters), placeIn(cityData.Text(id, "na"), letters))))
        .Where(static city => city.at >= 0).OrderBy(static city => city.at).Take(MostFound).Select(static city => XSONObject.StringObject(city.id))]);

    /// <summary>
    /// The position of the letters in a name, regardless of accents, blanks and hyphens; -1 if the name doesn't contain them. Fewer than
    /// <see cref="FewestInside"/> letters are found only at the beginning of a word.
    /// </summary>
    private static int placeIn(string name, string letters)
    {
        var at = CultureInfo.InvariantCulture.CompareInfo.IndexOf(Dotted(name), Dotted(letters), CompareOptions.IgnoreCase | CompareOptions.IgnoreNonSpace | CompareOptions.IgnoreSymbols);
        // Some systems count the blank before a word as a part of what was found.
        var isChance = at > 0 && letters.Length < FewestInside && letters[0] < FirstIdeograph && char.IsLetter(name[at]) && char.IsLetter(name[at - 1]);
        return isChance ? -1 : at;

        // The comparison ignores accents, but it takes the Turkish ı for a letter of its own, not for an i without its dot.
        static string Dotted(string text) => text.Replace('ı', 'i');
    }

    /// <summary>The country of the city that is nearest to a place. The coordinates are in hundredths of a degree.</summary>
    public virtual string calcPlayerNation(int longitude, int latitude) =>
        cityData.keys.Select(id => cityData[id]).MinBy(city => getDistance(latitude, longitude, city.Int("la"), city.Int("lo"))).Text("co");
}
