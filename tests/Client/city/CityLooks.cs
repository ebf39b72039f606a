/*
 * Lists the states in which the windows about buildings are to be looked at, and hands them to the
 * base class Looks. Each Look names a window and a state, and most bring a function that prepares
 * the game's data for it. Those functions mostly go through Choose, or through Press for the row
 * of buttons, which select a building of SampleCity and return its record for further changes.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class CityLooks() : Looks(
[
    .. from type in new[] { "Palace", "Bank", "Barrack", "BlackSuite", "ForeignMinistry" } select new Look("buildingPopupButtons", type, game => Press(game, type)),
    new("buildingPopupButtons", "at work", game => Press(game, "Palace").Set(("upgrading", true), ("upgradeUntil", game.d.serverTime + 600_000))),
    .. from building in SampleCity.Buildings select new Look("buildingInfoUI", building.Type, game => Choose(game, building.Type)),
    new("buildingInfoUI", "crowded", game =>
    {
        Choose(game, "Camp");
        // Puts the population above the limit, whatever the limit of the sample city is.
        game.d.db["playerInfo"].SetField("currentPopulation", game.getMaxPopulation() + 44_138);
    }),
    new("buildingInfoUI", "no brotherhood", game =>
    {
        Choose(game, "ForeignMinistry");
        game.d.db["interact"].SetField("ubid", "");
    }),
    .. from building in SampleCity.Buildings select new Look("buildingUpgradeUI", building.Type, game => Choose(game, building.Type)),
    new("buildingUpgradeUI", "above the stores", game =>
    {
        Choose(game, "Palace");
        game.d.db["playerInfo"]["material"].SetField("maxPoints", 134_000);
    }),
    new("buildingUpgradeUI", "above full-grown stores", game =>
    {
        // The number of rows in the table serves as the highest level, so this warehouse can't
        // grow further.
        Choose(game, "Warehouse").SetField("lv", game.d.db["Buildings"]["Warehouse"].Count);
        game.d.db["buildings"].SetField("warehouseNr", 5);
        // The later call decides which building is active; the warehouse was chosen above only to
        // reach its record.
        Choose(game, "Palace");
        game.d.db["playerInfo"]["material"].SetField("maxPoints", 134_000);
    }),
    new("buildingUpgradeUI", "opens more", game => Choose(game, "Palace").SetField("lv", 2)),
    new("buildingUpgradeUI", "saving", game =>
    {
        Choose(game, "Bank");
        game.d.db["playerInfo"]["material"].SetField("curPoints", 12_345);
    }),
    new("buildingUpgradeUI", "few stars", game =>
    {
        Choose(game, "Barrack");
        game.d.db["units"]["heavyInfantry"].SetField("star", 1);
    }),
    new("shopBuildingUI", "saving", game => game.d.db["playerInfo"]["material"].SetField("curPoints", 12)),
    new("shopBuildingUI", "locked", game => game.d.db["buildings"].Set(("palaceLv", 1), ("blackSuiteNr", 0), ("intelligenceNr", 0), ("evolutionLabNr", 0), ("cemeteryNr", 0)),
        game => game.On<Engine.ScrollView>("shopBuildingUI/(Scroll)").VerticalPosition = 0),
    new("shopBuildingUI", "open"),
])
{
    private static XSONObject Press(DataEngine game, string type)
    {
        // The buttons are a separate choice from the active building, so both have to be set.
        game.u.activePopupButtons = game.u.buildingPopupButtons;
        return Choose(game, type);
    }

    private static XSONObject Choose(DataEngine game, string type)
    {
        // The ids follow the order in SampleCity.Buildings, counted from 1: the first building is
        // "1". A type that isn't in the list would give -1 + 1, the id "0".
        var id = (Array.FindIndex(SampleCity.Buildings, building => building.Type == type) + 1).ToString();
        (game.u.activeBuildingID, game.u.activeBuildingObj) = (id, game.u.buildingUIRoot.Child(id));
        return game.d.db["buildings"][id];
    }
}
