/*
 * Fills the game's fields for the world war without asking a server. LoadWar first moves the
 * player to Paris, so that the list of nearby cities fits the new location, and gives each city a
 * record made by City. It then hands the nearest ones to the player and ends with the special
 * cities, the nations' war status and two rankings made by Ranks. City derives everything from the
 * city's id, so the same id gives the same kind of city in each run.
 */
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>
/// The world's cities in the middle of the war, as a player in Paris sees them. Some can be attacked now. Most are held by players from the city's own
/// nation, and a few by the player himself.
/// </summary>
public static class SampleWar
{
    private const long Minute = 60_000;

    private static readonly string[] holders = ["Old Baron", "Silent Fox", "Iron Duchess", "Proud Mason", "花子", "ليلى", "Großmütterchen Ilse"];
    private static readonly string[] brotherhoods = ["Vienna Guard", "Keepers of the Lantern", "Wölfe des Nordens", "東京"];

    /// <param name="held">How many of the nearest cities are the player's.</param>
    public static void LoadWar(this DataEngine game, int held = 3)
    {
        var player = game.d.db["playerInfo"];
        player.Set(("nation", "FR"), ("location", new XSONObject("""{"latitude":4885,"longitude":235}""")));
        game.countryCityMap ??= GeographyTables.Tree("countryCityMap").ToXSONObject();
        // The nation and location must be set before this call, because the nearby list is read
        // below by the location's key.
        game.updateCityCacheOnLocationChange();
        game.initCitiesDataReceieved = true;
        game.cityXSON = XSONObject.obj;
        foreach (var id in game.cityData.keys) game.cityXSON.AddField(id, City(game, id));

        var lists = game.d.db["citiesCache"];
        lists.Set(("favList", XSONObject.arr), ("fav", XSONObject.obj));
        // If fewer cities are nearby than asked for, the player simply gets fewer; the loop below
        // counts what was found.
        var own = lists["nearby"][game.getLocationKey()].list.Take(held).Select(id => id.str).ToList();
        var (loot, occupied) = (XSONObject.obj, XSONObject.arr);
        for (var at = 0; at < own.Count; at++)
        {
            occupied.Add(own[at]);
            var city = game.cityXSON[own[at]];
            city.SetField("ownerList3", XSONObject.arr);
            city["ownerList3"].Add(game.d.uuid);
            // The first city's time passed 20 minutes ago, and a rival has points there; the
            // others have 300 minutes left.
            city.SetField("pu2", game.d.serverTime + (at == 0 ? -20 : 300) * Minute);
            if (at == 0) city["battleScore"].SetField("rival", XSONObject.obj.With(("score", 9)));
            // Loot left is 0, 2, 4 and so on. Only the third city has a countdown, which ends in
            // seven seconds, so a test that needs it must hold at least three.
            loot.AddField(own[at], XSONObject.obj.With(("lootLeft", at * 2), ("countdown", at == 2 ? game.d.serverTime + 7000 : 0)));
        }
        lists.SetField("occupied", occupied);
        player["king"].SetField("occupiedCitiesData", loot);
        game.specialCityList = null;
        game.sortSpecialCities();
        game.nationWarStatus = new XSONObject("""{"DE":true,"JP":true,"BR":true}""");
        // The player is fourth with 4,812,000 - 3 * 91,000 = 4,539,000 points. Every third entry,
        // beginning with the first, has no brotherhood, and his is one of them.
        game.wwPlayerRankArray = Ranks(50, at => Row.Of(("nation", "FR"), ("username", at == 3 ? game.u.getPlayerName() : holders[at % 7]), ("score", 4_812_000 - at * 91_000))
            .With(at % 3 == 0 ? [] : [("brotherhood", Row.Of(("brotherhoodIcon", "bro" + (1 + at % 9)), ("brotherhoodName", brotherhoods[at % 4])))]));
        game.wwBrotherhoodRankArray = Ranks(30, at => Row.Of(("brotherhoodNation", "DE"), ("brotherhoodName", brotherhoods[at % 4]), ("brotherhoodIcon", "bro" + (1 + at % 9)), ("score", 412 - at * 11))
            .With(("occupied", lists["nearby"][game.getLocationKey()].ToBSONObject())));
    }

    /// <summary>Makes a city's record. About a fifth of all cities can be attacked now, and about a quarter have no holder.</summary>
    private static XSONObject City(DataEngine game, string id)
    {
        // A number from 0 to 999 computed from the id's letters. string.GetHashCode wouldn't do,
        // because .NET changes its results from one process to the next.
        var (city, kind) = (game.cityData[id], (int)(id.Aggregate(7u, static (sum, letter) => sum * 31 + letter) % 1000));
        var free = kind % 4 == 0;
        // For multiples of 5 the time passed 10 to 58 minutes ago. For others it lies ahead, from
        // 4.4 minutes for kind 1 to about 23 hours for kind 999.
        var record = Row.Of(("pu2", game.d.serverTime + (kind % 5 == 0 ? -10 - kind % 49 : kind * 1.4 + 3) * Minute), ("lv", 1 + kind % 10), ("battling", BSONObject.arr), ("battleHistory", BSONObject.arr));
        record.AddField("ownerList3", BSONObject.arr);
        record.AddField("ownerInfo3", BSONObject.obj);
        record.AddField("battleScore", BSONObject.obj);
        if (!free)
        {
            record["ownerList3"].Add("somebody");
            record["ownerInfo3"].Set(("nation", city.Text("co")), ("username", holders[kind % 7]), ("brotherhoodNation", city.Text("co")));
            if (kind % 3 > 0) record["ownerInfo3"].AddField("brotherhood", Row.Of(("brotherhoodName", brotherhoods[kind % 4]), ("brotherhoodIcon", "bro" + (1 + kind % 9))));
        }
        // This holds for multiples of 10. Kind 10, for example, is held by "Proud Mason", and the
        // player trails the rival there by 5 to 9.
        if (kind % 5 == 0 && kind % 2 == 0) record["battleScore"].Set((game.d.uuid, Row.Of(("score", 5))), ("rival", Row.Of(("score", 9))));
        return record.ToXSONObject();
    }

    private static XSONObject Ranks(int count, Func<int, BSONObject> entry)
    {
        var list = BSONObject.arr;
        for (var at = 0; at < count; at++) list.Add(entry(at));
        return list.ToXSONObject();
    }
}
