/*
 * Tests single game rules on a database given as text: gem prices, the trimming of lists and
 * letters, distances, day and night, and ranks in a brotherhood. Most tests use the shared field
 * game, which xUnit creates anew for each test case, while the two trimming tests build their own
 * state. Rules that depend on the time of day read it from LocalTime.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class GameRuleTests
{
    private readonly GameState game = new("""
        {"gameSettings":{"constControl":{"GEM_TIME_EXPONENT":50,"GEM_TIME__TIMES":100,"SHOP_RES_TIMESAND_EXPONENT":80,"SHOP_RES_TIMESAND_TIMES":10,"five":5}},
        "playerInfo":{"location":{"allowLocation":false,"sunRise":8,"sunSet":16}},
        "brotherhood":{"members":{"a":{"memberID":"anna","gloryMedals":3},"b":{"memberID":"ben","gloryMedals":9},"c":{"memberID":"cleo","president":1}}}}
        """);

    [Fact]
    public void Gems_buy_time_and_resources()
    {
        // An hour is 3600 seconds, and 3600^0.50 * 1.00 = 60 gems, as both settings are
        // percentages. Times below a second, even negative ones, still cost 1 gem.
        Assert.Equal((60, 1, 1), (game.calcTimeToGem(3_600_000), game.calcTimeToGem(999), game.calcTimeToGem(-5000)));
        // 10,000^0.80 is about 1585, and 10 percent of that is 158 after rounding.
        Assert.Equal(158, game.calcResourceToGem(10_000, "timeSand"));
        // A resource without settings costs the minimum of 1 gem, and missing constants give 0 or
        // an empty text.
        Assert.Equal(1, game.calcResourceToGem(10_000, "unknown"));
        Assert.Equal((0.05f, 0, ""), (game.getConstPercent("five"), game.getConstInt("none"), game.getConstStr("none")));
    }

    /// <summary>The oldest entry is removed first, even if it has lost its content or looks like the newest.</summary>
    [Fact]
    public void Full_lists_drop_their_oldest_entries()
    {
        // Seven entries are cut to five: the null and the first {"a":1} go. The equal entry at the
        // end must stay, so entries have to be removed by position, not by content.
        const string Reports = """[null,{"a":1},{"a":2},{"a":3},{"a":4},{"a":5},{"a":1}]""";
        var game = new GameState($$$"""
            {"battles":{"attackReports":{{{Reports}}},"defenseReports":[]},"interact":{"messages":{{{Reports}}}},"gameSettings":{"messageTrim":5}}
            """);
        game.sync = new Sync();
        game.trimAttackReports();
        // The result is false although entries were dropped to keep the limit. In the next test,
        // where letters have become too old, it is true.
        Assert.False(game.trimMessages());
        const string Left = """[{"a":2},{"a":3},{"a":4},{"a":5},{"a":1}]""";
        Assert.Equal((Left, Left), (game.getAllAttackReports().ToString(), game.getAllMessages().ToString()));
    }

    [Fact]
    public void Letters_become_too_old_but_prizes_wait_until_they_are_claimed()
    {
        var game = new GameState("""{"interact":{"messages":[]},"gameSettings":{"messageTrim":50}}""") { sync = new Sync() };
        // Thirty days are 720 hours, so even the letter that is 719 hours old has a timeStamp
        // above zero.
        game.d.serverTime = 30 * Spans.Day;
        // The rows lie on both sides of the limits: News goes between 47 and 49 hours, an
        // unclaimed BroCityRewards between 11 and 13, and a claimed SoloMission within 2, while an
        // unclaimed one is still there after 719.
        foreach (var (type, claimed, hours) in new (string, bool?, int)[]
            { ("News", null, 47), ("News", null, 49), ("SoloMission", false, 719), ("SoloMission", true, 0), ("SoloMission", true, 2), ("BroCityRewards", false, 11), ("BroCityRewards", false, 13) })
        {
            var letter = XSONObject.obj.With(("umid", $"{type} {claimed} {hours}"), ("msgType", type), ("timeStamp", game.d.serverTime - hours * Spans.Hour - 1));
            // Without a value for claimed, the letter has no rewardClaimed field at all, which is
            // the case for News.
            if (claimed is { } isClaimed) letter.SetField("rewardClaimed", isClaimed);
            game.getAllMessages().Add(letter);
        }
        Assert.True(game.trimMessages());
        Assert.Equal(["News  47", "SoloMission False 719", "SoloMission True 0", "BroCityRewards False 11"], game.getAllMessages().list.Select(static letter => letter.Text("umid")));
    }

    /// <summary>
    /// Coordinates are hundredths of a degree, so 100 is one degree, or 111.2 km along the equator.
    /// The tolerance is 0.2 percent plus 0.05, about 0.27 km in that row.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0, 100, 111.2)]
    [InlineData(3569, 13969, 3569, 13969, 0)]
    [InlineData(4886, 235, 4071, -7401, 5837)]
    public void Distances_are_kilometers_on_the_globe(int lat1, int lng1, int lat2, int lng2, float kilometres) =>
        Assert.Equal(kilometres, game.getDistance(lat1, lng1, lat2, lng2), kilometres / 500 + 0.05f);

    [Theory]
    [InlineData("06:00", true, false)]
    [InlineData("08:00", true, true)]
    [InlineData("16:00", true, true)]
    [InlineData("16:01", true, false)]
    [InlineData("18:01", false, false)]
    [InlineData("05:59", false, false)]
    public void The_day_lasts_from_sunrise_to_sunset_or_from_six_to_six_if_these_are_unknown(string time, bool day, bool bySun)
    {
        game.clock = new LocalTime(DateTime.Parse("2026-03-21 " + time));
        Assert.Equal(day, game.dayOrNight());
        // The database holds sunRise 8 and sunSet 16 from the start, but they count only once
        // allowLocation is true. The last minute of day is then 16:00, and 16:01 is night.
        game.d.db["playerInfo"]["location"].SetField("allowLocation", true);
        Assert.Equal(bySun, game.dayOrNight());
    }

    [Theory]
    [InlineData("2026-06-21", 0, 6, 18)]
    [InlineData("2026-06-21", 50, 4, 19)]
    [InlineData("2026-12-21", 50, 7, 16)]
    [InlineData("2026-01-10", -50, 4, 19)]
    public void The_sun_rises_early_in_summer(string date, float latitude, long rise, long set)
    {
        game.clock = new LocalTime(DateTime.Parse(date));
        // The hours are stored as whole numbers and the longitude in hundredths of a degree, so
        // 13.5 becomes 1350.
        game.sunInfo(latitude, 13.5f);
        Assert.Equal((rise, set, 1350), (game["playerInfo.location.sunRise"], game["playerInfo.location.sunSet"], game["playerInfo.location.longitude"]));
    }

    [Fact]
    public void The_president_ranks_first_and_the_other_members_by_honor()
    {
        // Cleo has no gloryMedals but is president, so she comes before ben with 9 and anna with
        // 3. An unknown member gets -1.
        Assert.Equal((1, 2, 3, -1), (game.getBroMemberHonorRank("cleo"), game.getBroMemberHonorRank("ben"), game.getBroMemberHonorRank("anna"), game.getBroMemberHonorRank("dora")));
        Assert.Equal(3, game.getBroMemberCount());
    }

    /// <summary>
    /// Stands still at the given time and uses UTC as the local zone, so results don't depend on
    /// the computer's clock or time zone.
    /// </summary>
    private sealed class LocalTime(DateTime time) : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => new(time, TimeSpan.Zero);
        public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;
    }
}
