/*
 * Overwrites parts of a client's local database with a larger city, then starts the scene that
 * shows it. LoadCity needs a client whose player already has an id, a name and a database with
 * buildings and units. It writes the buildings first, then resources and troops, then the
 * brotherhood and the units lent by it. The scene is started last, when all of this is in place.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>Turns a guest's new city into a larger one with a building of each type, because many screens have nothing to show in a new one.</summary>
public static class SampleCity
{
    /// <summary>The buildings, in the order of their ids: the first one has the id "1".</summary>
    public static readonly (string Type, int Lv, int X, int Y)[] Buildings =
    [
        ("Palace", 5, 0, 0), ("Bank", 6, 170, 60), ("Factory", 6, -300, 60), ("Treasury", 5, 300, 0), ("Warehouse", 5, -180, -90), ("Camp", 7, 170, -100),
        ("Barrack", 5, -170, 130), ("EvolutionLab", 4, 310, 130), ("BlackSuite", 4, -310, -60), ("Intelligence", 3, 30, 170), ("ForeignMinistry", 6, 20, -170), ("Cemetery", 2, 320, -140),
    ];

    public static void LoadCity(this TestClient client)
    {
        var db = client.Game.d.db;
        client.Game.ownArmies = XSONObject.obj;
        var buildings = db["buildings"];
        buildings.SetField("buildingCount", Buildings.Length);
        for (var at = 0; at < Buildings.Length; at++)
        {
            var (type, lv, x, y) = Buildings[at];
            // Each building is stored twice: as a number and level for its type, and as an entry
            // under its id. Both have to agree with buildingCount.
            buildings.SetField(Building.counter(type, "Nr"), 1);
            buildings.SetField(Building.counter(type, "Lv"), lv);
            buildings.SetField((at + 1).ToString(), new XSONObject($$"""{"type":"{{type}}","lv":{{lv}},"x":{{x}},"y":{{y}},"z":0,"upgrading":false,"upgradeUntil":0,"currentAmount":24}"""));
        }
        db.Merge(new XSONObject("""
            {"playerInfo":{"prestige":31500,"maxPopulation":850,"currentPopulation":612,
              "money":{"curPoints":148250,"maxPoints":260000},"material":{"curPoints":231900,"maxPoints":290000},
              "timeSand":{"curPoints":21204,"maxPoints":80000},"civilizationRes":{"curPoints":6730,"maxPoints":9000}},
             "units":{"lightInfantry":{"own":240,"unitPhase":2,"star":3},"heavyInfantry":{"own":180,"unitPhase":2,"star":2},"cavalry":{"own":36,"unitPhase":1,"star":1}},
             "interact":{"ubid":"b1"}}
            """));
        // The record's id is "b1", the same as the ubid under "interact" above.
        db.SetField("brotherhood", SampleBrotherhood.Record(client.Game));
        // A clone, because the changes to number and star below would otherwise also alter the
        // brotherhood's own light infantry, from which it is taken.
        var lent = db["brotherhood"]["units"]["lightInfantry"].deepClone();
        lent.path = null;
        db["units"].SetField("broArmy", lent.Set(("unitType", "lightInfantry"), ("own", 120), ("star", 4)));
        client.UI.Run(client.UI.initScene());
        // Returns only when the scene is loaded, so a test can use its screens at once.
        client.Until(() => client.UI.sceneLoaded, 10);
    }
}
