/*
 * Checks the loot that getKingAdvantageItem and the methods around it draw, how the daily limits
 * reduce it, and whether the prices of boxes fit their contents. Most tests call the game directly
 * with its own settings table, changing single entries where a result needs round numbers. Where
 * the order of random draws matters, Dice replaces the random source, supplies chosen numbers and
 * records the ranges that were asked for.
 */
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>The scepters and materials that the king gets from chests, cities and boxes. The tests use the game's own tables.</summary>
public sealed class KingLootTests
{
    /// <summary>
    /// Later equals the reset times in the record below. At Now no reset is due, and at Later all
    /// of them are.
    /// </summary>
    private const long Now = 2_000_000, Later = 9_000_000;

    /// <summary>
    /// Palace level 2 and a single VIP point decide which limits apply: the tests change the
    /// entries "th2" and "v1" in the settings.
    /// </summary>
    private readonly GameState game = new("""
        {"playerInfo":{"vip":{"currentPoints":1},"king":{"nextSceptreReset":9000000,
         "policy":{"dailyLoot":0,"nextLootReset":9000000,"dailyPearlLoot":0,"nextPearlLootReset":9000000},
         "equipment":{"dailyLoot":0,"nextLootReset":9000000,"dailyObsidianLoot":0,"nextObsidianLootReset":9000000}}},"buildings":{"palaceLv":2}}
        """) { random = new Random(1) };

    public KingLootTests()
    {
        game.d.serverTime = Now;
        game.d.db.SetField("gameSettings", GameSettings.All.ToXSONObject());
        foreach (var quality in Names.Qualities) king.Set(("dailySceptre" + quality + "Loot", 0), ("totalSceptre" + quality + "Loot", 0));
    }

    private XSONObject king => game.d.db["playerInfo"]["king"];
    private XSONObject settings => game.d.db["gameSettings"];

    /// <summary>Returns the given numbers one after another, and then always the lowest possible number.</summary>
    private sealed class Dice(params int[] draws) : Random
    {
        private readonly Queue<int> draws = new(draws);
        public readonly List<(int From, int To)> Asked = [];

        /// <summary>
        /// As with any Random, the upper bound is excluded. A queued number is returned even if it
        /// lies outside the range, which lets a test force a loot value of 100,000.
        /// </summary>
        public override int Next(int from, int to)
        {
            Asked.Add((from, to));
            return draws.TryDequeue(out var draw) ? draw : from;
        }

        public override double NextDouble() => 0.6;
    }

    [Fact]
    public void A_city_always_gives_ten_valid_rewards()
    {
        foreach (var star in Enumerable.Range(1, 5))
            for (var list = 0; list < 50; list++)
            {
                var things = game.getKingAdvantageItem("star" + star, false, false).list;
                Assert.Equal(10, things.Count);
                // Pearls and obsidian have no quality, so they must repeat their type as slotID
                // and leave slotQuality empty. An unknown type fails in the last case.
                Assert.All(things, thing => Assert.True(thing.Int("slotCount") >= 1 && thing.Text("type") switch
                {
                    "policyItem" => Names.PolicyItems.Contains(thing.Text("slotID")) && Names.Qualities.Contains(thing.Text("slotQuality")),
                    "equipmentItem" => Names.EquipmentItems.Contains(thing.Text("slotID")) && Names.Qualities.Contains(thing.Text("slotQuality")),
                    "sceptre" => settings["kingLootConfig"]["star" + star]["sceptreQuality"].list.Any(quality => quality.str == thing.Text("slotQuality")),
                    var special => special is "pearl" or "obsidian" && thing.Text("slotID") == special && thing.Text("slotQuality") == "",
                }));
            }
    }

    /// <param name="draws">How often each quality is chosen at random, from white to orange.</param>
    [Theory]
    [InlineData(100, "40 10 1", "White12 White12 White12 Green9 Blue1")]
    [InlineData(0, "51", "White1 White1 White1 White1 White1")]
    [InlineData(12, "51", "White2 White2 White2 White2 White2")]
    [InlineData(100_000, "11 10 10 10 10", "White141 Green128 Blue128 Purple128 Orange128")]
    public void The_value_of_the_loot_is_divided_among_the_qualities_that_were_chosen_at_random(int value, string draws, string slots)
    {
        var table = settings["kingLootConfig"]["star1"];
        // Gives all qualities the same worth, so that the counts depend only on how often each
        // quality was drawn.
        foreach (var quality in Names.Qualities) table.SetField(quality, 1);
        // Turns the counts into single draws: "40 10 1" becomes forty times 0, ten times 1 and one
        // 2, which makes 51 numbers.
        int[] pool = [.. draws.Split(' ').SelectMany((count, at) => Enumerable.Repeat(at, int.Parse(count)))];
        var dice = new Dice([value, .. pool]);
        game.random = dice;
        var draw = game.getAdvantageItemByType("policy", "star1", 5);
        Assert.Equal(slots, string.Join(' ', draw["slotQuality"].list.Zip(draw["slotCount"].list, (quality, count) => quality.str + count.Int())));
        // The exact order matters, because Dice hands out its numbers in turn: first the value,
        // then 51 qualities, then one draw for each of the five slots. The queue is empty by then,
        // so those five get the lowest number, 0.
        Assert.Equal([(5, 15), .. Enumerable.Repeat((0, 5), 51), .. Enumerable.Repeat((0, 6), 5)], dice.Asked);
    }

    [Theory]
    [InlineData(true, false, "1-5")]
    [InlineData(true, true, "1-5 3-6")]
    [InlineData(false, false, "")]
    public void A_chest_has_the_loot_of_a_random_city_and_a_VIPs_chest_has_that_of_a_city_with_at_least_three_stars(bool isChest, bool isVIPs, string drawn)
    {
        // A VIP's chest needs two numbers, since the ordinary city is drawn first and then
        // replaced. With 2 and 4 queued, star2 gives way to star4.
        var dice = new Dice([.. isChest ? new[] { 2 } : [], .. isVIPs ? new[] { 4 } : []]);
        game.random = dice;
        game.getKingAdvantageItem("", isChest, isVIPs);
        var city = settings["kingLootConfig"][isVIPs ? "star4" : isChest ? "star2" : "star1"];
        // Upper bounds are excluded, so "1-5" means one to four stars and "3-6" three to five. The
        // draw of the loot's value comes next, and its range shows which city was used.
        string[] asked = [.. drawn.Split(' ', StringSplitOptions.RemoveEmptyEntries), city.Int("minValue") + "-" + city.Int("maxValue")];
        Assert.Equal(asked, dice.Asked.Take(asked.Length).Select(range => range.From + "-" + range.To));
    }

    /// <summary>
    /// Rewards are multiplied by a factor that gets smaller as the player receives more in a day. The factor for materials never
    /// falls below a tenth. The factor for rare materials becomes 0 when it would be less than a twentieth, and the factor for scepters becomes 0
    /// when it would be less than a tenth.
    /// </summary>
    [Theory]
    [InlineData(100, 1, 1, 1)]
    [InlineData(150, 0.5, 0.5, 0.5)]
    [InlineData(192, 0.1, 0.08, 0)]
    [InlineData(196, 0.1, 0, 0)]
    public void A_player_who_has_received_a_lot_today_gets_less(int had, float materials, float special, float sceptres)
    {
        // All three limits become 100, two of them as 90 for the palace plus 10 for the VIP level.
        // The factor is then 2 - had / 100: 192 gives 0.08, which is raised to 0.1 for materials,
        // kept for rare ones and cut to 0 for scepters.
        settings["policyConfig"]["dailyLootControl"].SetField("th2", 100);
        settings["policyConfig"]["PearlDailyLootControl"].Set(("th2", 90), ("v1", 10));
        settings["sceptreDailyControl"]["th2"].SetField("Blue", 90);
        settings["sceptreDailyControl"]["v1"].SetField("Blue", 10);
        king["policy"].Set(("dailyLoot", had), ("dailyPearlLoot", had));
        king.SetField("dailySceptreBlueLoot", had);
        float[] factors = [game.getKingAdvantageReduceRatio("policy"), game.getKingAdvantageAttachItemReduceRatio("policy"), game.getKingAdvantageSceptreReduceRatio("Blue")];
        Assert.Equal([materials, special, sceptres], factors.Select(factor => MathF.Round(factor, 4)));
    }

    [Fact]
    public void A_new_day_clears_the_daily_counters_but_not_the_lifetime_totals()
    {
        foreach (var quality in Names.Qualities) king.SetField("dailySceptre" + quality + "Loot", 5000);
        king["policy"].Set(("dailyLoot", 5000), ("dailyPearlLoot", 5000));
        // Blue scepters have reached their lifetime maximum, which no new day clears.
        king.SetField("totalSceptreBlueLoot", settings["sceptreTotalMax"].Long("Blue"));
        game.d.serverTime = Later;
        // Nothing calls a reset here: asking for the factors is what clears the counters once the
        // time has come. The checks below therefore depend on these calls.
        Assert.Equal((1, 1, 1), (game.getKingAdvantageReduceRatio("policy"), game.getKingAdvantageAttachItemReduceRatio("policy"), game.getKingAdvantageSceptreReduceRatio("White")));
        Assert.Equal(0, game.getKingAdvantageSceptreReduceRatio("Blue"));
        Assert.All(Names.Qualities, quality => Assert.Equal(0, king.Int("dailySceptre" + quality + "Loot")));
        // The next reset is 23 hours after this one.
        Assert.Equal(Later + 82_800_000, king.Long("nextSceptreReset"));
    }

    /// <summary>
    /// The contents of a box would cost more if they were bought one by one. But a player who sells them gets no more money than he could have bought
    /// with the gems that he paid for the box.
    /// </summary>
    [Fact]
    public void A_box_is_worth_its_gems_but_nobody_can_sell_it_at_a_profit()
    {
        var prices = settings["shopControl"]["gemAddon"];
        foreach (var box in new[] { "box2", "box3" })
        {
            var item = settings["itemControl"][box];
            // Averages 2000 boxes. The further division by 100 treats the prices in the table as
            // hundredths of a gem.
            var worth = Enumerable.Range(0, 2000).Sum(_ => game.getKingAdvantageItem(item.Text("city"), false, false).list.Sum(Price)) / 200_000.0;
            Assert.InRange(item.Int("gemPrice"), 0.3 * worth, 0.7 * worth);
        }

        var soldiers = GameTables.Sections["Units"].keys;
        for (var palace = 2; palace <= 10; palace++)
        {
            // A higher palace knows more soldiers, five at level 2 and 21 at level 10, and only
            // their scrolls count for the average price.
            var known = soldiers.Take(2 * palace + 1).ToHashSet();
            var money = (int)GameTables.Sections["Scrolls"].list.Where(scroll => known.Contains(scroll["unlockUnit"].str)).Average(scroll => scroll["money"].n);
            var part = settings.Int("itemGemRatio") * palace;
            var singly = 5 * (game.calcResourceToGem(money, "money") + game.calcResourceToGem(part, "money"));
            // Integer division rounds the proceeds of a scroll down. Both this sum and the one
            // above stand for five scrolls and five items.
            var sold = 5 * (money * settings.Int("scrollSellRatio") / 100 + settings.Int("itemSellBase") * palace);
            // The price has to lie between the two sums at each palace level, because the box
            // costs the same everywhere while its contents grow with the palace.
            Assert.InRange(settings["itemControl"]["box1"].Int("gemPrice"), game.calcResourceToGem(sold, "money"), singly);
        }

        // Pearls and obsidian count as 0, so the worth of a box rests on scepters and materials
        // alone.
        long Price(XSONObject thing) => thing.Int("slotCount") * thing.Text("type") switch
        {
            "sceptre" => prices.Long("sceptre" + thing.Text("slotQuality")),
            "policyItem" or "equipmentItem" => prices.Long("kingItem" + thing.Text("slotQuality")),
            _ => 0,
        };
    }
}
