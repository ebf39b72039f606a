using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Asks the server for the records of the cities: first for all of them, then for those that may have changed.</summary>
public partial class DataEngine
{
    /// <summary>The ids of the cities that <see cref="checkUnvalidCitiesData"/> last asked for.</summary>
    public BSONObject cityNeedUpdateID = BSONObject.arr;

    private Routine cityCache;

    /// <summary>
    /// Waits until the player's own city is on the screen, then makes his lists of the world's cities and asks the server for their records.
    /// </summary>
    public virtual IEnumerator buildCityCache()
    {
        while (!enableFrameUpdate || !u.sceneLoaded) yield return null;
        yield return finished(renewCityCache);
        yield return finished(queryTargetCities);
    }

    public virtual void queryTargetCities()
    {
        var query = BSONObject.obj;
        queryNearbyCities(query);
        queryOccupiedCities(query);
        queryMajorCities(query);
        r.queryCitiesData(query);
    }

    public virtual void queryNearbyCities(BSONObject query)
    {
        var key = getLocationKey();
        if (!cityLists["nearby"].HasField(key)) setNearbyCitiesID();
        query.Set(("queryNearby", true), ("locationKey", key), ("NearbyUCIDList", cityLists["nearby"][key].ToBSONObject()));
    }

    public virtual void queryOccupiedCities(BSONObject query) => query.Set(("queryOccupied", true), ("uuid", getUUID()), ("ubid", getUBID()));

    public virtual void queryMajorCities(BSONObject query) => query.SetField("queryMajor2", true);

    /// <summary>Asks for the cities that have no record yet or whose protection has ended, and for the war's ranks if "updateRank" is set.</summary>
    public virtual IEnumerator checkUnvalidCitiesData(BSONObject par) => finished(() => checkUnvalidCitiesDataThread(par));

    public virtual void checkUnvalidCitiesDataThread(BSONObject par)
    {
        var old = BSONObject.arr;
        if (tsLocationPointer is { } distances)
            foreach (var id in distances.keys)
                if (isCityNeedUpdate(id)) old.Add(id);
        cityNeedUpdateID = old;
        if (allowDebug) xDebug.Log($"cityNeedUpdateID {old.Count} {old}");
        // Asks even if the list is empty, because the answer also has the player's own cities.
        r.queryCitiesDataByIDs(Row.Of(("updateRank", par["updateRank"].b), ("requestedCitiesID", old)));
    }
}
