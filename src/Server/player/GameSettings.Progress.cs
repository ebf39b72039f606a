/*
 * Builds trees of game settings for VIP levels, missions, daily tasks, the casino, chests and
 * brotherhoods. Each method makes its tree from constants and small formulas in the level, stage
 * or palace, and none depends on another having run first. Numbered entries get their keys from a
 * prefix and a number, so changing a prefix or a range renames or drops keys.
 */
using Quorvel.Client;

namespace Quorvel.Server;

public static partial class GameSettings
{
    /// <summary>
    /// Indexed by VIP level. Raising VipLevels beyond the last entry makes Vip() fail with an index
    /// out of range.
    /// </summary>
    private static readonly int[] VipPoints = [0, 1, 30, 100, 250, 600, 1200, 2500, 5000, 10_000, 20_000];

    private static BSONObject Vip()
    {
        // The shield starts at level 3: levels 0 to 2 get 0, level 3 gets 4 and level 5 gets 12.
        var table = Row.Each("v", 0, VipLevels, level => Row.Of(
            ("points", VipPoints[level]), ("shopBonus", 3 * level), ("extraCampaign", level), ("vipBet", level),
            ("vipShield", level < 3 ? 0 : 4 * (level - 2)), ("streakMax", 3 + level), ("chatColor", level >= 5)));
        // Runs up to and including 3 + VipLevels, the "streakMax" of that level, so that the
        // longest streak has an entry, too.
        for (var streak = 0; streak <= 3 + VipLevels; streak++) table.AddField("streak" + streak, 2 * streak);
        return table;
    }

    private static BSONObject Missions()
    {
        var table = BSONObject.obj;
        // Stages 1, 2 and 3 need 100, 400 and 900 points. The first two give 50,000 of type 2 and
        // 100,000 of type 3, the last 20 of type 1.
        foreach (var policy in new[] { 4, 8, 14 })
            table.AddField("policy" + policy, Row.Each("s", 1, 3, stage => Row.Of(
                ("neededPoints", 100 * stage * stage), ("rewardType", stage == 3 ? 1 : stage + 1), ("rewardNumber", stage == 3 ? 20 : 50_000 * stage))));
        return table.With(
            ("bet", Row.Of(("gold", 2), ("gem", 5))),
            ("battle", Row.Of(("pvp", 10), ("pve", 5))),
            ("donate", Row.Of(("money", 20_000), ("material", 20_000), ("timeSand", 1000), ("civilizationRes", 500), ("scroll", 1), ("compoundScroll", 1), ("item", 1))));
    }

    /// <summary>What counts for each number is the client's; here stand how much of it, and from when on.</summary>
    private static BSONObject DailyTasks()
    {
        (int Target, string Unlock, int Vip)[] tasks =
        [
            (100, "any", 0), (3, "any", 0), (5, "any", 0), (5, "any", 0), (3, "arenaUnlockPalaceLv", 0), (2, "wwUnlockPalaceLv", 0),
            (5, "expeditionUnlockPalaceLv", 0), (1, "nobro", 0), (20, "inbro", 0), (1, "inbro", 0), (1, "inbro", 0), (1, "any", 0),
            (1, "inbro", 0), (5, "wwUnlockPalaceLv", 0), (1, "any", 3), (1, "casinoUnlockPalaceLv", 0), (1, "casinoUnlockPalaceLv", 1), (1, "any", 0), (1, "any", 0),
        ];
        return Row.Each("task", 1, tasks.Length, number =>
        {
            // Tasks are numbered from 1 by their place in the array, so inserting one in the
            // middle renumbers all that follow.
            var (target, unlock, vip) = tasks[number - 1];
            var row = Row.Of(("target", target), ("unlock", unlock));
            // "unlockVIP" is left out, not set to 0, when a task needs no VIP level.
            return vip == 0 ? row : row.With(("unlockVIP", vip));
        });
    }

    private static BSONObject Casino() => Row.Of(
        ("goldControl", Row.Each("", 1, 10, level => 1000L * level * level)),
        ("gemControl", Row.Each("", 1, 10, level => 2 * level)),
        ("goldTsThres", 80), ("gemTsThres", 75));

    /// <summary>
    /// Both slot formulas divide whole numbers: palaces 1 and 2 give 3, palace 3 gives 4, and the
    /// VIP part stays 0 below level 3.
    /// </summary>
    private static BSONObject Chests() => Row.Of(
        ("slotUnlockCondition", ByPalace(palace => 3 + palace / 3).AndByVip(vip => vip / 3)),
        ("campaignChest", Row.Of(("openTime", 1800))),
        ("matchChest", Row.Of(("openTime", 3600))),
        ("worldWarChest", Row.Of(("openTime", 7200))),
        ("shareChest", Row.Of(("openTime", 600))),
        ("vipChest", Row.Of(("openTime", 10_800))),
        ("specialChest", Row.Of(("openTime", 14_400), ("lastSeconds", 15), ("maxClickPerSecond", 10), ("maxItemRound", 12), ("maxKingAdvantageRound", 8), ("vipPrice", 30), ("vipOperations", 60))));

    private static BSONObject Brotherhood() => Row.Of(
        ("borrowRatio", 20), ("revengeMulti", 30), ("moneyMulti", 1), ("materialMulti", 1), ("civResMulti", 20), ("timeSandMulti", 5),
        ("scrollMulti", 2000), ("itemMulti", 1000), ("donationPerCoin", 5000));
}
