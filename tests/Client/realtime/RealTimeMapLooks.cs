/*
 * Lists the views of the map's two place windows. Each view chooses its place through PressPlace,
 * and those of the city menu then open it in a second step. PressPlace builds a new sample arena,
 * stores the chosen ID in rtsMap.activeLocationID, and returns the arena, so that a view can still
 * change the record of that city.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class RealTimeMapLooks() : Looks(
[
    new("cityMenusUI", "own city", game => game.PressPlace(0), game => game.u.rtsMap.openCityMenuUI()),
    new("cityMenusUI", "free city", game => game.PressPlace(2), game => game.u.rtsMap.openCityMenuUI()),
    new("cityMenusUI", "rally point", game => game.PressPlace(-1), game => game.u.rtsMap.openCityMenuUI()),
    new("cityInfoUI", "own city under attack", game => game.PressPlace(0)),
    new("cityInfoUI", "a fellow member's city", game => game.PressPlace(1)),
    new("cityInfoUI", "free", game => game.PressPlace(2)),
    new("cityInfoUI", "a stranger's city with a weapon", game => game.PressPlace(3)["cities"][game.u.rtsMap.activeLocationID].Set(("buffType", "weapon"), ("memo", "Whoever helps me against the Iron Duchess may keep Delhi."))),
    new("cityInfoUI", "rally point", game => game.PressPlace(-1)),
]);

public static class ChosenPlace
{
    /// <summary>Opens the sample arena's map and chooses a place there: a city by its number, or a rally point if the number is below 0.</summary>
    public static XSONObject PressPlace(this DataEngine game, int city)
    {
        var arena = game.OpenArena();
        // The number's sign is compared first, so -1 keeps the rally points and takes the first,
        // while 2 takes the third city.
        var ids = arena["cities"].keys.Where(id => id.Contains("rally") == city < 0).ToList();
        game.u.rtsMap.activeLocationID = ids[Math.Max(0, city)];
        var at = game.u.rtsMap.cityList.Child(game.u.rtsMap.activeLocationID).LocalPosition;
        game.Stage.Screens.Find("battleGround").Get<CtlRTSZoom>().lookAt(new(at.X, at.Y), 420);
        return arena;
    }
}
