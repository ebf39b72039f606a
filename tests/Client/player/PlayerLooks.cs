using Quorvel.Client;

namespace Quorvel.Tests;

public class PlayerLooks() : Looks(
[
    new("rewardUI", "chest", game =>
    {
        game.GatherArmy();
        (game.pvpRewards, game.u.ctlRewardUI.rewardSourece) = (game.getScrollItems(), "PVP");
    }),
    new("rewardUI", "another chest", game =>
    {
        game.GatherArmy();
        (game.pvpRewards, game.u.ctlRewardUI.rewardSourece) = (game.getScrollItems(), "PVP");
    }, game => game.u.ctlRewardUI.OfferNext(() => { })),
    new("vipUI", "own level", game => SetPoints(game, 180)),
    new("vipUI", "later level", game => SetPoints(game, 0), game => game.On<CtlVIPUI>("vipUI").plus()),
    new("vipUI", "highest level", game => SetPoints(game, 90_000)),
    new("vipLvUpUI", "second level", game => SetPoints(game, 30)),
    new("vipLvUpUI", "highest level", game => SetPoints(game, 90_000)),
])
{
    private static void SetPoints(DataEngine game, int points)
    {
        game.d.db["playerInfo"]["vip"].SetField("currentPoints", points);
        (game.cacheVIPLv, game.cacheVIPProcess) = (-1, -1);
    }
}
