/*
 * Compares the rows of the balance tables with each other and with the names, texts and pictures
 * that the game uses. Most tests only read the shared settings and sections and check a relation
 * that an edit of a single number could break: references, gapless numbering, limits that grow,
 * and prices that leave no profit. A few start a server, a client or the text manager, to see that
 * what these build from the tables is complete. Store works out a city's capacity for the tests
 * that weigh prices and rewards against it.
 */
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>Checks all tables of the game's balance, because most code that reads them doesn't expect a missing row.</summary>
public class GameTablesTests
{
    private static readonly BSONObject Settings = GameSettings.All;

    private static BSONObject Section(string name) => GameTables.Sections[name];

    [Fact]
    public void Every_name_in_a_table_resolves()
    {
        var units = Section("Units");
        var scrolls = Section("Scrolls");
        // Plain and compound scrolls share one set of names, because a compound scroll refers to
        // its two components by name alone.
        var names = scrolls.list.Concat(Section("CompoundScrolls").list).Select(scroll => scroll["scrollName"].str).ToArray();
        Assert.Equal(names.Length, names.Distinct().Count());
        Assert.All(scrolls.list.Concat(Section("CompoundScrolls").list), scroll =>
        {
            Assert.Contains(scroll["part1"].str, GameTables.Items);
            Assert.Contains(scroll["part2"].str, GameTables.Items);
            Assert.NotEqual(scroll["part1"].str, scroll["part2"].str);
            // A scroll that unlocks no unit holds the text "null", not a missing value.
            if (scroll["unlockUnit"].str != "null") Assert.True(units.HasField(scroll["unlockUnit"].str));
        });
        Assert.All(Section("CompoundScrolls").list, scroll =>
        {
            Assert.Contains(scroll["com1"].str, names);
            Assert.Contains(scroll["com2"].str, names);
            Assert.NotEqual(scroll["com1"].str, scroll["com2"].str);
        });
        Assert.True((scrolls.Count, Section("CompoundScrolls").Count) == (110, 50),
            "No scroll may ever be removed, because players may have copies of it. If you have added some, write the new numbers into this test.");
        Assert.Equal(GameTables.Items.Length, GameTables.Items.Distinct().Count());
        Assert.All(Section("Buildings")["Barrack"].list, row => Assert.True(units.HasField(row["unlockUnit"].str)));
        // The barracks' rows must also match the table of units one by one, so a new unit changes
        // this number too.
        Assert.Equal(22, Section("Buildings")["Barrack"].list.Select(row => row["unlockUnit"].str).Distinct().Count());
    }

    [Fact]
    public void Everything_that_the_game_looks_up_has_its_row()
    {
        // Intersect keeps the order of the table's keys, so this demands that all the names are
        // there in the same relative order, but lets the table have further rows. Where the keys
        // are compared without Intersect, an extra row fails as well.
        Assert.Equal(Names.Boosters, Settings["itemControl"].keys.Intersect(Names.Boosters));
        Assert.Equal(Names.AdvancedBuffs, Settings["itemControlV2"].keys.Intersect(Names.AdvancedBuffs));
        Assert.Equal(Names.Strategies, Section("Strategies").keys.Intersect(Names.Strategies));
        Assert.Equal(Names.Strategies, Settings["strategyControl"].keys);
        Assert.Equal(Names.Qualities, Settings["sceptreTotalMax"].keys);
        Assert.Equal(Names.Equipment, Settings["equipmentConfig"]["equipments"].keys.Intersect(Names.Equipment));
        // Equal counts mean that no unit is left over which the names don't cover. The loop below
        // then checks that each one stands at its own phase.
        Assert.Equal(Names.Units.Sum(type => Names.PhasesOf(type).Length), Section("Units").Count);
        foreach (var name in Section("Units").keys)
        {
            var unit = Section("Units")[name];
            // Phases count from 1 and the array from 0, so a unit of phase 1 must be the first
            // name of its type.
            Assert.Equal(name, Names.PhasesOf(unit["unitType"].str)[(int)unit["unitPhase"].n - 1]);
        }
        // A unit's strength depends on its position in the table "Units", so the barracks must unlock the units in the same order.
        Assert.Equal(Section("Units").keys, Section("Buildings")["Barrack"].list.Select(row => row["unlockUnit"].str));
    }

    [Fact]
    public void Numbered_rows_leave_no_number_out()
    {
        // Only the palace has a level 0; the other buildings start at lv1.
        Assert.All(Section("Buildings").keys, type => Counts(Section("Buildings")[type], "lv", type == "Palace" ? 0 : 1));
        Counts(Section("Scrolls"), "scroll", 1);
        Counts(Section("CompoundScrolls"), "compoundScroll", 1);
        Counts(Section("Civilizations"), "civilization", 1);
        Counts(Section("Campaigns"), "battle", 0);
        Counts(Settings["dailyTask"], "task", 1);
        foreach (var config in new[] { Settings["policyConfig"], Settings["equipmentConfig"] })
        {
            Counts(config["mainAttrLv"], "lv", 1);
            Counts(config["secondAttrLv"], "lv", 1);
        }

        // Compares the order too. A table of three rows that counts from 0 with the name "lv" must
        // have exactly the keys lv0, lv1, lv2.
        static void Counts(BSONObject table, string name, int from) =>
            Assert.Equal(Enumerable.Range(from, table.Count).Select(number => name + number), table.keys);
    }

    [Fact]
    public void Everything_in_a_table_has_a_name_in_the_players_language()
    {
        var texts = new LngManager();
        texts.init("EN", null);
        // Puts the keys together from the ids of the rows, so a new row asks for its texts without
        // any change here.
        string[] keys =
        [
            .. Section("Buildings").keys.SelectMany(type => new[] { type, type + "Desc", type + "Upgrade" }),
            .. Section("Units").keys,
            .. Section("Civilizations").keys.Select(id => id.Replace("civilization", "civilizationName")),
            .. Section("Scrolls").keys.Where(id => Section("Scrolls")[id]["unlockUnit"].str != "null").Select(id => id + "Name"),
            .. Section("CompoundScrolls").keys.Select(id => id + "Name"),
            .. Section("Campaigns").keys.SelectMany(id => new[] { id + "Name", id + "Desc" }),
            .. Section("Tasks").keys.SelectMany(id => new[] { id + "Name", id + "Desc" }),
            .. Settings["dailyTask"].keys.Select(id => id + "Daily"),
            .. GameTables.Items.Select((_, at) => $"item{at + 1}Name"),
            .. new[] { Settings["policyConfig"], Settings["equipmentConfig"] }.SelectMany(king => king["buffTypes"].list.Concat(king["itemArray"].list).Select(thing => thing.str + "Name")),
            .. Settings["policyConfig"]["policies"].keys.Concat(Settings["equipmentConfig"]["equipments"].keys).Select(id => id + "Name"),
        ];
        Assert.All(keys, key => Assert.True(texts.mgr.ContainsKey(key), $"Add the text {key}, or a pattern for it, to the texts of its part of the game in src/Client"));
        // A scroll that unlocks a unit must begin with that unit's name. This has to run before
        // the switch to Chinese below, because it compares the English texts.
        foreach (var (id, scroll) in Section("Scrolls").keys.Zip(Section("Scrolls").list))
            if (scroll["unlockUnit"].str is not "null" and var unit) Assert.StartsWith(texts.mgr[unit], texts.mgr[id + "Name"]);

        // Names without a translation appear in English, so each Chinese name must contain a Chinese character.
        texts.init("CN", null);
        // Latin letters lie below this character and don't count. Only keys that contain "Name"
        // are checked, so a description may stay in English.
        Assert.All(keys.Where(key => key.Contains("Name")), key => Assert.True(texts.mgr[key].Any(letter => letter > '\u2E80'), $"{key} is still {texts.mgr[key]}: add a translation to the texts of its part of the game in src/Client"));
    }

    [Fact]
    public void Every_level_can_be_reached()
    {
        var buildings = Section("Buildings");
        var labs = buildings["EvolutionLab"];
        var civilizations = Section("Civilizations");
        for (var number = 1; number <= civilizations.Count; number++)
        {
            var row = civilizations["civilization" + number];
            // Each prerequisite must have a lower number, which rules out circles: "1$2" would do
            // for civilization 3, but not for civilization 2. An empty text means that there is
            // none, and the first civilization can have no other.
            Assert.All(row["preID"].str.Split('$', StringSplitOptions.RemoveEmptyEntries), before => Assert.InRange(int.Parse(before), 1, number - 1));
            // The cost must fit into the lab at the very level that opens the civilization, or the
            // player could see it but never pay for it.
            Assert.True(row["civilizationRes"].n <= labs["lv" + row["evolutionLabLv"].n]["maxCivRes"].n, $"civilization{number} costs more than its lab holds");
        }

        // The inner loop ends at the first level without a row. A gap would hide the levels after
        // it, but the test of numbered rows rules gaps out.
        foreach (var type in buildings.keys.Where(type => type != "Palace"))
            for (var level = 1; buildings[type]["lv" + level] is { IsNull: false } row; level++)
            {
                // The range also bounds the warehouse level used below, 2 * palace - 1: palace
                // level 3 looks at warehouse level 5, and level 10 at level 19.
                var palace = (int)row["unlockPalaceLv"].n;
                Assert.InRange(palace, 1, 10);
                Assert.InRange(row["buildTime"].n, 1, 2_147_483);
                // Follows the chain from the building's level to the civilization it needs, to the
                // lab level that opens this civilization, to the palace level that the lab needs.
                // A missing or zero unlockCiv needs no civilization.
                if (row["unlockCiv"] is { IsNull: false, n: > 0 } needed)
                    Assert.True(labs["lv" + civilizations["civilization" + needed.n]["evolutionLabLv"].n]["unlockPalaceLv"].n <= palace,
                        $"{type} {level} needs palace level {palace}, but its civilization {needed.n} opens only at a higher one");
                // A city whose palace is just high enough for this level must be able to store the material that the level costs.
                var store = 50_000 + buildings["Palace"]["lv" + palace]["maxWarehouse"].n * buildings["Warehouse"]["lv" + (2 * palace - 1)]["maxMaterial"].n;
                Assert.True(row["buildMaterial"].n <= store, $"{type} {level} costs {row["buildMaterial"].n}, but a city holds only {store}");
            }
    }

    /// <summary>
    /// A player who has spent his savings can store everything that a day brings: the daily reward, the quests of his palace, and all stages of a
    /// mission.
    /// </summary>
    [Fact]
    public void Even_a_small_city_can_store_a_days_rewards()
    {
        var (buildings, mission) = (Section("Buildings"), Settings["missionControl"]["policy4"].list);
        // Reward type 3 is paid in money and type 2 in material. Both are measured against the
        // base of 50,000 plus a single house of level 1.
        Assert.True(Mission(3) <= 50_000 + buildings["Treasury"]["lv1"]["maxMoney"].n);
        Assert.True(Mission(2) <= 50_000 + buildings["Warehouse"]["lv1"]["maxMaterial"].n);
        for (var palace = 1; palace <= 4; palace++)
        {
            // && binds more tightly than ||, so daily tasks count at every palace level, but
            // building tasks only at the level that unlocks them.
            var sand = Section("Tasks").list.Where(task => task["category"].str == "daily" || task["category"].str == "buildings" && task["unlockLv"].n == palace).Sum(task => task["timeSand"].n);
            Assert.True(sand <= buildings["Palace"]["lv" + palace]["maxTimeSand"].n, $"palace {palace} is too small for {sand} time sand");
        }

        long Mission(int type) => mission.Where(stage => stage["rewardType"].n == type).Sum(stage => stage["rewardNumber"].n);
    }

    [Theory]
    [InlineData("Palace", "maxTimeSand,maxBank,maxFactory,maxCamp,maxTreasury,maxWarehouse,maxAtkTimes,unlockPres")]
    [InlineData("Bank", "auto,print,buildMaterial,expGained")]
    [InlineData("Factory", "auto,buildTime")]
    [InlineData("Treasury", "maxMoney")]
    [InlineData("Warehouse", "maxMaterial")]
    [InlineData("Camp", "maxPopulation")]
    [InlineData("EvolutionLab", "auto,maxCivRes")]
    [InlineData("BlackSuite", "maxSpies")]
    public void A_higher_level_never_gives_less(string building, string fields)
    {
        foreach (var field in fields.Split(','))
        {
            var values = Section("Buildings")[building].list.Select(row => row[field].n).ToArray();
            // Neighbours may be equal, but the last value must exceed the first: 5, 5, 8 passes,
            // while 5, 8, 7 fails here and 5, 5, 5 in the next line.
            Assert.Equal(values.Order(), values);
            Assert.True(values[^1] > values[0]);
        }
    }

    /// <summary>Spies cost material and time sand, of which a grown city has too much. What they bring back should be worth the trouble.</summary>
    [Fact]
    public void A_march_of_all_spies_earns_roughly_an_hours_income()
    {
        var buildings = Section("Buildings");
        for (var level = 1; level <= 10; level++)
        {
            // The first two levels of the suite are measured against a palace of level 3, like the
            // third.
            var (row, palaceLv) = (buildings["BlackSuite"]["lv" + level], Math.Max(3, level));
            var palace = buildings["Palace"]["lv" + palaceLv];
            var (material, sand) = (row["maxSpies"].n * row["trainMaterial"].n, row["maxSpies"].n * row["trainTime"].n);
            // The income of all banks the palace allows, at bank level 2 * palaceLv: level 6 for
            // palace 3, level 20 for palace 10.
            var hour = 60 * palace["maxBank"].n * buildings["Bank"]["lv" + 2 * palaceLv]["auto"].n;
            // A unit of time sand weighs as much as three of material. The result is in hours of
            // income, so a march brings between half an hour's and 2.2 hours' worth.
            Assert.InRange(0.65 * (material + 3 * sand) / hour, 0.5, 2.2);
            // The sand for all spies must fit into the palace's store, or they could never be
            // trained in one go.
            Assert.InRange(sand, material, palace["maxTimeSand"].n);
        }
    }

    [Fact]
    public void The_ranges_of_honor_and_of_ranks_join_without_gaps()
    {
        var honor = Settings["honorControl"];
        // Both series divide the same honor, so each must start at 0 and run on without a hole or
        // an overlap.
        Joins(Enumerable.Range(1, 30).Select(stage => honor[stage.ToString()]), 0);
        Joins(Enumerable.Range(1, 10).Select(group => honor["group" + group]), 0);
        var ranks = Settings["honorRewardControl"];
        Assert.Equal(1, ranks["rank1Min"].n);
        // Ends at the first band that is missing, so bands can be added without a change here.
        for (var band = 2; ranks.HasField($"rank{band}Min"); band++) Assert.Equal(ranks[$"rank{band - 1}Max"].n + 1, ranks[$"rank{band}Min"].n);

        static void Joins(IEnumerable<BSONObject> bands, long from)
        {
            // Carries the expected start along: after a band from 0 to 9, the next must start at
            // 10. A max of 0 is accepted with any min, but a band that follows it must then start
            // at 1.
            foreach (var band in bands)
            {
                Assert.Equal(from, band["min"].n);
                Assert.True(band["max"].n == 0 || band["max"].n >= band["min"].n);
                from = band["max"].n + 1;
            }
        }
    }

    /// <summary>Orange scepters that the king can't use yet would pile up for weeks. Even a high VIP level must not bring them early.</summary>
    [Fact]
    public void Orange_scepters_dont_come_before_the_king_can_use_them()
    {
        foreach (var king in new[] { "policyConfig", "equipmentConfig" })
        {
            // The palace level at which the king can first use an orange scepter. First throws if
            // no level has that quality.
            var opening = Settings[king]["mainAttrLv"].list.First(level => level["quality"].str == "Orange")["unlockPalace"].n;
            // Checks both directions: a "th" key gives orange scepters exactly from the opening
            // level on, and any other key never does. The number is parsed only after the prefix
            // has matched. Both kings are held against the same table, so moving the opening of
            // one alone can fail this.
            Assert.All(Settings["sceptreDailyControl"].keys, level =>
                Assert.Equal(level.StartsWith("th") && int.Parse(level[2..]) >= opening, Settings["sceptreDailyControl"][level]["Orange"].n > 0));
        }
    }

    [Fact]
    public void Strategies_have_a_row_for_each_step()
    {
        var table = Section("Strategies");
        foreach (var name in Names.Strategies)
        {
            var (step, max) = (table[name]["upgradeStep"].n, table[name]["maxStrength"].n);
            // The rows are keyed by strength, not by a count of steps: a step of 50 up to 200
            // needs the rows 50, 100, 150 and 200.
            for (var strength = step; strength <= max; strength += step) Assert.True(table[strength.ToString()]["upgradeTime"].n > 0);
            // Otherwise the last step would miss the maximum, and the loop above would end before
            // it.
            Assert.Equal(0, max % step);
        }
    }

    /// <summary>
    /// Distinct keeps the order of first appearance. Several battles may share a level, but new
    /// levels must appear in ascending order and end at 20.
    /// </summary>
    [Fact]
    public void The_campaign_has_a_battle_for_each_of_the_first_20_levels_of_the_barracks() =>
        Assert.Equal(Enumerable.Range(1, 20), Section("Campaigns").list.Select(battle => (int)battle["unlockBarrackLv"].n).Distinct());

    [Fact]
    public void A_new_account_has_the_limits_and_records_that_the_tables_require()
    {
        using var folder = new TemporaryFolder();
        using var server = new GameServer(new ServerSettings { Folder = folder.Path });
        var player = new Device(server.Addresses.Game).Register();
        var (info, palace) = (player["playerInfo"], Section("Buildings")["Palace"]["lv1"]);
        Assert.Equal(palace["maxTimeSand"].n, info["timeSand"]["maxPoints"].n);
        Assert.Equal(palace["maxAtkTimes"].n, player["battles"]["maxAtkTimes"].n);
        Assert.Equal(Settings["pvpControl"]["maxStamina"].n, info["pvpData"]["currentStamina"].n);
        Assert.Equal(Settings["resControlv2"]["th1"]["moneyLimit"].n, info["dailyResourceControl"]["moneyLimit"].n);
        Assert.Equal(GameTables.Items, player["items"].list.Select(item => item["itemName"].str));
        // Each row of a table that the player receives needs a record of his own beside it, even
        // if he hasn't touched it yet.
        foreach (var (records, table) in new[] { ("scrolls", "Scrolls"), ("compoundScrolls", "CompoundScrolls"), ("tasks", "Tasks"), ("civilizations", "Civilizations") })
            Assert.All(player[table].keys, key => Assert.True(player[records].HasField(key), $"{records} lacks {key}"));
    }

    [Fact]
    public void A_newcomer_can_build_at_once()
    {
        var buildings = Section("Buildings");
        var first = new[] { "Bank", "Factory", "Camp", "Barrack", "Treasury", "Warehouse", "EvolutionLab" }.Select(type => buildings[type]["lv1"]).ToArray();
        Assert.All(first, row => Assert.InRange(row["buildTime"].n, 1, 10));
        // One of each building plus the first upgrade of the palace, all paid from the same
        // material.
        Assert.True(first.Sum(row => row["buildMaterial"].n) + buildings["Palace"]["lv2"]["buildMaterial"].n <= 20_000);
    }

    /// <summary>
    /// When players lack scrolls or items, they can buy them for gems, at a price that is based on their value in money. If they could then sell them for more
    /// than that value, they would make a profit.
    /// </summary>
    [Fact]
    public void Nothing_that_was_bought_sells_for_more_than_it_cost()
    {
        Assert.True(Settings["itemSellBase"].n < Settings["itemGemRatio"].n);
        // ToDictionary throws if two scrolls share a name.
        var worth = Section("Scrolls").list.ToDictionary(scroll => scroll["scrollName"].str, scroll => scroll["money"].n);
        foreach (var (name, money) in worth) Assert.True(Sale(money) <= money, name);
        // A compound scroll is weighed against the value of its two components, so buying and
        // combining them brings no profit. The values cover plain scrolls only, so a component
        // that is itself compound would make the lookup throw.
        foreach (var scroll in Section("CompoundScrolls").list)
            Assert.True(Sale(scroll["money"].n) <= worth[scroll["com1"].str] + worth[scroll["com2"].str], scroll["scrollName"].str);

        // The cast drops the fraction: a ratio of 50 would sell a scroll worth 25 for 12.
        static long Sale(long money) => (long)(Settings["scrollSellRatio"].n / 100f * money);
    }

    /// <summary>
    /// A player who reaches a mission's stages by betting has staked more than the stages pay. This holds even for the mission's later runs, which pay
    /// more, and for a city with the largest treasury and warehouse.
    /// </summary>
    [Fact]
    public void Completing_a_mission_by_betting_costs_more_than_the_mission_pays()
    {
        var (missions, stakes) = (Settings["missionControl"], Settings["betControl"]["goldControl"]);
        foreach (var mission in new[] { "policy4", "policy8", "policy14" })
            for (var palace = 2; palace <= 10; palace++)
            {
                // Adds up over the stages, because the points a stage needs are compared with
                // everything paid so far, not with its own reward alone.
                var paid = 0.0;
                foreach (var stage in missions[mission].list.Where(static stage => stage["rewardType"].n is 2 or 3))
                {
                    // Store assumes as many houses as the palace allows, each at the highest level
                    // that it unlocks.
                    var store = stage["rewardType"].n == 3 ? Store(palace, "Treasury", "maxMoney") : Store(palace, "Warehouse", "maxMaterial");
                    // A stage pays its fixed number or its percentage of the store, whichever is
                    // larger, and a missing share counts as 0. The largest possible argument
                    // stands for the mission's latest runs.
                    paid += DataEngine.missionRatioOf(long.MaxValue) * Math.Max(stage["rewardNumber"].n, (stage["share"]?.n ?? 0) * store / 100);
                    // Ten bets at once cost as much as nine.
                    Assert.True(paid < 0.9 * stage["neededPoints"].n / missions["bet"]["gold"].n * stakes[$"{palace}"].n, $"{mission} pays {paid:0} at palace {palace}");
                }
            }
    }

    /// <summary>The most that a city with a palace of this level can hold.</summary>
    private static long Store(int palace, string house, string room) =>
        50_000 + Section("Buildings")["Palace"]["lv" + palace]["max" + house].n * Section("Buildings")[house].list.Where(row => row["unlockPalaceLv"].n <= palace).Max(row => row[room].n);

    /// <summary>
    /// Up to palace level 4, which a city reaches on its first day, the prices of scrolls and marches don't depend on its stores. Above that level, they
    /// grow with the gold and time sand that the city can hold.
    /// </summary>
    [Fact]
    public void Prices_mean_as_much_to_a_great_city_as_to_a_small_one()
    {
        var (stakes, whole) = (Settings["betControl"]["goldControl"], Settings["priceStores"]);
        for (var palace = 1; palace <= 10; palace++)
        {
            var (treasury, sand) = (Store(palace, "Treasury", "maxMoney"), Section("Buildings")["Palace"]["lv" + palace]["maxTimeSand"].n);
            // A bet costs between 0.8 and 4 percent of a full treasury at each palace level.
            Assert.InRange(100.0 * stakes[$"{palace}"].n / treasury, 0.8, 4);
            // Both thresholds must lie between the stores of palace levels 4 and 5: raising a
            // treasury or a palace's sand limit can push a city across them.
            Assert.Equal((palace <= 4, palace <= 4), (treasury <= whole["money"].n, sand <= whole["timeSand"].n));
            if (palace > 1) Assert.True(Settings["battleTS"][$"th{palace}Match"].n > Settings["battleTS"][$"th{palace - 1}Match"].n);
        }
    }

    /// <summary>Because coins are rounded, many small donations may earn up to twice as many coins as one large donation.</summary>
    [Fact]
    public void The_coins_that_a_donation_earns_never_buy_back_all_that_was_donated()
    {
        var rules = Settings["broControl"];
        // The product is the points that come from donating again what one coin buys, doubled for
        // the worst rounding. It must stay below the points that a coin costs. The lower bound of
        // 1 catches a rate of zero.
        foreach (var (good, points) in new[] { ("money", "moneyMulti"), ("material", "materialMulti"), ("timeSand", "timeSandMulti"), ("civilizationRes", "civResMulti") })
            Assert.InRange(2 * rules[points].n * Settings["shopControl"]["brotherhood"][good + "Pkg"]["perCoin"].n, 1, rules["donationPerCoin"].n - 1);
    }

    /// <summary>Unlike other lists, the list of daily tasks isn't made from its table, so a task could be missing from it.</summary>
    [Fact]
    public void Each_daily_task_is_on_the_list()
    {
        using var client = new TestClient();
        // Both sides are sorted, so the order on screen doesn't matter, but a missing, extra or
        // repeated task fails.
        Assert.Equal(Settings["dailyTask"].keys.Order(), client.Find("dailyTaskUI").Get<CtlDailyTaskUI>().dailyTaskList.Select(task => task.taskID).Order());
    }

    [Fact]
    public void The_shop_shows_pictures_that_exist_and_sells_only_things_that_have_an_effect()
    {
        var (shop, sprites) = (Settings["shopControl"], GameArt.Library());
        // Packages may lack an icon or a background, which the next check leaves out. The packages
        // of itemControlV2 are looked up under their own keys.
        var pictures = new[] { "resource", "arena", "brotherhood", "item" }.SelectMany(category => shop[category].list).SelectMany(package => new[] { package["icon"]?.str, package["bg"]?.str })
            .Concat(Settings["itemControlV2"].keys);
        Assert.All(pictures.Where(name => name is not null), name => Assert.True(sprites.Find(name) is not null, name));
        Assert.Equal(["ShadowCard"], Settings["itemControl"].keys.Where(item => Settings["itemControl"][item]["inShop"] is { b: false }));
        // The exact packages on sale, in the order of the table: putting one in the shop, taking
        // one out or moving one must be repeated here.
        Assert.Equal("StaminaLimit StaminaUnlimited DoubleLoot DoubleGold DoubleMaterial ReduceBuildingTime ReduceScrollTime ReduceScrollTime2 ReduceWWTS ReduceWWTS2 PalacePkgLv5 PalacePkgLv7 PalacePkgLv9",
            string.Join(' ', Settings["itemControlV2"].keys.Where(package => Settings["itemControlV2"][package]["inShop"].b)));
    }
}
