using Quorvel.Client;

namespace Quorvel.Tests;

public class PlayerLooks() : Looks(
[
    new("rewardUI", "chest", game =>
    {
        game.GatherArmy();
        (game.pvpRewards, game.u.ctlRewardUI.rewardSourece) = (game.getScrollItems(), "PVP");
    }),
]);
