/*
 * Checks how VIP points turn into levels, progress, bets and the bonus for winning streaks. The
 * constructor builds a table of ten levels in which level n needs n times 10 points, and sets the
 * server's time to 5000, the moment when the bets are due. The tests change points, money or
 * buildings in the database, call the game's VIP methods, and read back the stored values, toasts,
 * commands and events.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class VIPTests
{
    /// <summary>
    /// The streak of 9 is longer than any level here pays for, and only the first of the two banks
    /// has an income: 30 at level 2.
    /// </summary>
    private readonly GameState game = new("""
        {"playerInfo":{"vip":{"currentPoints":0,"matchWinStreak":9,"vipBetLeft":1,"vipNextRefresh":5000},"king":{"chest":{"nextChestReset":9000}},"money":{"curPoints":0,"maxPoints":100000}},
        "buildings":{"buildingCount":4,"1":{"type":"Bank","lv":2},"2":{"type":"Bank","lv":0},"3":{"type":"Palace","lv":2}},
        "Buildings":{"Bank":{"lv2":{"auto":30}}}}
        """);

    public VIPTests()
    {
        var settings = XSONObject.obj;
        for (var level = 1; level <= 10; level++)
            settings.SetField("v" + level, new XSONObject($$"""{"points":{{level * 10}},"vipBet":{{level}},"streakMax":4,"vipShield":{{level}},"chatColor":{{(level > 5 ? "true" : "false")}}}"""));
        settings.SetField("streak4", 6);
        game.d.db.SetField("gameSettings", XSONObject.obj);
        game.d.db["gameSettings"].SetField("vip", settings);
        (game.d.serverTime, game.sync) = (5000, new ToldChanges());
    }

    /// <summary>
    /// Progress is the share of the way to the next level: 29 points are 9 of the 10 between levels
    /// 2 and 3, so 0.9. Below the first 10 points it is -1 at level 1, and at the highest level it
    /// stays at 1.
    /// </summary>
    [Theory]
    [InlineData(0, 1, -1f)]
    [InlineData(10, 1, 0f)]
    [InlineData(29, 2, 0.9f)]
    [InlineData(30, 3, 0f)]
    [InlineData(99, 9, 0.9f)]
    [InlineData(100, 10, 1f)]
    [InlineData(5000, 10, 1f)]
    public void Points_decide_the_level_and_the_progress_to_the_next_one(int points, int level, float progress)
    {
        game.d.db["playerInfo"]["vip"].SetField("currentPoints", points);

        Assert.Equal((level, level, level > 5), (game.getVIPLevel(), game.getVIPShieldHour(), game.isVIPChatSpecial()));
        Assert.Equal(progress, game.getVIPProcess(), 0.0001f);
        // Level 11 isn't in the table, so no points are missing for it.
        Assert.Equal((Math.Max(0, 50 - points), 0), (game.getVIPPointsToLevel(5), game.getVIPPointsToLevel(11)));
    }

    [Fact]
    public void All_gains_of_points_are_announced_and_uploaded_but_only_a_gain_of_four_or_more_renews_the_bets()
    {
        game.incVIPPoints(3);
        Assert.Equal(["green VIPPointsNotice"], game.UI.Toasts);
        Assert.False(game.u.vipLvUpSignal);
        Assert.Equal(5000, game["playerInfo.vip.vipNextRefresh"]);

        game.incVIPPoints(30);
        Assert.Equal((33, 3, true), (game.getVIPPoints(), game.getVIPLevel(), game.u.vipLvUpSignal));
        Assert.Equal(["green VIPPointsNotice", "green VIPPointsNotice", "green VIPLvUpNotice"], game.UI.Toasts);
        Assert.Equal(["updateVIPPoints", "updateVIPPoints"], game.r.cmds);
        // Zero makes a renewal due at once. The gain of 3 points left the time at 5000.
        Assert.Equal(0, game["playerInfo.vip.vipNextRefresh"]);
    }

    [Fact]
    public void Bets_are_renewed_every_23_hours()
    {
        game.useVIPBet();
        game.useVIPBet();
        // One bet was left, so the second use has no effect and isn't logged.
        Assert.Equal([("VIPBet", "Use", 1)], game.Events);
        Assert.Equal(0, game.getVIPBetLeft());

        game.refreshVIPBet();
        game.useVIPBet();
        game.refreshVIPBet();
        // The first refresh is due at 5000 and sets the next one 23 hours later: 5000 + 23 *
        // 3,600,000 ms = 82,805,000. The second comes too early, so the bet that was used stays
        // used.
        Assert.Equal((0, 82_805_000), (game.getVIPBetLeft(), game["playerInfo.vip.vipNextRefresh"]));
    }

    [Fact]
    public void A_long_winning_streak_pays_no_more_than_the_VIP_level_allows()
    {
        game.getVIPSteakBonus();

        // The streak of 9 is cut to streakMax, 4. The entry streak4 pays 6 times the banks' income
        // of 30, so 180.
        Assert.Equal(6 * 30, game["playerInfo.money.curPoints"]);
        Assert.Equal(["green WinStreakBonus"], game.UI.Toasts);

        // A full treasury can't take the money, and the player is told so.
        var money = game.d.db["playerInfo"]["money"];
        money.SetField("maxPoints", 6 * 30);
        game.getVIPSteakBonus();
        Assert.StartsWith("green WinStreak\n", game.UI.Toasts[^1]);
        money.SetField("maxPoints", 1_000_000);

        // With no buildings to count there is no income to multiply, so the money stays the same
        // although there is space again.
        game.d.db["buildings"].SetField("buildingCount", 0);
        game.getVIPSteakBonus();
        Assert.Equal(6 * 30, game["playerInfo.money.curPoints"]);
        Assert.Equal(3, game.UI.Toasts.Count);
    }
}
