/*
 * Checks dbVersionCheck and inventoryUpgrade, which bring the database of an earlier version up to
 * date. Start expands a pattern into a database, sets a fixed server time and attaches a
 * ToldChanges that records what the game reports. The upgrade adds its records to "playerInfo" in
 * a fixed order, so the last key shows how far it has come. One test takes its database from a
 * real server instead, which ties the upgrade and dbFix to what a new account contains.
 */
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

public sealed class UpgradeTests
{
    /// <summary>
    /// Milliseconds. The times expected below are calculated from this value.
    /// </summary>
    private const long Now = 1_800_000_000_000;

    /// <summary>The parts of the oldest version's database that the upgrade uses.</summary>
    private const string Old = """
        {
          "playerInfo":{"notice":{"n25Finished":true},"maxPopulation":120},
          "interact":{"ubid":""},
          "buildings":{"palaceLv":0},
          "units":{"{unit}":{"unitPhase":1}},
          "buff":{"EarthShake":{}},
          "scrolls":{},
          "compoundScrolls":{},
          "Scrolls":{},
          "CompoundScrolls":{},
          "Buildings":{"Barrack":{"lv{1-22}":{"unlockUnit":"Archer"}}},
          "gameSettings":{"resControlv2":{"th1":{"{money|material}Limit":1,"{money|material}Supress":2,"{money|material}SupressRatio":60,"{money|material}Max":3,"{money|material}MaxRatio":20}}}
        }
        """;

    private static (GameState Game, ToldChanges Told) Start(string pattern)
    {
        var game = new GameState(new TreePattern(Now).Expand(pattern).ToString());
        var told = new ToldChanges();
        (game.d.serverTime, game.sync, game.u.i) = (Now, told, game);
        // The upgrade has to add this record itself, so it is removed if the database has it
        // already. A pattern such as "{}" has no "playerInfo" at all.
        game.d.db["playerInfo"]?.RemoveField("orders");
        return (game, told);
    }

    [Fact]
    public void An_old_database_gains_everything_that_later_versions_have_added()
    {
        var (game, told) = Start(Old);
        game.dbVersionCheck();

        var player = game.d.db["playerInfo"];
        // The first two keys come from the old database. The others appear in the order in which
        // the upgrade adds them, so this also fails if two of its steps change places.
        Assert.Equal("notice maxPopulation dailyTask nextShareNotice storeReviewed storeReviewDeclined storeReviewNextNotice fbImageCache vip winRate rateBattles "
            + "dailyResourceControl king arena helpDisable dailyRewards pvpData broCoin broDonation orders expedition lngVersions translationHelped items "
            + "nextFreeChatReset chatWorldSend chatNationSend honorNextReward advancedBuff rts syncKeys "
            + "treasureNext gemPkg1Purchased gemPkg2Purchased gemPkg3Purchased gemPkg4Purchased gemPkg5Purchased gemPkg6Purchased", string.Join(' ', player.keys));
        Assert.Equal("KingData ArenaData DailyRewards Units PVPData Expedition PlayerItems Buff", told.ToString());
        // The next reset is 72,000,000 ms, or 20 hours, after Now.
        Assert.Equal("""{"searchTimes":1,"attackTimes":1,"arenaCoin":0,"arenaNextReward":0,"nextReset":1800072000000}""", player["arena"].ToString());
        // The next refresh is 23 hours after Now. The fields from "moneyLimit" on are copied from
        // "th1" in the game's settings.
        Assert.Equal("""{"nextRefresh":1800082800000,"moneyProduction":0,"materialProduction":0,"civResProduction":0,"timeSandProduction":0,"moneyLoot":0,"materialLoot":0,"civResLoot":0,"timeSandLoot":0,"moneyLimit":1,"materialLimit":1,"moneySupress":2,"materialSupress":2,"moneySupressRatio":60,"materialSupressRatio":60,"moneyMax":3,"materialMax":3,"moneyMaxRatio":20,"materialMaxRatio":20}""",
            player["dailyResourceControl"].ToString());
        // The next notice is due two minutes after Now, and the population of "rts" is taken from
        // the player's own limit of 120.
        Assert.Equal((1_800_000_120_000, 120, 0), (game["playerInfo.storeReviewNextNotice"], game["playerInfo.rts.maxPopulation"], game["units.navy.currentPowerPercent"]));
        Assert.Equal("""{"lng":"AR","mainLv":1,"attachLv":1,"attachBuffType":""}""", player["king"]["policy"]["arabicCiv"].ToString());
        // The levels lie on both sides of a step: 9 still needs 4 stars, 10 needs 5.
        Assert.Equal([2, 3, 4, 4, 5, 5], new[] { 2, 3, 6, 9, 10, 22 }.Select(level => game[$"Buildings.Barrack.lv{level}.starNeed"]));
        // The buff that the city already had stays in front, and the new ones follow it.
        Assert.Equal(["EarthShake", "lightInfantryAtk1Day", "lightInfantryAtk7Day", "heavyInfantryAtk1Day"], game.d.db["buff"].keys.Take(4));
        Assert.True(player["notice"]["n25Finished"].b);
    }

    /// <summary>
    /// The upgrade must look for each record separately. If it skipped a city that has the older records,
    /// the newest one would be missing there, and the game couldn't open the city.
    /// </summary>
    [Fact]
    public void A_city_that_lacks_only_the_newest_record_gains_it()
    {
        var (game, _) = Start(Old);
        game.dbVersionCheck();
        var player = game.d.db["playerInfo"];
        // The first run has added everything, so now this record alone is missing.
        player.RemoveField("orders");
        game.dbVersionCheck();
        Assert.True(player["orders"].IsObject);
    }

    [Fact]
    public void A_second_run_changes_nothing()
    {
        var (game, told) = Start(Old);
        game.dbVersionCheck();
        var upgraded = game.d.db.ToString();
        told.Clear();
        // A day later, any time that the second run calculated anew would differ from the stored
        // one.
        game.d.serverTime += 86_400_000;
        game.dbVersionCheck();
        Assert.Equal(upgraded, game.d.db.ToString());
        // These two are told on each run, even if nothing in them has changed.
        Assert.Equal("Units PVPData", told.ToString());
    }

    [Fact]
    public void The_upgrade_and_the_repair_leave_a_new_account_unchanged()
    {
        using var folder = new TemporaryFolder();
        using var server = new GameServer(new ServerSettings { Folder = folder.Path });
        var (game, told) = Start("{}");
        // The database of a device that has just registered replaces the empty one, while the
        // fixed time and the recorder stay in place.
        var db = game.d.db = new Device(server.Addresses.Game).Register().ToXSONObject();
        var player = db["playerInfo"];
        // Move "syncKeys" to the end of the record, where the upgrade will add it again.
        player.RemoveField("syncKeys");
        player.SetField("syncKeys", XSONObject.obj);
        var before = db.ToString();

        // Undo one of the last changes that the upgrade makes, and the last one that the repair makes. If both are made again, neither has stopped halfway.
        player.RemoveField("syncKeys");
        player["material"]["maxPoints"].SetNumber(1);
        game.dbVersionCheck();
        game.dbFix();
        Assert.Equal(before, db.ToString());
        Assert.Equal("Units PVPData", told.ToString());
    }

    /// <summary>
    /// Each row damages something that one step reads, and names the key added just before that
    /// step. Without "notice", nothing follows "dailyTask"; without "maxPopulation", "rts" is
    /// missing after "advancedBuff"; without "th1", "dailyResourceControl" is missing after
    /// "rateBattles". The failure must not reach the caller, or the test would end with an
    /// exception.
    /// </summary>
    [Theory]
    [InlineData("\"notice\":{\"n25Finished\":true},", "", "dailyTask")]
    [InlineData("\"maxPopulation\":120", "\"x\":1", "advancedBuff")]
    [InlineData("\"th1\"", "\"th2\"", "rateBattles")]
    public void An_upgrade_that_fails_at_a_damaged_record_keeps_what_it_has_added_so_far(string text, string damaged, string last)
    {
        var (game, _) = Start(Old.Replace(text, damaged));
        game.dbVersionCheck();
        Assert.Equal(last, game.d.db["playerInfo"].keys[^1]);
    }

    /// <summary>
    /// The name of the field begins with the version of the client, here "2.5".
    /// </summary>
    [Theory]
    [InlineData("CN", true)]
    [InlineData("EN", false)]
    public void Only_players_who_use_Chinese_get_a_field_for_the_news_about_the_new_version(string language, bool flagged)
    {
        var (game, _) = Start(Old);
        (game.preferLng, game.clientVersion) = (language, "2.5");
        game.dbVersionCheck();
        Assert.Equal(flagged, game.d.db["playerInfo"].HasField("2.5UpgradeNoticed"));
    }

    /// <summary>
    /// Scrolls 17 to 19 all have the first power, but it counts only once for the cavalry: the
    /// first row would otherwise give more than 1. The compound scroll adds the second power, as in
    /// 100 + 50 = 150. The percentage is rounded, with halves going to the even number: 1 of 200 is
    /// 0.5 and becomes 0, 3 of 200 is 1.5 and becomes 2.
    /// </summary>
    [Theory]
    [InlineData(1, 0, 200, 1, 0)]
    [InlineData(3, 0, 200, 3, 2)]
    [InlineData(100, 50, 200, 150, 75)]
    public void The_power_of_a_unit_is_the_sum_of_its_scrolls_power(int first, int second, int most, int power, int percent)
    {
        // The opening quotation mark in each text keeps "Scrolls" from also matching the end of
        // "CompoundScrolls". Capital and small letters count, so the scrolls of the game and those
        // of the player are replaced separately.
        var (game, _) = Start(Old
            .Replace("\"Scrolls\":{}", "\"Scrolls\":{\"scroll{17|18}\":{\"unlockUnit\":\"Chariot\"},\"scroll19\":{\"unlockUnit\":\"Tank\"}}")
            .Replace("\"CompoundScrolls\":{}", "\"CompoundScrolls\":{\"compoundScroll1\":{\"unlockUnit\":\"Chariot\"}}")
            .Replace("\"scrolls\":{}", $"\"scrolls\":{{\"scroll{{17-19}}\":{{\"power\":{first},\"scrollUpgraded\":true}}}}")
            .Replace("\"compoundScrolls\":{}", $"\"compoundScrolls\":{{\"compoundScroll1\":{{\"power\":{second},\"scrollUpgraded\":true}}}}"));
        game.dbVersionCheck();
        Assert.Equal((most, power, percent), (game["units.cavalry.currentPowerMax"], game["units.cavalry.currentPower"], game["units.cavalry.currentPowerPercent"]));
        Assert.Equal(0, game["units.navy.currentPowerMax"]);
    }

    /// <summary>
    /// All three scrolls start with the same fields, and only level 3 is incomplete, with 4 used
    /// and 3 in stock. For scroll18 the stock fills the gap and is then cleared, which gives the
    /// full power of 100. Scroll39 keeps both numbers and gets 96, and scroll17 gets no power. The
    /// unit has the sum, 100 + 96 = 196.
    /// </summary>
    [Fact]
    public void Scrolls_that_were_stored_by_level_get_a_single_power()
    {
        const string scrolls = """
            {
              "scrolls":{"scroll{17|18|39}":{"lv{1|2|4|5}Used":5,"lv3Used":4,"lv{2|4|5}Count":0,"lv3Count":3}},"compoundScrolls":{},
              "Scrolls":{"scroll{17|18|39}":{"unlockUnit":"Archer","{stat}":2}},"CompoundScrolls":{},
              "Units":{"Archer":{"unitType":"lightInfantry"}},"units":{"lightInfantry":{"{stat}":10}}
            }
            """;
        var (game, told) = Start(scrolls);
        game.inventoryUpgrade();
        // The second run must not add the bonus of 18 to "united" again, nor report the scrolls a
        // second time.
        game.inventoryUpgrade();

        Assert.Equal((100, 5, 0), (game["scrolls.scroll18.power"], game["scrolls.scroll18.lv3Used"], game["scrolls.scroll18.lv3Count"]));
        Assert.Equal((96, 4, 3), (game["scrolls.scroll39.power"], game["scrolls.scroll39.lv3Used"], game["scrolls.scroll39.lv3Count"]));
        Assert.False(game.d.db["scrolls"]["scroll17"].HasField("power"));
        Assert.Equal((196, 10 + 3 * 3 * 2), (game["units.lightInfantry.power"], game["units.lightInfantry.united"]));
        Assert.Equal("scroll18 scroll39 Units Units", told.ToString());
    }
}
