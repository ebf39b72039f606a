/*
 * Builds the number tables that battles and their rewards go by: battle costs and limits, honor
 * stages, rank prizes, search figures, daily loot limits and price constants. Most rows come from
 * a formula over a stage, barrack level, palace level or rank band, and no method reads a player
 * or the world. Keys are joined from a name and a number, such as "maxHonor7", so a reader must
 * build exactly the same text. HonorFrom keeps stages and groups in step, and Ranks lays out the
 * bands for both prize tables.
 */
using Quorvel.Client;

namespace Quorvel.Server;

public static partial class GameSettings
{
    /// <summary>
    /// Each group spans three stages, so the stages must number three times the groups.
    /// </summary>
    private const int HonorStages = 30, HonorGroups = 10;

    private static BSONObject Battles()
    {
        var settings = Row.Of(
            ("maxStamina", 100), ("battleCost", 10), ("staminaRecMin", 2), ("staminaMinPrice", 2),
            ("battleRounds", 20), ("extraRoundMin", 10), ("expeditionExtraRoundMin", 10),
            ("s1Rate", 17), ("s2Rate", 40), ("s3Rate", 70),
            ("maxSingleLostPercentage", 25), ("expPerBattle", 60),
            ("assumeLost", 20), ("rawRevenueMax", 300), ("randomRevenueMax", 60), ("broBattleBonus", 80),
            ("slowHonorLimit", 3000), ("BWinDivisor", 200), ("BLoseDivisor", 250), ("RWinDivisor", 50), ("RLoseDivisor1", 60), ("RLoseDivisor2", 100),
            ("arenaUnlockPalaceLv", 3), ("wwUnlockPalaceLv", 4), ("expeditionUnlockPalaceLv", 3),
            ("casinoUnlockPalaceLv", 2), ("kingshipUnlockPalaceLv", 5), ("broWarUnlockPalaceLv", 4));
        // The minimum rises from 10 at stage 1 to 5 * 9 * 10 = 450 at stage 9.
        for (var stage = 1; stage <= 9; stage++) settings.AddField($"s{stage}RewardMin", 5 * stage * (stage + 1));
        // Runs from 600 at barrack level 0 to 600 + 250 * 22 = 6100 at level 22.
        for (var barrack = 0; barrack <= 22; barrack++) settings.AddField("maxHonor" + barrack, 600 + 250 * barrack);
        return settings;
    }

    /// <summary>Stages grow a little wider each; every third begins a new group. The last stage and the last group are open.</summary>
    private static BSONObject Honor()
    {
        var table = BSONObject.obj;
        // A stage ends one point below the start of the next, so that no honor falls between two
        // stages or into both: stage 1 covers 0 to 29, stage 2 covers 30 to 69.
        for (var stage = 1; stage <= HonorStages; stage++)
            table.AddField(stage.ToString(), Row.Of(
                ("min", HonorFrom(stage)), ("max", stage == HonorStages ? 99_999 : HonorFrom(stage + 1) - 1),
                ("limit", 15_000L * stage * stage * stage + 20_000), ("reward", 20L * stage * (stage + 4))));
        // Group 1 joins stages 1 to 3, honor 0 to 119. The last group begins at stage 28 with 4320
        // and marks its open end with 0, whereas the last stage uses 99,999.
        for (var group = 1; group <= HonorGroups; group++)
            table.AddField("group" + group, Row.Of(
                ("min", HonorFrom(3 * group - 2)), ("max", group == HonorGroups ? 0 : HonorFrom(3 * group + 1) - 1)));
        return table;
    }

    /// <summary>
    /// The least honor of a stage: 0, 30, 70, 120 and so on, each step 10 wider than the one
    /// before. Multiplying by 10 before halving keeps the integer division exact.
    /// </summary>
    private static int HonorFrom(int stage) => 10 * (stage - 1) * (stage + 4) / 2;

    /// <summary>
    /// Here and in Arena, "place" is the number of a rank band, not a player's rank. Band 1 brings
    /// 56 gems, and from band 15 on the floor of 1 applies.
    /// </summary>
    private static BSONObject HonorRewards() => Ranks(Row.Of(("rewardPeriod", 24)), ("Gem", place => Math.Max(60 - 4 * place, 1)));

    /// <summary>
    /// Star shares and rank prizes end up in the same object, because Ranks adds to the table it is
    /// given. Band 1 brings 395 coins and 28 gems, band 16 brings 20 coins and no gems. Coins have
    /// no floor, so a 17th band would get -5.
    /// </summary>
    private static BSONObject Arena() => Row.Of(
        ("rewardControl", Ranks(Stars(), ("Coin", place => 420 - 25 * place), ("Gem", place => Math.Max(30 - 2 * place, 0)))),
        ("attackControl", Row.Of(("maxTSTimes", 5), ("baseTS", 20), ("palaceRatio", 1), ("timeRatio", 1), ("gemRatio", 1), ("gemBase", 2), ("gemMax", 100))));

    // Shares of the whole list in percent: the fewer stand above, the more stars.
    private static BSONObject Stars() => Row.Of(
        ("star1Min", 60), ("star1Max", 100), ("star2Min", 35), ("star2Max", 60), ("star3Min", 15), ("star3Max", 35),
        ("star4Min", 5), ("star4Max", 15), ("star5Min", 0), ("star5Max", 5));

    /// <summary>
    /// The last rank of each band, inclusive. The ends must ascend, since each band starts right
    /// after the previous end.
    /// </summary>
    private static readonly int[] RankEnds = [1, 2, 3, 5, 10, 20, 35, 50, 75, 100, 150, 250, 400, 700, 1500, 99_999];

    private static BSONObject Ranks(BSONObject table, params ReadOnlySpan<(string Name, Func<int, int> Prize)> prizes)
    {
        for (var band = 1; band <= RankEnds.Length; band++)
        {
            // Band 5, for example, covers ranks 6 to 10.
            table.With(($"rank{band}Min", band == 1 ? 1 : RankEnds[band - 2] + 1), ($"rank{band}Max", RankEnds[band - 1]));
            foreach (var (name, prize) in prizes) table.AddField($"rank{band}{name}", prize(band));
        }
        return table;
    }

    private static BSONObject Searches()
    {
        var table = BSONObject.obj;
        // Palace level 1 gets 400 and 100, level 5 gets 2000 and 260.
        for (var palace = 1; palace <= GameTables.PalaceLevels; palace++)
            table.With(("th" + palace, 400 * palace), ($"th{palace}Match", 60 + 40 * palace));
        return table;
    }

    /// <summary>What a player may loot a day before it gets less, from what his own buildings bring.</summary>
    private static BSONObject DailyLoot()
    {
        var table = ByPalace(palace =>
        {
            var row = BSONObject.obj;
            // The long factor matters: twelve times this value exceeds an int from palace level 13
            // on.
            var day = 100_000L * palace * palace * palace;
            foreach (var resource in new[] { "money", "material" })
                row.With((resource + "Limit", 3 * day), (resource + "Supress", 6 * day), (resource + "SupressRatio", 60),
                    (resource + "Max", 12 * day), (resource + "MaxRatio", 20));
            return row;
        });
        // These limits are the same for all palace levels, so they stand beside the rows instead
        // of in them.
        return table.With(("tsLimit", 20_000), ("tsSupress", 60_000), ("tsMax", 150_000), ("tsSupressRatio", 60), ("tsMaxRatio", 20));
    }

    private static BSONObject Constants()
    {
        var table = Row.Of(
            // An hour costs 8 gems, a day 55.
            ("GEM_TIME_EXPONENT", 62), ("GEM_TIME__TIMES", 5),
            ("SHOP_RES_MONEY_EXPONENT", 65), ("SHOP_RES_MONEY_TIMES", 2),
            ("SHOP_RES_MATERIAL_EXPONENT", 65), ("SHOP_RES_MATERIAL_TIMES", 2),
            ("SHOP_RES_TIMESAND_EXPONENT", 75), ("SHOP_RES_TIMESAND_TIMES", 3),
            ("SHOP_RES_CIVILIZATIONRES_EXPONENT", 75), ("SHOP_RES_CIVILIZATIONRES_TIMES", 5),
            ("AI_RES_TIMES", 50), ("AI_EXP_TIMES", 80), ("ARMOR_EFFECT_MAX", 80),
            ("AI_MAXTIMES_PERDAY", 20), ("VALID_RATIO_BASE", 100), ("SHIELD_CD", 24), ("COUNCIL_TRIBUTE_CD", 23));
        // Covers the same levels, 0 to 22, as the maxHonor keys in Battles. Raising the top level
        // means changing both loops.
        for (var barrack = 0; barrack <= 22; barrack++) table.AddField($"BARRACK_{barrack}_VALID", 33);
        table.With(
            ("MISSION_PLAYER_REWARD", "gem"), ("MISSION_BROTHERHOOD_REWARD1", "money"), ("MISSION_BROTHERHOOD_REWARD2", "material"), ("MISSION_NATION_REWARD", "gem"),
            ("MISSION_PLAYER_1ST", 100), ("MISSION_PLAYER_2ND", 70), ("MISSION_PLAYER_3RD", 50),
            ("MISSION_PLAYER_4_10", 30), ("MISSION_PLAYER_11_50", 15), ("MISSION_PLAYER_51_100", 5),
            ("MISSION_BROTHERHOOD_1ST", 500_000), ("MISSION_BROTHERHOOD_2ND", 300_000), ("MISSION_BROTHERHOOD_3RD", 200_000),
            ("MISSION_NATION_1ST", 20), ("MISSION_NATION_2ND", 12), ("MISSION_NATION_3RD", 8));
        return table;
    }
}
