using System.Numerics;
using Quorvel.Client;

namespace Quorvel.Tests;

public class PlayerLooks() : Looks(
[
    new("rewardUI", "chest", game =>
    {
        game.GatherArmy();
        (game.pvpRewards, game.u.ctlRewardUI.rewardSourece) = (game.getScrollItems(), "PVP");
    }),
    new("rewardUI", "another chest waiting", game =>
    {
        game.GatherArmy();
        (game.pvpRewards, game.u.ctlRewardUI.rewardSourece) = (game.getScrollItems(), "PVP");
    }, game => game.u.ctlRewardUI.OfferNext(() => { })),
    // The items with the longest names. Each name must fit above the line that says what an item is for.
    new("rewardUI", "items", game =>
    {
        var items = game.d.db["items"].keys.OrderByDescending(item => game.lng.getText(item + "Name").Length).Take(12);
        (game.pvpRewards, game.u.ctlRewardUI.rewardSourece) = (new XSONObject($"[{string.Join(",", items.Select(static item => $$"""{"type":"item","index":"{{item}}","amount":1}"""))}]"), "PVP");
    }, Deal),
    new("vipUI", "own level", game => SetPoints(game, 180)),
    new("vipUI", "later level", game => SetPoints(game, 0), game => game.On<CtlVIPUI>("vipUI").plus()),
    new("vipUI", "highest level", game => SetPoints(game, 90_000)),
    new("vipLvUpUI", "second level", game => SetPoints(game, 30)),
    new("vipLvUpUI", "highest level", game => SetPoints(game, 90_000)),
])
{
    /// <summary>Shows all cards of the reward window at once. Players see them appear one after another.</summary>
    public static void Deal(DataEngine game) => game.u.ctlRewardUI.rewardItemList.ForEach(static card => card.Object.LocalScale = Vector3.One);

    private static void SetPoints(DataEngine game, int points)
    {
        game.d.db["playerInfo"]["vip"].SetField("currentPoints", points);
        (game.cacheVIPLv, game.cacheVIPProcess) = (-1, -1);
    }
}
