/*
 * Lists the states in which the shop, the gem offer and the confirmation window are to be looked
 * at, and hands them to the base class Looks. An entry names a window and a state, followed by a
 * function that prepares the game data and, for tabs of the shop, one that presses the tab. The
 * helpers below do the repeated preparation: Rich provides gems, Ask writes a gem offer, and
 * Choose goes through the shop to a confirmation.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public class ShopLooks() : Looks(
[
    new("gemUsageUI", "payable", game => Ask(game, 12)),
    new("gemUsageUI", "too expensive", game => Ask(game, 1_000_000)),
    new("gemUsageUI", "stamina", game =>
    {
        /// <summary>
        /// The offer is built from the stamina that is missing, so the player must be below his
        /// limit before the request is made.
        /// </summary>
        game.d.db["playerInfo"]["pvpData"].SetField("currentStamina", 2);
        game.gemRequestBuyStamina();
    }),
    new("gemUsageUI", "resources", game => game.gemRequestBuyResource("refillResource", "civilizationRes", 2000, game.lng.getText("RefillConfirm"))),
    new("shopEntranceUI", "gifts", game => game.d.db["playerInfo"].Set(("treasureNext", game.d.serverTime + 40_000_000), ("gemPkg1Purchased", true), ("gemPkg3Purchased", true))),
    new("shopEntranceUI", "no gifts", game => game.d.db["playerInfo"].SetField("treasureNext", 0)),
    new("shopEntranceUI", "items", Rich, game => game.Press("shopEntranceUI/item")),
    new("confirmUI", "double loot", game =>
    {
        Rich(game);
        Choose(game, "item", () => game.u.ctlShopItemUI.tryBuy("playerItemV2", "DoubleLoot"));
    }),
    new("confirmUI", "scepter", game =>
    {
        // The coins must be there before tryBuy is called, so that the scepter is affordable and
        // the confirmation can appear.
        game.d.db["playerInfo"].SetField("broCoin", 100_000);
        Choose(game, "brotherhood", () => game.u.ctlShopBrotherhoodUI.tryBuy("sceptreGreen"));
    }),
    new("shopEntranceUI", "palace at work", game =>
    {
        Rich(game);
        // The upgrade has ten minutes left, counted from the server time so that it is still
        // running whenever the state is shown.
        game.d.db["buildings"]["1"].Set(("upgrading", true), ("upgradeUntil", game.d.serverTime + 600_000));
    }, game => game.Press("shopEntranceUI/item")),
    new("shopEntranceUI", "items running", game =>
    {
        Rich(game);
        game.d.db["playerInfo"]["vip"].SetField("currentPoints", 200);
        // The points are written straight into the data, so the cached VIP level is reset along
        // with them. Otherwise a level worked out from the old points could still be used.
        game.cacheVIPLv = -1;
        foreach (var name in Names.AdvancedBuffs) game.d.db["playerInfo"]["advancedBuff"].SetField(name, game.d.serverTime + 500_000_000);
    }, game => game.Press("shopEntranceUI/item")),
    new("shopEntranceUI", "all items", game =>
    {
        // Only items with a gemPrice are put on sale, since the others have no price to show.
        foreach (var table in new[] { "itemControl", "itemControlV2" })
            foreach (var item in game.d.db["gameSettings"][table].list.Where(item => item.HasField("gemPrice"))) item.SetField("inShop", true);
    }, game => game.Press("shopEntranceUI/item")),
    new("shopEntranceUI", "resources", null, game => game.Press("shopEntranceUI/resources")),
    new("shopEntranceUI", "full stores", game =>
    {
        foreach (var resource in new[] { "money", "timeSand" }) game.d.db["playerInfo"][resource].SetField("curPoints", 1_000_000);
    }, game => game.Press("shopEntranceUI/resources")),
    new("shopEntranceUI", "shield", game => game.d.db["battles"].SetField("shieldNextAvaiable", 0), game => game.Press("shopEntranceUI/shield")),
    new("shopEntranceUI", "shield later", game => game.d.db["battles"].SetField("shieldNextAvaiable", game.d.serverTime + 50_000_000), game => game.Press("shopEntranceUI/shield")),
    new("shopEntranceUI", "arena", null, game => game.Press("shopEntranceUI/arena")),
    new("shopEntranceUI", "brotherhood", game => game.d.db["playerInfo"].SetField("broCoin", 700), game => game.Press("shopEntranceUI/brotherhood")),
])
{
    private static void Rich(DataEngine game) => game.d.db["playerInfo"].SetField("gem", 3000);

    // Leads to a confirmation as a player would get there. The shop is opened and given one frame
    // before its tab is pressed, and only then does buy run, which calls the tab's tryBuy. The
    // shop is closed at the end, so that it doesn't stay open along with the confirmation.
    private static void Choose(DataEngine game, string tab, Action buy)
    {
        game.u.shopEntranceUI.Active = true;
        game.Stage.Advance(Clock.FrameLength);
        game.Press("shopEntranceUI/" + tab);
        buy();
        game.u.shopEntranceUI.Active = false;
    }

    // Writes the offer directly instead of calling gemRequestFinishBuilding, because the caller
    // wants to choose the price: 12 for one the player can pay, 1,000,000 for one he can't. The
    // building gets an hour of work, so that the offer still has a purpose.
    private static void Ask(DataEngine game, int price)
    {
        game.d.db["buildings"]["1"].SetField("upgradeUntil", game.d.serverTime + 3_600_000);
        game.gemUsageInfo = XSONObject.obj.With(("mode", "finishBuilding"), ("buildingID", "1"), ("price", price), ("promMsg", game.lng.getText("GemRequestBuilding")));
        game.ctlGemUsageUI.allowUpdate = true;
    }
}
