/*
 * Lists the states in which the barracks screen is shown, for the base class Looks. The first step
 * of an entry prepares the game's data, usually with GatherArmy and then a change to its result.
 * Some entries have a second step that moves a slider or opens the info tab. SendAway serves the
 * two states with armies abroad.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public class ArmyLooks() : Looks(
[
    new("barrackTrainUI", "locked", game => game.d.db["buildings"].SetField("barrackLv", 1)),
    new("barrackTrainUI", "no camp", game => game.d.db["playerInfo"].Set(("maxPopulation", 0), ("currentPopulation", 0))),
    new("barrackTrainUI", "unlocked", game => game.GatherArmy()),
    new("barrackTrainUI", "full", game =>
    {
        game.GatherArmy();
        /// <summary>
        /// The limit is taken from the soldiers just gathered, so the camps are exactly full.
        /// </summary>
        game.d.db["playerInfo"].SetField("maxPopulation", game.getCurrentPopulation());
    }),
    new("barrackTrainUI", "crowded", game =>
    {
        game.GatherArmy();
        // Puts the population 44,138 above the limit, not just at it.
        game.d.db["playerInfo"].SetField("currentPopulation", game.getMaxPopulation() + 44_138);
    }),
    new("barrackTrainUI", "cheaper", game =>
    {
        game.GatherArmy();
        game.d.db["councils"]["current"]["policies"]["policy2"].Set(("status", 1), ("funcNum", 10));
        game.bm.update();
    }, game => game.Stage.Screens.Find("barrackTrainUI/lightInfantryRow").GetInChildren<Slider>().Value = 0.2f),
    new("barrackTrainUI", "away", SendAway),
    new("barrackTrainUI", "armies away", SendAway, game => game.Press("barrackTrainUI/infoTab")),
    new("barrackTrainUI", "soldiers", game => game.GatherArmy(), game => game.Press("barrackTrainUI/infoTab")),
    new("barrackTrainUI", "masters", game =>
    {
        game.GatherArmy();
        foreach (var ability in new[] { "atkSplash", "miss", "armor", "morale", "rage", "united" }) game.d.db["units"]["lightInfantry"].SetField(ability, 88);
    }, game => game.Press("barrackTrainUI/infoTab")),
])
{
    /// <summary>Sends soldiers to a battle map, to a city that the player holds, and to another city.</summary>
    private static void SendAway(DataEngine game)
    {
        // The cities must be there before the last statement, which takes keys from citiesCache
        // and cityData.
        game.LoadWar();
        game.GatherArmy();
        var army = XSONObject.obj;
        // Count is read before the type is added, so the first three types get phases 1, 1, 2 and
        // stars 1, 2, 3.
        foreach (var type in Names.Units) army.AddField(type, XSONObject.obj.With(("own", 1240), ("unitPhase", 1 + army.Count / 2), ("star", 1 + army.Count)));
        game.u.ctlRTSEntranceUI.arenaList = XSONObject.arr;
        // The clone keeps this army apart from the one that ownArmies receives below.
        game.u.ctlRTSEntranceUI.arenaList.Add(XSONObject.obj.With(("uaid", "match-1"), ("arenaType", "Match"), ("army", army.deepClone())));
        game.ownArmies = XSONObject.obj.With((game.d.db["citiesCache"]["occupied"][0].str, army), (game.cityData.keys[0], new XSONObject("""{"lightInfantry":{"own":32,"unitPhase":2,"star":3} }""")));
    }
}
