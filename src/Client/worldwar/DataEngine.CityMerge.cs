namespace Quorvel.Client;

/// <summary>
/// Stores the records of cities that the server has sent, and updates what depends on them: the player's own cities and their loot, wars
/// between nations, the lists of cities, and the bonuses of the player's soldiers. This runs on another thread, so the game has to wait only
/// while the player's database is being changed.
/// </summary>
public partial class DataEngine
{
    /// <summary>The live records of the world's cities by id.</summary>
    public XSONObject cityXSON = XSONObject.obj;

    /// <summary>The ids of the special cities, which are worth more points than others.</summary>
    public XSONObject specialCityList;

    /// <summary>Merges the received cities. If the player has taken a city that isn't in the world's table, the merge stops there with an error.</summary>
    public virtual void handleCitiesData() => guard(() =>
    {
        takeRecords(nearbyCitiesData);
        setNearbyCitiesID();
        nearbyCitiesData = XSONObject.obj;

        takeRecords(occupiedCitiesData);
        lock (Database.gate) renewCityLoot(occupiedCitiesData);
        setOccupiedCitiesID(occupiedCitiesData);
        occupiedCitiesData = XSONObject.obj;

        takeRecords(majorCitiesData);
        majorCitiesData = XSONObject.obj;
        takeRecords(requestedCitiesData);
        requestedCitiesData = XSONObject.obj;
        // The armies are stored after the cities' records, because screens that show them also look up who holds the city.
        followHome(countSoldiersAtCities, () => ownArmies = receivedArmies);

        nationWarStatus = findNationWars();
        sortMajorCitiesByPU();
        sortSpecialCities();
        addCapitalNotification();
        u.ctlWorldWarUI?.dyPointerUpdate = true;
        bm.updateCityBuff();
    });

    public virtual void sortSpecialCities() => specialCityList = listOf(d.db["gameSettings"]["worldWarSettings"]["specialCityList"].keys);

    /// <summary>Does nothing: each merge finds the wars again.</summary>
    [Obsolete("Does nothing: kept as part of the public interface.")] public virtual void generateNationWarData() { }

    private void takeRecords(XSONObject received)
    {
        foreach (var id in received.keys)
        {
            var (before, now) = (cityXSON.At(id), received.HandOver(id));
            cityXSON.SetField(id, now);
            tellFight(id, before, now);
        }
    }

    /// <summary>Adds the loot of each city that the player has newly taken, and removes the loot of the cities that he has lost.</summary>
    private void renewCityLoot(XSONObject held)
    {
        var loot = heldCities;
        foreach (var id in held.keys)
        {
            var taken = held[id].Long("occupyTime3");
            if (loot[id] is { } known && known.Long("resetTime") == taken) continue;
            var most = kingLoot("star" + cityData[id].Int("st"))["maxLoot"].GetNumber();
            loot.SetField(id, XSONObject.obj.With(("lootLeft", most), ("resetTime", taken), ("countdown", 0)));
        }
        foreach (var lost in loot.keys.Where(id => !held.HasField(id)).ToArray()) loot.RemoveField(lost);
    }

    /// <summary>The nation of the brotherhood that holds a city, or of its holder if he has no brotherhood.</summary>
    /// <param name="city">Its live record.</param>
    internal static string nationHolding(XSONObject city)
    {
        var holder = city.At("ownerInfo3");
        return holder.Text(holder?.HasField("brotherhoodNation") == true ? "brotherhoodNation" : "nation");
    }

    /// <summary>The nations at war with the player's own. Two nations are at war while one holds the other's capital.</summary>
    private XSONObject findNationWars()
    {
        var (own, wars) = (getPlayerNation(), XSONObject.obj);
        foreach (var capital in capitalCountryMap.keys)
        {
            var (nation, holder) = (capitalCountryMap[capital].str, nationHolding(cityXSON.At(capital)));
            if (holder == "" || holder == nation) continue;
            if (nation == own) wars.SetField(holder, true);
            else if (holder == own) wars.SetField(nation, true);
        }
        return wars;
    }
}
