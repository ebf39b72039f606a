using Quorvel.Client;

namespace Quorvel.Tests;

public class ArmyLooks() : Looks(
[
    new("barrackTrainUI", "locked", game => game.d.db["buildings"].SetField("barrackLv", 1)),
    new("barrackTrainUI", "unlocked", game => game.GatherArmy()),
    new("barrackTrainUI", "full", game =>
    {
        game.GatherArmy();
        game.d.db["playerInfo"].SetField("maxPopulation", game.getCurrentPopulation());
    }),
    new("barrackTrainUI", "soldiers", game => game.GatherArmy(), game => game.Press("barrackTrainUI/infoTab")),
]);
