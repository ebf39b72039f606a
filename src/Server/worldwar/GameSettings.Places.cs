/*
 * Holds two fixed lists of places and turns the second into a settings tree. The ids in the first
 * become the keys of "specialCityList" in WorldWar; CityPlace looks a city up there by id, and a
 * match replaces the attack window, holder limit and score that its stars would give.
 */
using Quorvel.Client;

namespace Quorvel.Server;

public static partial class GameSettings
{
    /// <summary>The capitals that the whole world watches.</summary>
    private static readonly string[] SpecialCities =
    [
        "a5b8f6b4-9274-4c7e-b816-35b776e160ee", "ea708771-1956-47f8-898d-340f4a7eec35", "94a32db2-76b9-4e32-92f7-0c164cce6864",
        "311a2b66-b419-4a34-9184-6f676e158657", "52abcab2-0336-4621-95fc-de57144c3fbe", "37162860-cb02-4f7f-94c1-cca0f169dcd1",
        "9bc896f1-bbb2-4155-bcca-ebaa4d0cb6f1",
    ];

    /// <summary>The places of the real-time map and their countries; troops gather at the rally points.</summary>
    private static readonly (string Id, string Country)[] MapPlaces =
    [
        ("rome", "IT"), ("athens", "GR"), ("paris", "FR"), ("london", "UK"), ("madrid", "ES"), ("lisbon", "PT"), ("berlin", "DE"), ("vienna", "AT"),
        ("stockholm", "SE"), ("moscow", "RU"), ("kyiv", "UA"), ("istanbul", "TR"), ("cairo", "EG"), ("carthage", "TN"), ("marrakesh", "MA"),
        ("timbuktu", "ML"), ("axum", "ET"), ("jerusalem", "IL"), ("baghdad", "IQ"), ("isfahan", "IR"), ("samarkand", "UZ"), ("delhi", "IN"),
        ("lhasa", "CN"), ("xian", "CN"), ("beijing", "CN"), ("karakorum", "MN"), ("seoul", "KR"), ("kyoto", "JP"), ("angkor", "KH"), ("malacca", "MY"),
        ("rallywest", ""), ("rallyeast", ""), ("rallysouth", ""),
    ];

    /// <summary>
    /// Each id becomes a key and is then looked up again for its country, so ids must be unique.
    /// The icon depends on the id alone: "rome" gives "IT" and "city", while "rallywest" gives an
    /// empty country and "rally".
    /// </summary>
    private static BSONObject Locations() => Row.Each(MapPlaces.Select(place => place.Id), id => Row.Of(
        ("co", MapPlaces.First(place => place.Id == id).Country), ("icon", id.Contains("rally") ? "rally" : "city")));
}
