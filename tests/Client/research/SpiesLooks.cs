/*
 * Sets up the states in which the spy screens, the message screen and the building's buttons are
 * looked at. Each entry names a screen and a state and gives a step that prepares the sample
 * city's database. Some add a second step that works on the screen's own controls. Most
 * preparations go through House, which selects the spy house and writes its level and spies, while
 * Choose moves the slider of the training screen.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public class SpiesLooks() : Looks(
[
    new("trainSpyUI", "being built", game => House(game, lv: 0, spies: 0)),
    new("trainSpyUI", "nobody", game => House(game, lv: 1, spies: 0), game => Choose(game, 0)),
    new("trainSpyUI", "chosen", game =>
    {
        House(game, lv: 4, spies: 12);
        foreach (var resource in new[] { "material", "timeSand" }) game.d.db["playerInfo"][resource].Set(("curPoints", 900_000), ("maxPoints", 900_000));
    }, game => Choose(game, 0.6f)),
    new("trainSpyUI", "more than fit", game => House(game, lv: 4, spies: 12), game => Choose(game, 1)),
    new("trainSpyUI", "full", game => House(game, lv: 10, spies: 100), game => Choose(game, 1)),
    new("trainSpyUI", "marching", game => House(game, lv: 7, spies: 0).Set(("marching", true), ("marchUntil", game.d.serverTime + 5_000_000)), game => Choose(game, 0.2f)),
    new("marchSpyUI", "first", game => House(game, lv: 1, spies: 10)),
    new("marchSpyUI", "full", game => House(game, lv: 10, spies: 100)),
    new("marchSpyUI", "full stores", game =>
    {
        House(game, lv: 4, spies: 40);
        // Only the stock is set here, so how full the store is depends on the sample city's own
        // maximum.
        game.d.db["playerInfo"]["money"].SetField("curPoints", 260_000);
    }),
    new("marchSpyUI", "stores of the highest level", game =>
    {
        House(game, lv: 10, spies: 100);
        // The number of rows in the building's table serves as its highest level, so this state
        // follows the table if levels are added.
        foreach (var building in game.d.db["buildings"].list.Where(static building => building.Text("type") == "EvolutionLab")) building.SetField("lv", game.d.db["Buildings"]["EvolutionLab"].Count);
        game.d.db["playerInfo"]["civilizationRes"].Set(("curPoints", 180_000), ("maxPoints", 180_000));
        game.d.db["playerInfo"]["money"].Set(("curPoints", 0), ("maxPoints", 23_000_000));
    }),
    new("messageUI", "spies without room", game =>
    {
        foreach (var resource in new[] { "money", "civilizationRes", "timeSand" }) game.d.db["playerInfo"][resource].Set(("curPoints", 90_000), ("maxPoints", 90_000));
        // The three stores have just been filled to their maximum, so the nine of each that wait
        // in the house have nowhere to go, which matches noRoom in the report below.
        House(game, lv: 4, spies: 0).SetField("waitingLoot", XSONObject.obj.With(("money", 9), ("civilizationRes", 9), ("timeSand", 9)));
        game.d.db["battles"]["attackReports"].Add(new XSONObject($$"""
            {"mode":"spyMarch","oppLootGem":7,"lostSpy":40,"noRoom":["money","civilizationRes","timeSand"],"validTimestamp":{{game.d.serverTime}},"urid":"1","stars":3,"handled":true,"defenderPlayerInfo":{} }
            """));
    }, game => game.Press("messageUI/attackTab")),
    new("messageUI", "spies", game => game.d.db["battles"]["attackReports"].Add(new XSONObject($$"""
        {"mode":"spyMarch","oppLootMoney":600608,"oppLootMoneyWithReward":600608,"oppLootCivRes":115644,"oppLootTimeSand":5000,"oppLootGem":7,"lostSpy":40,
         "validTimestamp":{{game.d.serverTime}},"urid":"1","stars":3,"handled":true,"defenderPlayerInfo":{} }
        """)), game => game.Press("messageUI/attackTab")),
    new("buildingPopupButtons", "spies away", game =>
    {
        House(game, lv: 4, spies: 0).Set(("marching", true), ("marchUntil", game.d.serverTime + 5_000_000));
        game.u.activePopupButtons = game.u.buildingPopupButtons;
    }),
])
{
    private static XSONObject House(DataEngine game, int lv, int spies)
    {
        // IDs count from 1 in the order of the sample's list, so a house at index 4 has the ID
        // "5". If the list had no BlackSuite, FindIndex would give -1 and the ID would be "0".
        var id = (Array.FindIndex(SampleCity.Buildings, building => building.Type == "BlackSuite") + 1).ToString();
        (game.u.activeBuildingID, game.u.activeBuildingObj) = (id, game.u.buildingUIRoot.Child(id));
        game.d.db["buildings"].SetField("blackSuiteLv", lv);
        // The record itself is returned, so a caller can chain more fields to it, such as a march
        // or waiting loot.
        return game.d.db["buildings"][id].Set(("lv", lv), ("currentAmount", spies));
    }

    private static void Choose(DataEngine game, float share) => game.On<Slider>("trainSpyUI/sliderItem").Value = share;
}
