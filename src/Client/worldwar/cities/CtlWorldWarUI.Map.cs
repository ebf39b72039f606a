using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The world map behind the lists. It shows the player's home, and the cities of the open list in the colors of the nations that hold them. A sign marks
/// each city where the player has soldiers or is under attack.
/// </summary>
public partial class CtlWorldWarUI
{
    /// <summary>How many degrees of longitude the map shows: only the area around a place, or the whole world.</summary>
    private const float Region = 48, World = 360;

    /// <summary>
    /// The middle of the area that isn't covered by the bar at the top or the card with the lists, as fractions of the view's width and height.
    /// </summary>
    private static readonly Vector2 free = new(0.34f, 0.54f);

    [Scene] public WorldMap map;

    private (float Latitude, float Longitude) home => (i.d.db.Int("playerInfo", "location", "latitude") / 100f, i.d.db.Int("playerInfo", "location", "longitude") / 100f);

    public void glideTo(string ucid)
    {
        if (i.cityData.At(ucid) is { } city) map.GlideTo(city.Int("la") / 100f, city.Int("lo") / 100f);
    }

    /// <summary>Opens the map, which covers the player's city and its displays.</summary>
    private void openMap()
    {
        u.buildingUI.Covered = u.mainUI.Covered = true;
        map.Middle = i.lng.isArabic ? free with { X = 1 - free.X } : free;
        map.Time = now;
        map.LookAt(home.Latitude, home.Longitude);
    }

    private void closeMap() => u.buildingUI.Covered = u.mainUI.Covered = false;

    private void showOnMap()
    {
        var cities = broOccupiedUI.Active ? ctlWWBroOccupied.activeDS.list.Select(static city => city.str).Where(i.cityXSON.HasField) : activeDS;
        map.Degrees = activeMode is "major" or "special" || broOccupiedUI.Active ? World : Region;
        map.Show([new(home.Latitude, home.Longitude, HolderColors.Own, u.getPlayerName(), "mapHome"), .. armies(),
            .. cities.OrderByDescending(id => i.cityData[id].Int("st")).Select(id => place(id))]);
    }

    private IEnumerable<MapPlace> armies()
    {
        for (var at = 0; at < i.cityXSON.Count; at++)
            if (i.ownArmies.HasField(i.cityXSON.keys[at]) || i.isUnderAttack(i.cityXSON[at])) yield return place(i.cityXSON.keys[at]) with { Sign = "mapArmy" };
    }

    private MapPlace place(string id)
    {
        var (city, live) = (i.cityData[id], i.cityXSON[id]);
        var color = i.getCityOwnStatus(live) == 1 ? HolderColors.Own : HolderColors.Of(DataEngine.nationHolding(live));
        return new MapPlace(city.Int("la") / 100f, city.Int("lo") / 100f, color, u.getCityName(id), Size: 1 + city.Int("st") / 5f);
    }
}
