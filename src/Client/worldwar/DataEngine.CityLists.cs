using System.Globalization;

namespace Quorvel.Client;

/// <summary>
/// Lists of the world's cities and their distances from where the player lives. They are kept in "citiesCache", and made on other threads, so
/// the game has to wait only while a finished list is stored.
/// </summary>
public partial class DataEngine
{
    private const int CacheVersion = 20170301;

    /// <summary>The "st2" of great cities. Towns have a higher "st2", and cities with a lower one aren't fought over.</summary>
    private const int GreatCity = 10;

    /// <summary>
    /// How many degrees away a near city may be in each direction, and how many near cities are listed at most. The server relies on both
    /// numbers. The game's settings can contain a different number of degrees for a nation.
    /// </summary>
    public const int NearDegrees = 15, MostNear = 99;

    /// <summary>Where the player lives: latitude and longitude in hundredths of a degree. The lists are made for this place.</summary>
    public string locationKey = "";

    /// <summary>Whether the distances, the near cities and the great ones are up to date.</summary>
    public volatile bool citiesTSUpdated, citiesNearbyUpdated, citiesMajorUpdated;

    /// <summary>The versions of the stored lists, and whether each version has to be stored again.</summary>
    public volatile int tsCacheVersion, nearbyCacheVersion, majorCacheVersion;
    public volatile bool tsCacheVersionUpdate, nearbyCacheVersionUpdate, majorCacheVersionUpdate;

    /// <summary>Kilometers to each city that is fought over; null until they are known.</summary>
    public XSONObject tsLocationPointer => d.db.At("citiesCache", "ts", getLocationKey());

    private XSONObject cityLists => d.db["citiesCache"];

    /// <summary>How far away a near city may be in each direction, in hundredths of a degree.</summary>
    private int nearBox => 100 * (d.db.Int("gameSettings", "worldWarSettings", "nearDegrees", getPlayerNation()) is > 0 and var degrees ? degrees : NearDegrees);

    private (int Latitude, int Longitude) place => (player.Int("location", "latitude"), player.Int("location", "longitude"));

    public virtual string getLocationKey()
    {
        if (locationKey == "") locationKey = string.Create(CultureInfo.InvariantCulture, $"{place.Latitude},{place.Longitude}");
        return locationKey;
    }

    public virtual void updateCityCache()
    {
        updateCityLists(forceUpdate: false);
        syncLocalDBThread();
    }

    /// <summary>
    /// Call this when the player has moved: all distances are different now. If the world's tables haven't been read yet, the lists are
    /// made later.
    /// </summary>
    public virtual void updateCityCacheOnLocationChange()
    {
        if (cityData is not null) updateCityLists(forceUpdate: true);
    }

    private void updateCityLists(bool forceUpdate)
    {
        locationKey = "";
        updateMajorCitiesTS();
        setNearbyCitiesID();
        sortMajorCitiesByDistance(forceUpdate);
        XSONObject.setWritable("citiesCache", true);
    }

    /// <summary>
    /// Renews lists that were made from a different table of cities. The near cities are found so quickly that each start looks for them
    /// again.
    /// </summary>
    private void renewCityCache()
    {
        var stored = cityLists["ts"] is { Count: > 0 } places ? places[0].keys : null;
        var isOld = stored is null || !cityData.keys.Where(isFoughtOver).ToHashSet().SetEquals(stored);
        lock (Database.gate)
        {
            if (isOld) cityLists.Set(("ts", XSONObject.obj), ("major", XSONObject.arr));
            cityLists.SetField("nearby", XSONObject.obj);
        }
        updateCityCache();
    }

    public virtual void updateMajorCitiesTS()
    {
        var key = getLocationKey();
        XSONObject distances = null;
        if (tsCacheVersion != CacheVersion || !cityLists["ts"].HasField(key))
        {
            var home = place;
            distances = XSONObject.obj;
            foreach (var id in cityData.keys)
                if (isFoughtOver(id)) distances.AddField(id, Round.ToInt(distance(home, id)));
            (tsCacheVersion, tsCacheVersionUpdate) = (CacheVersion, true);
        }
        putForPlace("ts", key, distances);
        citiesTSUpdated = true;
    }

    /// <summary>Lists the near cities, beginning with the nearest. The farthest one is always left out, as it is on the server.</summary>
    public virtual void setNearbyCitiesID()
    {
        var key = getLocationKey();
        if (tsLocationPointer is null) updateMajorCitiesTS();
        XSONObject nearby = null;
        // Favorites from an old version of the lists may be cities that no longer exist, so they are removed. Version 0 only means that this
        // device has no lists yet.
        if (nearbyCacheVersion is not (0 or CacheVersion))
        {
            put("favList", XSONObject.arr);
            put("fav", XSONObject.obj);
        }
        if (nearbyCacheVersion != CacheVersion || !cityLists["nearby"].HasField(key))
        {
            var (home, box) = (place, nearBox);
            var distances = UCIDDistanceComparer.distances = cityData.keys.Where(id => isFoughtOver(id) && isNear(home, box, cityData[id])).ToDictionary(id => id, id => distance(home, id));
            var nearest = sorted(distances.Keys, new UCIDDistanceComparer());
            nearest = nearest[..Math.Clamp(nearest.Count - 1, 0, MostNear)];
            nearby = listOf(nearest);
            // If the game has just logged in again, it makes all lists once more.
            lock (Database.gate)
                if (tsLocationPointer is { } known) foreach (var id in nearest) known.SetField(id, (int)distances[id]);
            (nearbyCacheVersion, nearbyCacheVersionUpdate) = (CacheVersion, true);
        }
        putForPlace("nearby", key, nearby);
        citiesNearbyUpdated = true;

        static bool isNear((int Latitude, int Longitude) home, int box, XSONObject city) =>
            Math.Abs(city.Int("la") - home.Latitude) <= box && Math.Abs(city.Int("lo") - home.Longitude) <= box;
    }

    /// <summary>Lists the player's own cities: towns first, then great ones.</summary>
    /// <param name="held">The records of these cities, by id.</param>
    public virtual void setOccupiedCitiesID(XSONObject held)
    {
        UCIDStarComparer.stars = held.keys.ToDictionary(id => id, id => cityData[id].Int("st2"));
        var occupied = listOf(sorted(held.keys, new UCIDStarComparer()));
        if (occupied.ToString() != cityLists["occupied"]?.ToString()) put("occupied", occupied);
    }

    /// <summary>Lists the great cities of other nations, nearest first. An existing list stays as it is, unless "forceUpdate" is true.</summary>
    public virtual void sortMajorCitiesByDistance(bool forceUpdate)
    {
        if (forceUpdate || majorCacheVersion != CacheVersion || cityLists["major"] is not { Count: > 0 })
        {
            UCIDDistanceComparer.distances = cityData.keys.Where(isForeignGreatCity).ToDictionary(id => id, id => (float)getCityDeploayDistance(id));
            put("major", listOf(sorted(UCIDDistanceComparer.distances.Keys, new UCIDDistanceComparer())));
            (majorCacheVersion, majorCacheVersionUpdate) = (CacheVersion, true);
        }
        citiesMajorUpdated = true;
    }

    /// <summary>
    /// Sorts the great cities of other nations by the end of their protection, at most once every two minutes. If a city has no live
    /// record, it and all cities after it in the world's table are left out.
    /// </summary>
    public virtual void sortMajorCitiesByPU()
    {
        if (sortMajorTimer < 120) return;
        sortMajorTimer = 0;
        UCIDPUComparer.pus = cityData.keys.Where(isFoughtOver).TakeWhile(id => cityXSON.HasField(id)).Where(isForeignGreatCity).ToDictionary(id => id, opensAt);
        put("major", listOf(sorted(UCIDPUComparer.pus.Keys, new UCIDPUComparer())));
        citiesMajorUpdated = true;
        syncLocalDBThread();
    }

    /// <summary>Sorts the near cities by the end of their protection, at most once a minute. Each of them must have a live record.</summary>
    public virtual void sortNearbyCitiesIDByPU()
    {
        if (sortNearbyTimer < 60) return;
        sortNearbyTimer = 0;
        var key = getLocationKey();
        if (cityLists["nearby"][key] is not { } nearby) return;
        UCIDPUComparer.pus = nearby.list.Select(id => id.str).ToDictionary(id => id, opensAt);
        putForPlace("nearby", key, listOf(sorted(UCIDPUComparer.pus.Keys, new UCIDPUComparer())));
    }

    /// <summary>True if the city has no live record yet, or its protection has ended.</summary>
    public virtual bool isCityNeedUpdate(string ucid) => !cityXSON.HasField(ucid) || opensAt(ucid) <= d.serverTime;

    private bool isFoughtOver(string id) => cityData[id].Int("st2") >= GreatCity;

    private bool isForeignGreatCity(string id) => cityData[id] is var city && city.Int("st2") == GreatCity && city.Text("co") != getPlayerNation();

    private long opensAt(string id) => cityXSON[id].Long("pu2");

    private float distance((int Latitude, int Longitude) from, string id) => getDistance(from.Latitude, from.Longitude, cityData[id].Int("la"), cityData[id].Int("lo"));

    private static List<string> sorted(IEnumerable<string> ids, IComparer<string> order)
    {
        var list = ids.ToList();
        list.Sort(order);
        return list;
    }

    private static XSONObject listOf(IEnumerable<string> ids)
    {
        var list = XSONObject.arr;
        foreach (var id in ids) list.Add(id);
        return list;
    }

    private void put(string name, XSONObject list)
    {
        lock (Database.gate) cityLists.SetField(name, list);
        XSONObject.setWritable("citiesCache", true);
    }

    /// <summary>
    /// Stores a list for the given place and removes the lists of all other places. If the list is null, this only removes the others.
    /// </summary>
    private void putForPlace(string name, string key, XSONObject list)
    {
        var places = cityLists[name];
        if (list is null && places.Count == 1) return;
        lock (Database.gate)
        {
            if (list is not null) places.SetField(key, list);
            foreach (var other in places.keys.Where(other => other != key).ToArray()) places.RemoveField(other);
        }
        XSONObject.setWritable("citiesCache", true);
    }
}
