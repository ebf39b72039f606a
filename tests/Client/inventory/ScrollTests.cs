/*
 * Checks the rules for using, joining, upgrading and selling scrolls and for casting magic, by
 * calling the client's game engine directly. The constructor stocks the player and fixes prices;
 * tests then change fields of the db tree, call methods of game and read the tree back. Sections
 * with a capital, such as Scrolls, hold the tables of prices and parts, while lower-case ones,
 * such as scrolls, hold the player's counts, power and running activations. To end an activation,
 * an upgrade or magic, a test moves the time or the stored end and then calls the matching check
 * method.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class ScrollTests : IDisposable
{
    /// <summary>
    /// Joined is made of one copy each of Evasion and Endurance, and its activations use up copies
    /// of those two, not of Joined itself.
    /// </summary>
    private const string Archers = "scroll18", Joined = "compoundScroll1", Evasion = "scroll24", Endurance = "scroll25";

    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so changes to this client's
    /// records don't reach the next case.
    /// </summary>
    private readonly TestClient client = TestClient.InCity();

    private DataEngine game => client.Game;
    private XSONObject db => game.d.db;

    public ScrollTests()
    {
        // With frame updates off, an activation doesn't end behind a test's back. The test that
        // needs them turns them on again.
        game.enableFrameUpdate = false;
        foreach (var resource in new[] { "money", "timeSand" }) db["playerInfo"][resource].Set(("curPoints", 100_000), ("maxPoints", 200_000));
        // The stock must cover the dearest activation below, which takes 100 copies and 15 of each
        // part.
        foreach (var scroll in new[] { Archers, Evasion, Endurance }) db["scrolls"][scroll].SetField("lv1Count", 150);
        foreach (var item in db["items"].list) item.SetField("count", 20);
        // The phase decides whether the player has the soldiers that a scroll is for: with
        // heavyInfantry at 1, Joined is refused.
        foreach (var type in new[] { "lightInfantry", "heavyInfantry" }) db["units"][type].SetField("unitPhase", 2);
        // Fixed prices let the tests state costs as plain multiples of 1000 gold and 200 time
        // sand.
        db["Scrolls"][Archers].Set(("money", 1000), ("timeSand", 200));
        db["CompoundScrolls"][Joined].Set(("money", 1000), ("timeSand", 200));
    }

    public void Dispose() => client.Dispose();

    private long Stock(string resource) => db.Long("playerInfo", resource, "curPoints");
    private int Copies(string scroll) => db.Int("scrolls", scroll, "lv1Count");
    /// <summary>
    /// The table names a part by its item name, so the name is turned into an id before the
    /// player's count can be read.
    /// </summary>
    private int Parts(string type, string scroll, string part) => db.Int("items", game.u.getItemIDByName(db.Text(NumberedTable(type), scroll, part)), "count");
    private static string NumberedTable(string type) => type == "scroll" ? "Scrolls" : "CompoundScrolls";

    /// <summary>Everything that a scroll or its sale can change, as text.</summary>
    private string Everything() => string.Join('\n', new[] { "playerInfo", "scrolls", "compoundScrolls", "items", "units" }.Select(part => db[part].ToBSONObject().ToString()));

    /// <summary>
    /// The factor is the square of the quality: power 10 is still quality 1 and costs 1 time the
    /// price, power 11 is quality 2 and costs 4 times, and power 99 is quality 5 and costs 25
    /// times. Copies and parts follow their own steps.
    /// </summary>
    [Theory]
    [InlineData(0, 1, 1, 1)]
    [InlineData(10, 1, 1, 1)]
    [InlineData(11, 3, 3, 4)]
    [InlineData(26, 10, 6, 9)]
    [InlineData(46, 30, 10, 16)]
    [InlineData(99, 100, 15, 25)]
    public void The_higher_a_scrolls_quality_the_more_its_activation_costs(int power, int copies, int parts, int factor)
    {
        foreach (var (type, id, used) in new[] { ("scroll", Archers, new[] { Archers }), ("compoundScroll", Joined, [Evasion, Endurance]) })
        {
            db[type + "s"][id].SetField("power", power);
            var (money, sand, part1, part2) = (Stock("money"), Stock("timeSand"), Parts(type, id, "part1"), Parts(type, id, "part2"));
            var before = used.Select(Copies).ToArray();
            Assert.True((type == "scroll" ? game.useScroll(id) : game.useCompoundScroll(id)).Flag("res"));
            Assert.Equal((money - 1000 * factor, sand - 200 * factor), (Stock("money"), Stock("timeSand")));
            Assert.Equal((part1 - parts, part2 - parts), (Parts(type, id, "part1"), Parts(type, id, "part2")));
            Assert.Equal(before.Select(count => count - copies), used.Select(Copies));
            // One time sand of the cost stands for 1000 ms of activation: at power 11 the cost is
            // 200 * 4 = 800, so the countdown starts at 800,000 ms.
            Assert.Equal((true, 200_000L * factor), (game.isScrollActivating(type, id), game.getScrollActivateCountdown(type, id)));
        }
    }

    [Fact]
    public void A_player_with_a_large_treasury_pays_more_gold_for_a_scroll_and_sees_that_price()
    {
        // A treasury of two and a half times the priceStores value raises the gold price by the
        // same ratio: 1000 * 4 at power 11 becomes 10,000. Time sand stays at 200 * 4 = 800.
        db["playerInfo"]["money"].SetField("maxPoints", db.Long("gameSettings", "priceStores", "money") * 5 / 2);
        foreach (var (type, id) in new[] { ("scroll", Archers), ("compoundScroll", Joined) })
        {
            db[type + "s"][id].SetField("power", 11);
            var (money, sand) = (Stock("money"), Stock("timeSand"));
            Assert.Equal(10_000, game.u.getScrollActiveResCountNr(type, id, 2));
            Assert.True((type == "scroll" ? game.useScroll(id) : game.useCompoundScroll(id)).Flag("res"));
            Assert.Equal((money - 10_000, sand - 800), (Stock("money"), Stock("timeSand")));
        }
    }

    /// <summary>A scroll can't be used if anything is missing, if it is mastered, or if the player doesn't have the soldiers that it is for.</summary>
    [Fact]
    public void A_scroll_that_cant_be_used_costs_nothing()
    {
        // Each pair is a value that blocks the scroll and the path of the field to put it in. 999
        // and 199 are one short of the price, 100 is the power of a mastered scroll, and 1 is a
        // phase too low.
        foreach (var (lack, path) in new[]
        {
            (0, "scrolls scroll24 lv1Count"), (0, "scrolls scroll25 lv1Count"), (0, "items item13 count"), (0, "items item15 count"),
            (999, "playerInfo money curPoints"), (199, "playerInfo timeSand curPoints"), (100, "compoundScrolls compoundScroll1 power"), (1, "units heavyInfantry unitPhase"),
        })
        {
            var names = path.Split(' ');
            var (record, had) = (db[names[0]][names[1]], db.Long(names));
            record.SetField(names[2], lack);
            // The snapshot is taken after the field has been spoiled, so it shows only what the
            // refused call itself changes.
            var before = Everything();
            var answer = game.useCompoundScroll(Joined);
            Assert.False(answer.Flag("res"), path);
            Assert.Contains(names[0] == "units" ? "Spearman" : "missing", answer.Text("des"));
            Assert.Equal(before, Everything());
            // Putting the old value back leaves one obstacle per round. The successful use after
            // the loop confirms that nothing else stood in the way.
            record.SetField(names[2], had);
        }
        Assert.True(game.useCompoundScroll(Joined).Flag("res"));
    }

    [Fact]
    public void A_scrolls_quality_before_its_activation_decides_how_much_the_soldiers_gain()
    {
        var archers = db["units"]["lightInfantry"];
        archers.SetField("unitPhase", 1);
        // The unit's currentPower adds up all scrolls for that unit, so the others need a known
        // power for the sums below.
        string[] others = [.. db["Scrolls"].keys.Where(id => id != Archers && db["Scrolls"][id].Text("unlockUnit") == "Archer")];
        foreach (var id in others) db["scrolls"][id].SetField("power", 10);
        // The activation ends one millisecond from now, so the first check must leave it running
        // and the one after serverTime++ must finish it.
        db["scrolls"][Archers].Set(("power", 9), ("activating", true), ("activatingUntil", game.d.serverTime + 1));
        var accuracy = archers.Long("atkAccuracy");
        game.checkScrollActivate("scroll", Archers);
        Assert.True(game.isScrollActivating("scroll", Archers));
        game.d.serverTime++;
        game.checkScrollActivate("scroll", Archers);
        // A repeated check must not pay out twice: power goes from 9 to 11 once, and accuracy
        // rises by 1, the gain of quality 1, although power 11 is already quality 2.
        game.checkScrollActivate("scroll", Archers);
        // Soldiers who know at least a tenth of what they can learn have a second star.
        Assert.Equal((false, 11, accuracy + 1), (game.isScrollActivating("scroll", Archers), game.getScrollPower("scroll", Archers), archers.Long("atkAccuracy")));
        // The percentage drops its fraction: with one other scroll, 11 + 10 = 21 of 200 is 10.5,
        // which counts as 10.
        Assert.Equal((2, 2, 11 + 10 * others.Length, 100 + 100 * others.Length, 10), (archers.Int("power"), archers.Int("star"), archers.Int("currentPower"), archers.Int("currentPowerMax"), archers.Int("currentPowerPercent")));

        // The archers' scroll also strengthens the better soldiers who have replaced the archers here, but gives them no star.
        archers.Set(("unitPhase", 2), ("star", 1));
        // From 99 the scroll gains 6 and ends at 105, so power isn't cut off at 100. Quality 5
        // adds 5 to accuracy, which makes 6 with the earlier 1.
        db["scrolls"][Archers].SetField("power", 99);
        game.finishScrollActivate("scroll", Archers);
        Assert.Equal((105, accuracy + 6, 1), (game.getScrollPower("scroll", Archers), archers.Long("atkAccuracy"), archers.Int("star")));
    }

    /// <summary>An activation ends on time even while the inventory is closed. Otherwise soldiers would fight without what they have learned.</summary>
    [Fact]
    public void Activations_strengthen_the_soldiers_even_if_the_player_doesnt_look_at_his_scrolls()
    {
        // Three activations are due at once and one in a minute. The last shows that the frame
        // update ends only what is due.
        foreach (var (section, id, seconds) in new[] { ("scrolls", Archers, 0), ("scrolls", Evasion, 0), ("compoundScrolls", Joined, 0), ("scrolls", Endurance, 60) })
            db[section][id].Set(("power", 9), ("activating", true), ("activatingUntil", game.d.serverTime + seconds * 1000));
        game.enableFrameUpdate = true;
        client.Advance(1.5);
        Assert.Equal((11, 11, 11, 9),
            (game.getScrollPower("scroll", Archers), game.getScrollPower("scroll", Evasion), game.getScrollPower("compoundScroll", Joined), game.getScrollPower("scroll", Endurance)));
        Assert.True(game.isScrollActivating("scroll", Endurance));
    }

    [Fact]
    public void Of_two_items_that_save_time_only_the_better_one_has_an_effect()
    {
        var ends = db["playerInfo"]["advancedBuff"];
        db["gameSettings"]["itemControlV2"]["ReduceScrollTime"].SetField("effect", 20);
        db["gameSettings"]["itemControlV2"]["ReduceScrollTime2"].SetField("effect", 30);
        // An item still works in the very millisecond in which it ends: 20% off 200,000 ms leaves
        // 160,000.
        ends.SetField("ReduceScrollTime", game.d.serverTime);
        game.useScroll(Archers);
        Assert.Equal(160_000, game.getScrollActivateCountdown("scroll", Archers));
        ends.SetField("ReduceScrollTime2", game.d.serverTime + 1);
        game.useScroll(Archers);
        // Only the 30% counts. Adding both would leave 100,000 ms, and applying one after the
        // other 112,000. The second use also restarts the countdown instead of extending it.
        Assert.Equal(140_000, game.getScrollActivateCountdown("scroll", Archers));
    }

    [Fact]
    public void Gems_buy_exactly_what_is_missing_and_finish_an_activation_at_once()
    {
        // At power 11 the activation needs 3 copies of each scroll, 3 of each part and 4000 gold.
        // The player has 1 Evasion, no item15 and 3500 gold, so he lacks 2, 3 and 500. Endurance
        // suffices, so com2ID is absent.
        db["compoundScrolls"][Joined].SetField("power", 11);
        db["scrolls"][Evasion].SetField("lv1Count", 1);
        db["items"]["item15"].SetField("count", 0);
        db["playerInfo"]["money"].SetField("curPoints", 3500);
        db["playerInfo"].SetField("gem", 100_000);
        game.gemRequestBuyScrollMaterial("compoundScroll", Joined);
        var asked = game.gemUsageInfo;
        Assert.Equal((Evasion, 2, "item15", 3, 500, false), (asked.Text("com1ID"), asked.Int("com1Number"), asked.Text("item1ID"), asked.Int("item1Number"), asked.Int("money"), asked.HasField("com2ID")));
        var item = db.Int("gameSettings", "itemGemRatio") * db.Int("buildings", "palaceLv");
        // Everything missing is first valued in gold, and the sum is turned into gems in one step.
        Assert.Equal(game.calcResourceToGem(2 * db.Int("Scrolls", Evasion, "money") + 3 * item + 500, "money"), asked.Int("price"));
        // The request only fills gemUsageInfo with the offer; doGemUsage then pays for it and
        // carries it out.
        Assert.True(game.doGemUsage());
        Assert.True(game.useCompoundScroll(Joined).Flag("res"));
        Assert.Equal((0, 0, 0), (Copies(Evasion), db.Int("items", "item15", "count"), Stock("money")));

        game.gemRequestFinishScrollActivate("compoundScroll", Joined);
        Assert.True(game.doGemUsage());
        game.checkScrollActivate("compoundScroll", Joined);
        // Power 11 gains 3. With no activation left, the next request has a price of 0 and
        // doGemUsage refuses it.
        Assert.Equal(14, game.getScrollPower("compoundScroll", Joined));
        game.gemRequestFinishScrollActivate("compoundScroll", Joined);
        Assert.Equal(0, game.gemUsageInfo.Int("price"));
        Assert.False(game.doGemUsage());
    }

    [Fact]
    public void Two_scrolls_are_joined_into_one_that_sells_for_less_than_it_cost()
    {
        var money = Stock("money");
        // 151 is one more than the stock of either part, and compoundScroll77 isn't in the table.
        Assert.False(game.scrollCraft(Joined, 0) || game.scrollCraft(Joined, -1) || game.scrollCraft(Joined, 151) || game.scrollCraft("compoundScroll77", 1));
        Assert.True(game.scrollCraft(Joined, 2));
        Assert.Equal((148, 148, 2, money - 2000, 99_600L), (Copies(Evasion), Copies(Endurance), db.Int("compoundScrolls", Joined, "lv1Count"), Stock("money"), Stock("timeSand")));
        Assert.False(game.sellInventoryItem("compoundScroll", Joined, 1, 3));
        Assert.True(game.sellInventoryItem("compoundScroll", Joined, 1, 2));
        Assert.InRange(Stock("money"), money - 2000 + 1, money - 1);
    }

    /// <summary>
    /// Half of 1001 is cut to 500 before doubling, so level 3 brings 500 * 4 * 3 = 6000 and not
    /// 6006. An item brings 10 * 12 = 120, so five bring 600. Selling 21 fails because the player
    /// has 20.
    /// </summary>
    [Theory]
    [InlineData("scroll", Archers, 1, 3, 1500)]
    [InlineData("scroll", Archers, 3, 3, 6000)]
    [InlineData("scroll", Archers, 5, 3, 24_000)]
    [InlineData("item", "item1", 1, 5, 600)]
    [InlineData("item", "item1", 1, 21, 0)]
    [InlineData("item", "item1", 1, 0, 0)]
    [InlineData("item", "item1", 1, -5, 0)]
    [InlineData("scroll", Archers, 6, 1, 0)]
    [InlineData("scroll", "scroll200", 1, 1, 0)]
    [InlineData("recipe", Joined, 1, 1, 0)]
    public void Each_level_doubles_what_a_copy_sells_for_and_an_impossible_sale_changes_nothing(string type, string id, int level, int amount, int brings)
    {
        db["gameSettings"].Set(("scrollSellRatio", 50), ("itemSellBase", 10));
        db["buildings"].SetField("palaceLv", 12);
        db["Scrolls"][Archers].SetField("money", 1001);
        foreach (var count in new[] { "lv3Count", "lv5Count" }) db["scrolls"][Archers].SetField(count, 3);
        var (before, money) = (Everything(), Stock("money"));
        Assert.Equal(brings > 0, game.sellInventoryItem(type, id, level, amount));
        Assert.Equal(money + brings, Stock("money"));
        if (brings == 0) Assert.Equal(before, Everything());
    }

    /// <summary>No copy is lost if an upgrade fails, and a second upgrade has to wait for the first.</summary>
    [Fact]
    public void An_upgrade_turns_three_scrolls_into_one_of_the_next_level_or_gives_them_back()
    {
        var scroll = db["scrolls"][Archers];
        var (won, lost) = (0, 0);
        // Success is a matter of chance, so many rounds are played to see both results; the bounds
        // at the end are loose enough for ordinary luck.
        for (var round = 0; round < 60; round++)
        {
            scroll.Set(("lv3Count", 3), ("lv4Count", 0));
            db["playerInfo"]["money"].SetField("curPoints", 9000);
            Assert.True(game.scrollUpgrade("scroll", Archers, 3));
            Assert.False(game.scrollUpgrade("scroll", Evasion, 1));
            Assert.Equal((0, 0L, game.d.serverTime + 1_800_000), (scroll.Int("lv3Count"), Stock("money"), db.Long("scrolls", "harvestTime")));
            // This check comes before harvestTime, so the upgrade must keep running.
            game.checkScrollUpgrade();
            Assert.True(db.Flag("scrolls", "upgrading"));
            // An end far in the past makes the upgrade due without moving the clock. Of the two
            // checks that follow, the second must not hand out scrolls again.
            db["scrolls"].SetField("harvestTime", 100);
            game.checkScrollUpgrade();
            game.checkScrollUpgrade();
            if (scroll.Int("lv4Count") == 1 && scroll.Int("lv3Count") == 0) won++;
            if (scroll.Int("lv4Count") == 0 && scroll.Int("lv3Count") == 3) lost++;
        }
        // A round that lost copies, or gave both the new scroll and the old ones, would count as
        // neither and break this sum.
        Assert.Equal(60, won + lost);
        Assert.True(won > 20 && lost > 8, $"{won} won, {lost} lost");
        Assert.False(game.scrollUpgrade("scroll", Archers, 5) || game.scrollUpgrade("scroll", Archers, 0) || game.scrollUpgrade("item", "item1", 1));
    }

    [Fact]
    public void Each_use_of_magic_adds_four_hours_and_the_effect_ends_one_second_after_the_countdown()
    {
        const long hours = 4 * 3_600_000;
        db["playerInfo"].SetField("gem", 250);
        var now = game.d.serverTime;
        Assert.Equal("Intrepid Assault activated, all units will have 30% more critical strike in 4 hours.", game.useScroll("scroll5").Text("des"));
        Assert.Equal("You have 4 more hours for Intrepid Assault.", game.useScroll("scroll5").Text("des"));
        // Two uses at 100 gems each leave 50 of 250.
        Assert.Equal((50, 2 * hours), (db.Int("playerInfo", "gem"), game.getMagicCountdown("scroll5")));

        db["playerInfo"].SetField("location", XSONObject.obj);
        // Scroll1 works at 23 o'clock but not at 12, and scroll2 the other way round. Both extend
        // the same doubleUntil, so one use of each adds up to eight hours.
        game.clock = new Clocks(12);
        Assert.Equal((false, true), (game.useScroll("scroll1").Flag("res"), game.useScroll("scroll2").Flag("res")));
        game.clock = new Clocks(23);
        Assert.Equal((true, false), (game.useScroll("scroll1").Flag("res"), game.useScroll("scroll2").Flag("res")));
        Assert.Equal(2 * hours, game.getMagicCountdown("scroll1"));

        game.d.serverTime = now + 2 * hours + 999;
        game.checkMagicEnd();
        // At 999 ms past the end the buff and doubleUntil are still stored; one millisecond later
        // a single check clears both.
        Assert.Equal((1, now + 2 * hours), (db.Int("buff", "IntrepidAssault", "valid"), db.Long("playerInfo", "timeSand", "doubleUntil")));
        game.d.serverTime++;
        game.checkMagicEnd();
        Assert.Equal((0, 0), (db.Int("buff", "IntrepidAssault", "valid"), db.Long("playerInfo", "timeSand", "doubleUntil")));
        Assert.Null(game.useScroll("scroll0"));
    }

    [Fact]
    public void Items_and_scrolls_sell_for_less_than_they_cost()
    {
        var item = new SaleTerms(game, "item", "item1", 1).price;
        // The right side is the gold value that the gem shop puts on one missing item, so buying
        // and reselling can't pay.
        Assert.True(item < db.Int("gameSettings", "itemGemRatio") * db.Int("buildings", "palaceLv"));
        foreach (var (type, ids) in new[] { ("scroll", db["Scrolls"].keys), ("compoundScroll", db["CompoundScrolls"].keys) })
            foreach (var id in ids)
                Assert.True(new SaleTerms(game, type, id, 1).price is > 0 and var price && price < db.Int(NumberedTable(type), id, "money"), id);
    }

    /// <summary>The method that checks the names, updateDBID, also stores the ids of each scroll's parts in the scroll's row of the table.</summary>
    [Fact]
    public void Wrong_names_in_the_tables_are_logged()
    {
        using var log = new LogLines();
        xDebug.allowLog = true;
        game.updateDBID();
        Assert.DoesNotContain(log.Errors, line => line.Contains("数据错误"));
        Assert.Equal((1, 2, 24, 25), (db.Int("Scrolls", Archers, "part1ID"), db.Int("Scrolls", Archers, "part2ID"), db.Int("CompoundScrolls", Joined, "com1ID"), db.Int("CompoundScrolls", Joined, "com2ID")));
        // No item is called Wheel. This also shows that the check does report errors, which the
        // empty log above can't prove.
        db["Scrolls"]["scroll20"].SetField("part2", "Wheel");
        game.updateDBID();
        Assert.Contains(log.Errors, line => line.Contains("Scrolls index 20 part2 Wheel 数据错误"));
    }

    private sealed class Clocks(int hour) : TimeProvider
    {
        /// <summary>
        /// The local zone is UTC as well, so the hour passed in is the local hour on whichever
        /// machine runs the test.
        /// </summary>
        public override DateTimeOffset GetUtcNow() => new(2026, 3, 1, hour, 0, 0, TimeSpan.Zero);
        public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;
    }
}
