/*
 * Lists the states in which the panels for marches, deployment, speed-ups, strikes and the memo
 * are shown, and hands them to the Looks base class. Each entry names a panel and a state and has
 * a step that prepares the game; some add a second step that works on the panel itself. The
 * preparing steps use SampleChoices, which points the shared map object at the sample arena and
 * sets its active place or march. That selection has to come before any code that reads
 * activeLocationID.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class MarchLooks() : Looks(
[
    new("cityDeployUI", "marches", game => game.Choose(2)),
    new("cityDeployUI", "nobody marches", game => game.Choose(7)),
    new("cityDeployUI", "routes of the brotherhood", game => game.Choose(3)["brotherhood"]["cities"][game.u.rtsMap.activeLocationID]["marchChannels"].SetField("c1", XSONObject.obj.With(
        ("startTime", game.d.serverTime - 30_000), ("duration", 120_000), ("ownerName", "Großmütterchen Ilse"), ("slotLeft", 3), ("slotTotal", 5)))),
    new("channelDeployUI", "from the camp", game => game.Choose(-1)),
    new("channelDeployUI", "army still fighting", game =>
    {
        game.RunBattle(0.5f, 2);
        game.Choose(-1);
    }),
    new("channelDeployUI", "from places", game => game.Choose(2), game => game.Press("channelDeployUI/cityList/allBtn")),
    new("channelDeployUI", "nobody stays", game => game.Choose(2), game => game.On<RTSDeployUI>("channelDeployUI").cityItemList[1].chooseAll()),
    new("channelDeployUI", "strong defenders", game => game.Choose(9), game => game.Press("channelDeployUI/cityList/allBtn")),
    new("channelDeployUI", "everybody has left a place", game => game.Choose(3), game =>
    {
        var map = game.u.rtsMap;
        var left = map.getPlayerDeployableCities().keys[0];
        map.getPlayerCity(left).SetField("deployData", XSONObject.obj);
        // The soldiers were removed directly in the map's data, so the panel is told to read it
        // again.
        map.rtsLocationDeploy.channelDeployUI.Get<RTSDeployUI>().refresh();
    }),
    new("channelDeployUI", "nobody to send", game => game.Choose(2)["player"].SetField("cities", XSONObject.obj)),
    new("useAccelerateUI", "payable", game => game.ChooseMarch()),
    new("useAccelerateUI", "too expensive", game =>
    {
        game.ChooseMarch();
        game.d.db["playerInfo"].SetField("gem", 1);
    }),
    new("bombUI", "ready", game => game.Arm(-1)),
    new("bombUI", "ready later", game => game.Arm(400_000)),
    new("bombUI", "no weapon", game => game.Choose(3)),
    new("bombUI", "nobody there", game =>
    {
        // A wait of -1 sets the ready time one millisecond before now; 400_000 would set it 400
        // seconds ahead. Arm also selects the city that the next line empties.
        game.Arm(-1);
        game.u.rtsMap.getCity(game.u.rtsMap.activeLocationID).SetField("deployTotal", 0);
    }),
    new("bombUI", "fellows there", game =>
    {
        game.Arm(-1);
        var city = game.u.rtsMap.activeLocationID;
        // The owner is someone else but has the player's own brotherhood ID, which makes him a
        // fellow.
        game.u.rtsMap.getCity(city)["ownerInfo"].Set(("uuid", "a friend"), ("ubid", game.getUBID()));
        game.u.rtsMap.getBroCity(city)["deployData"].SetField("a friend", XSONObject.obj);
    }),
    new("rtsMemoUI", "memo", game => game.Choose(1)),
]);

/// <summary>Selects a place or a march on the sample arena's map, as the player would.</summary>
public static class SampleChoices
{
    /// <summary>Chooses a city by its number, or a rally point if the number is below 0.</summary>
    public static XSONObject Choose(this DataEngine game, int city)
    {
        var arena = game.OpenArena();
        var ids = game.d.db["gameSettings"]["RTSLocations"].keys;
        game.u.rtsMap.arenaDataPointer = arena;
        // Numbers count from 0 and skip rally points, so 2 is the third ordinary city. A number
        // past the last city throws.
        game.u.rtsMap.activeLocationID = city < 0 ? ids.First(id => id.Contains("rally")) : ids.Where(id => !id.Contains("rally")).ElementAt(city);
        return arena;
    }

    public static void ChooseMarch(this DataEngine game)
    {
        // City 2 must have a march of the player, because the first one is taken. Its ID and its
        // data must come from the same entry.
        var marches = game.Choose(2)["player"]["cities"][game.u.rtsMap.activeLocationID]["marchData"];
        (game.u.rtsMap.activeMarchID, game.u.rtsMap.activeMarchInfo) = (marches.keys[0], marches[0]);
    }

    /// <summary>Gives the player a weapon that is ready after the given number of milliseconds, and chooses a city to strike.</summary>
    public static void Arm(this DataEngine game, long wait) =>
        game.Choose(3)["player"]["cities"][0].SetField("weaponAvailableUntil", (game.rtsClock.IsSet ? game.u.rtsMap.now : game.d.serverTime) + wait);
}
