using Quorvel.Client;

namespace Quorvel.Tests;

public class ShopLooks() : Looks(
[
    new("gemUsageUI", "payable", game => Ask(game, 12)),
    new("gemUsageUI", "too dear", game => Ask(game, 1_000_000)),
])
{
    private static void Ask(DataEngine game, int price)
    {
        game.gemUsageInfo = XSONObject.obj.With(("price", price), ("promMsg", game.lng.getText("GemRequestBuilding")));
        game.ctlGemUsageUI.allowUpdate = true;
    }
}
