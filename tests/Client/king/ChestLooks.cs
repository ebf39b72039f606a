/*
 * Puts a game into states that involve chests, each given as a window name, a label and one or two
 * callbacks. Fill is the usual start: it builds the chest list through game.addChest, so the
 * record follows the game's own rules. Calls such as prepareChest(0) come after it, because they
 * address a chest by its place in that list.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class ChestLooks() : Looks(
[
    new("mainUI", "new chest", game => Fill(game, "matchChest"), game => game.u.ctlNoticeSystem.newChestAdded = true),
    new("kingChestUI", "empty", game => Fill(game)),
    new("kingChestUI", "waiting", game => Fill(game, "matchChest", "vipChest", "specialChest")),
    new("kingChestUI", "opening", game =>
    {
        Fill(game, "matchChest", "campaignChest", "vipChest");
        game.prepareChest(0);
    }),
    new("kingChestUI", "open and full", game =>
    {
        Fill(game, "matchChest", "campaignChest", "vipChest", "vipChest", "matchChest", "campaignChest", "specialChest", "vipChest", "vipChest");
        foreach (var chest in Chests(game)["slotData"].list) chest.SetField("canActivate", true);
    }),
    new("gemUsageUI", "chest", game =>
    {
        Fill(game, "matchChest");
        game.prepareChest(0);
        game.gemRequestOpenChest("openChest", 0, game.lng.getText("OpenChestConfirm"));
    }),
    new("rewardUI", "king's things", game => (game.boxRewards, game.u.ctlRewardUI.rewardSourece) = (game.getKingAdvantageItem("star3", false, false), "BOX"), PlayerLooks.Deal),
    new("specialChestClaimUI", "tapping", game => game.GatherArmy(), game =>
    {
        game.specialChestRewards = game.generateSpecialChestRewards();
        var screen = game.On<CtlSpecialChestClaim>("specialChestClaimUI");
        (screen.prepareCountdown, screen.clickCountdown) = (0, 8);
        screen.OnFrame();
        for (var tap = 0; tap < 8; tap++)
        {
            screen.click();
            game.Stage.Advance(Engine.Clock.FrameLength);
        }
    }),
])
{
    private static XSONObject Chests(DataEngine game) => game.d.db["playerInfo"]["king"]["chest"];

    /// <summary>Starts a new day, and gives the player chests of these types instead of those that he had.</summary>
    private static void Fill(DataEngine game, params string[] types)
    {
        var chests = Chests(game);
        // A reset time of 0 is long past, so checkChestSlotUnlock starts a new day. That can bring
        // VIP chests, which is why the list is cleared after the call and not before it.
        chests.Set(("openingChest", false), ("nextChestReset", 0L));
        game.checkChestSlotUnlock();
        chests["slotData"].Clear();
        // Makes room for all the given types, since addChest refuses a chest when no place is
        // free. A player who already has more places keeps them.
        chests.SetField("unlockedSlot", Math.Max(types.Length, chests.Int("unlockedSlot")));
        foreach (var type in types)
        {
            // The special chest can be added only after the day's three battle chests. Other types
            // come once a day, so their flag is cleared again to let one list name matchChest
            // twice.
            if (type == "specialChest") chests.Set(("matchChestGot", true), ("campaignChestGot", true), ("worldWarChestGot", true));
            else if (type != "vipChest") chests.SetField(type + "Got", false);
            game.addChest(type);
        }
    }
}
