namespace Quorvel.Client;

/// <summary>The player's favorite cities. His other devices get them, too.</summary>
public partial class DataEngine
{
    public const int MostFavourites = 10;

    public virtual bool isCityFavoriate(string ucid) => d.db.At("citiesCache", "fav")?.HasField(ucid) == true;

    /// <summary>Adds a city to the favorites. Returns false if the list is already full.</summary>
    public virtual bool addCityToFavoriate(string ucid)
    {
        lock (Database.gate)
        {
            if (cityLists["favList"].Count >= MostFavourites) return false;
            cityLists["favList"].Add(ucid);
            cityLists["fav"].SetField(ucid, 1);
        }
        keepFavourites();
        return true;
    }

    public virtual bool deleteCityFromFavoriate(string ucid)
    {
        lock (Database.gate)
        {
            if (!isCityFavoriate(ucid)) return false;
            cityLists.SetField("favList", listOf(cityLists["favList"].list.Select(id => id.str).Where(id => id != ucid)));
            cityLists["fav"].RemoveField(ucid);
        }
        keepFavourites();
        return true;
    }

    /// <summary>
    /// Saves the favorites. They are part of the city cache, whose changes aren't saved automatically, because the game can rebuild everything else in it.
    /// </summary>
    private void keepFavourites()
    {
        XSONObject.setWritable("citiesCache", true);
        saveAndUpload();
    }
}
