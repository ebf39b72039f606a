/*
 * Checks the rules of the king's slots, bonuses, upgrades, gem purchases and exchanges directly on
 * a GameState, without clicks or a server. The constructor prepares a city with palace level 5 and
 * a recorder, told, that notes which changes the game reports. Tests write levels, stocks and
 * prices straight into the database, call the game's methods and read the same database again.
 * Since such writes bypass the game, a test that depends on derived values calls
 * checkKingSlotUnlock or updateKingBuff afterwards. Time passes only when a test sets serverTime,
 * and a finished upgrade is granted by a check method that the test calls itself.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>The king's policies and equipment, on a newcomer's database with the game's own tables.</summary>
public class KingTests
{
    private readonly GameState game = BattleWorld.Game();
    private readonly ToldChanges told = new();

    public KingTests()
    {
        // The recorder is connected before the slots are opened and cleared afterwards, so each
        // test finds only the reports of its own actions.
        game.sync = told;
        game.lng = new GameState.Keys();
        game.d.db["buildings"].SetField("palaceLv", 5);
        game.checkKingSlotUnlock();
        told.Clear();
    }

    private XSONObject King => game.d.db["playerInfo"]["king"];
    private XSONObject Config(string type) => game.d.db["gameSettings"][type + "Config"];
    /// <summary>
    /// Writes an empty slot as a dash, so that the position of each item can be seen.
    /// </summary>
    private string Slots(string type) => string.Join(' ', King[type]["slotData"].list.Select(slot => slot.str == "" ? "-" : slot.str));

    /// <summary>Gives the player exactly the scepters and materials that the next level needs.</summary>
    private void Provide(string type, string id)
    {
        // The scepters and the three materials all have the quality of the item's next level, so
        // it is looked up once. SetField replaces a stock and doesn't add to it, so a repeated
        // call still leaves exactly one level's worth. Scepters are shared by policies and
        // equipment: a call for one type overwrites the number set for the other.
        var quality = game.getKingAdvantageMainAttrNextQuality(type, id);
        King.SetField("sceptre" + quality, game.getKingAdvantageMainAttrNeedSceptreNumber(type, id));
        foreach (var place in new[] { "1", "2", "3" })
            King[type + "Items"].SetField(game.getKingAdvantageMainAttrNeedItemID(type, id, place) + quality, game.getKingAdvantageMainAttrNeedItemNumber(type, id, place));
    }

    /// <summary>
    /// Adds up the type's materials and the scepters of every quality. Zero therefore means that a
    /// payment has left nothing over.
    /// </summary>
    private long Held(string type) => King[type + "Items"].list.Sum(stock => stock.GetNumber()) + Names.Qualities.Sum(quality => King.Long("sceptre" + quality));

    [Fact]
    public void Slots_open_with_palace_and_VIP_levels_or_for_gems_and_keep_their_items_when_they_close()
    {
        Config("policy").SetField("slotUnlockCondition", new XSONObject("""
            {"th1":1,"th2":1,"th3":2,"th4":2,"th5":3,"th6":3,"th7":3,"th8":3,"th9":3,"th10":3,"v1":1,"v2":1,"v3":2,"v4":2,"v5":2,"v6":2,"v7":2,"v8":2,"v9":2,"v10":4}
            """));
        King["policy"].SetField("gemBoughtSlot", 2);
        game.d.db["buildings"].SetField("palaceLv", 0);
        game.checkKingSlotUnlock();
        // Two of the four slots are the bought ones. The other two remain even with palace level
        // 0, which has no entry in the table, as the last lines of the test confirm.
        Assert.Equal((4, "KingData"), (game.getKingUnlockedSlotCount("policy"), told.ToString()));
        // A condition is listed where the number in the table rises: at palace levels 3 and 5 and
        // at VIP levels 3 and 10. The step from 2 to 4 at VIP level 10 gives a single condition,
        // and the first entries, th1 and v1, give none.
        var conditions = game.getUnlockConditions("policy").list.Select(condition => condition.Text("unlockType") + condition.Int(condition.Text("unlockType"))).ToArray();
        Assert.Equal(["palaceLv3", "palaceLv5", "vipLv3", "vipLv10", .. Enumerable.Repeat("gem0", 10)], conditions);

        game.changeSlotData("policy", 0, "usCiv");
        game.changeSlotData("policy", 3, "cnCiv");
        // usCiv is already in slot 0, so this is a move, and slot 0 must end up empty.
        game.changeSlotData("policy", 2, "usCiv");
        Assert.Equal("- - usCiv cnCiv", Slots("policy"));
        // With four open slots, the valid indexes are 0 to 3. Both calls must be ignored, without
        // an exception and without a change.
        game.changeSlotData("policy", 4, "ukCiv");
        game.changeSlotData("policy", -1, "ukCiv");
        // Without the bought slots only two are open, but the items in slots 2 and 3 stay where
        // they are.
        King["policy"].SetField("gemBoughtSlot", 0);
        game.checkKingSlotUnlock();
        Assert.Equal((2, "- - usCiv cnCiv", "", ""), (game.getKingUnlockedSlotCount("policy"), Slots("policy"), game.getSlotID("policy", 4), game.getSlotID("policy", 0)));
    }

    [Fact]
    public void A_slot_can_be_bought_with_exactly_its_price_but_not_with_less()
    {
        var (price, slots) = (game.d.db.Int("gameSettings", "equipmentSlotPrice"), game.getKingUnlockedSlotCount("equipment"));
        game.d.db["playerInfo"].SetField("gem", price);
        // The calls run from left to right. The first spends the last gem, and the second must
        // fail and leave both the gems and the slots alone.
        Assert.Equal((true, false), (game.buyKingSlot("equipment"), game.buyKingSlot("equipment")));
        Assert.Equal((0, slots + 1, slots + 1), (game["playerInfo.gem"], game.getKingUnlockedSlotCount("equipment"), King["equipment"]["slotData"].Count));
    }

    [Fact]
    public void An_item_has_an_effect_as_soon_as_it_is_in_a_slot()
    {
        game.changeSlotData("policy", 0, "usCiv");
        Assert.Equal(("KingData KingshipBuff KingshipBuff", 200), (told.ToString(), (int)game.d.timer));
        // The database holds whole percentages, while the BuffManager's result is a fraction: 1
        // becomes 0.01.
        Assert.Equal((0.01f, 1), (game.bm.getMoneyProductBuff(), game.d.db.Int("playerInfo", "policyBuff", "moneyBuff")));
        // The second bonus has the same type as the main one, so both are added up in one entry,
        // which gives 24. The levels are written directly, so the sums must be brought up to date
        // by hand.
        King["policy"]["usCiv"].Set(("mainLv", 20), ("attachLv", 2), ("attachBuffType", "moneyBuff"));
        game.bm.updateKingBuff();
        Assert.Equal(24, game.d.db.Int("playerInfo", "policyBuff", "moneyBuff"));

        game.changeSlotData("equipment", 0, "marsBelt");
        // Equipment works through the army: calcKingBuff writes into the army's own arrays, which
        // have the order of Names.Units.
        var army = new Army();
        game.bm.calcKingBuff(army);
        Assert.Equal(0.01f, army.unitHealthBuff[Array.IndexOf(Names.Units, "longRange")]);
    }

    /// <summary>If they took no time, the player could get gold and gems without end.</summary>
    [Fact]
    public void Alchemy_and_spies_take_hours_whatever_the_policies_second_bonuses_are()
    {
        // Each policy gets a slot of its own in the loop below. With too few slots, changeSlotData
        // would ignore the rest, and the test would pass without having tried all bonuses
        // together.
        King["policy"].SetField("gemBoughtSlot", 15);
        game.checkKingSlotUnlock();
        // An older city may have bonuses that are no longer in the table.
        foreach (var bonus in Config("policy")["buffTypes"].list.Select(bonus => bonus.str).Append("alchemyTimeBuff").Append("spyMarchTimeBuff"))
        {
            foreach (var (slot, id) in game.kingItemNames("policy").Index())
            {
                // All policies have the same second bonus at high levels, so that its effects add
                // up as far as they can.
                King["policy"][id].Set(("mainLv", 25), ("attachLv", 5), ("attachBuffType", bonus));
                game.changeSlotData("policy", slot, id);
            }
            game.dbVersionCheck();
            game.bm.updateKingBuff();
            // Checks both factors through the smaller one. At 0.5 the time is halved, which is the
            // most that is allowed, and at 1 it is not shortened.
            Assert.InRange(Math.Min(game.bm.getKingAlchemyTimeBuff(), game.bm.getKingSpyMarchTimeBuff()), 0.5f, 1);
        }
    }

    /// <summary>
    /// The cases fix the rounding. 15% of 40 is exactly 6. 1% of 40 is 0.4, which is raised to 1,
    /// so a second bonus is never without effect here. 25% of 10 is 2.5 and gives 2, not 3.
    /// </summary>
    [Theory]
    [InlineData(40, 15, 6)]
    [InlineData(40, 1, 1)]
    [InlineData(10, 25, 2)]
    public void The_second_bonus_is_a_percentage_of_the_main_bonus(int main, int percent, int effect)
    {
        // Both bonuses are at level 1 on a new database, so these entries of the table are the
        // ones used.
        Config("policy")["mainAttrLv"]["lv1"].SetField("effect", main);
        Config("policy")["secondAttrLv"]["lv1"].SetField("effect", percent);
        Assert.Equal(effect, game.getKingAdvantageAttachAttrEffectByID("policy", "usCiv"));
    }

    [Fact]
    public void A_level_costs_its_materials_once_and_is_reached_when_its_time_is_over()
    {
        game.changeSlotData("policy", 0, "usCiv");
        Provide("policy", "usCiv");
        Provide("equipment", "holySword");
        // The call for the sword may have changed the number of scepters, so the policy's own
        // number is set again. Otherwise the payment might not come out at exactly zero.
        Provide("policy", "usCiv");
        // Server time is in milliseconds and the upgrade time in seconds. The end is worked out
        // before the upgrade begins, because the level and the time may change with it.
        var until = game.d.serverTime + game.getKingAdvantageMainAttrUpgradeTime("policy", "usCiv") * 1000L;
        game.upgradeKingAdvantageMainAttr("policy", "usCiv");
        // The second call finds an upgrade under way and must neither pay again nor move its end.
        game.upgradeKingAdvantageMainAttr("policy", "usCiv");
        Assert.Equal((0, true, until, "usCiv", 2), (Held("policy"), King["policy"].Flag("upgrading"), King["policy"].Long("upgradeUntil"), King["policy"].Text("harvestID"), King["policy"].Int("harvestLv")));
        // A running policy upgrade blocks only other policies. Equipment has its own upgrade, and
        // is allowed here even though the scepters have been spent.
        Assert.Equal((false, true), (game.isKingAdvantageAllowUpgrade("policy"), game.isKingAdvantageAllowUpgrade("equipment")));

        // One millisecond before the end nothing may happen. At the end itself the level is due,
        // and the second check must not raise it to 3, because harvestID has been emptied.
        game.d.serverTime = until - 1;
        game.checkKingAdvantageMainAttrUpgradeProcess("policy");
        Assert.Equal(1, game.getKingAdvantageMainAttrLv("policy", "usCiv"));
        game.d.serverTime = until;
        game.checkKingAdvantageMainAttrUpgradeProcess("policy");
        game.checkKingAdvantageMainAttrUpgradeProcess("policy");
        Assert.Equal((2, 0.02f, ""), (game.getKingAdvantageMainAttrLv("policy", "usCiv"), game.bm.getMoneyProductBuff(), King["policy"].Text("harvestID")));
    }

    [Theory]
    [InlineData("palace too low")]
    [InlineData("scepter missing")]
    [InlineData("material missing")]
    [InlineData("main bonus is being raised")]
    [InlineData("second bonus is being raised")]
    [InlineData("highest level")]
    [InlineData("nothing")]
    public void A_level_begins_only_if_nothing_stands_in_its_way(string obstacle)
    {
        King["equipment"]["holySword"].SetField("mainLv", obstacle == "highest level" ? 25 : 4);
        // Everything needed is provided first, and then one obstacle is added, so a refusal can
        // only come from that obstacle. At level 4 the next level needs White things, which is why
        // the lines below may name that quality.
        Provide("equipment", "holySword");
        if (obstacle == "palace too low") game.d.db["buildings"].SetField("palaceLv", 1);
        if (obstacle == "scepter missing") King["sceptreWhite"].IncNumber(-1);
        if (obstacle == "material missing") King["equipmentItems"][game.getKingAdvantageMainAttrNeedItemID("equipment", "holySword", "3") + "White"].IncNumber(-1);
        if (obstacle == "main bonus is being raised") King["equipment"].SetField("upgrading", true);
        if (obstacle == "second bonus is being raised") King["equipment"].SetField("attachUpgrading", true);
        // The whole database is compared as text. A refused upgrade must leave no trace, and the
        // check alone must not write anything in the case where nothing stands in the way either.
        var before = game.d.db.ToString();
        Assert.Equal(obstacle == "nothing", game.upgradeKingAdvantageMainAttrCheck("equipment", "holySword"));
        game.upgradeKingAdvantageMainAttr("equipment", "holySword");
        Assert.Equal(obstacle != "nothing", before == game.d.db.ToString());
    }

    [Fact]
    public void Gems_buy_exactly_what_is_missing()
    {
        game.gemUsageUI = new SceneObject(new Stage(), "gemUsageUI") { Active = false };
        game.ctlGemUsageUI = new CtlGemUsageUI();
        // The player has 3 of 5 scepters, no stone, 2 of 3 pieces of leather and more cotton than
        // needed. So 2 scepters, 3 stones and 1 leather are missing, and cotton must not appear in
        // the request.
        Config("policy")["mainAttrLv"]["lv2"].Set(("needSceptreNumber", 5), ("needItemNumber", 3));
        game.d.db["gameSettings"]["shopControl"]["gemAddon"].Set(("sceptreWhite", 150), ("kingItemWhite", 20));
        King.SetField("sceptreWhite", 3);
        King["policyItems"].Set(("cottonWhite", 9), ("stoneWhite", 0), ("leatherWhite", 2));
        game.gemRequestKingAdvantageMainAttrBuy("policy", "usCiv");
        Assert.Equal("mode promMsg type id quality sceptre sceptreWhite item2ID stoneWhite item3ID leatherWhite price", string.Join(' ', game.gemUsageInfo.keys));
        // The sum fits prices in hundredths of a gem, rounded up for each thing: 2 × 150 gives 3,
        // 3 × 20 gives 0.6 and so 1, and 1 × 20 gives 0.2 and so 1. Rounded only once at the end,
        // it would be 4.
        Assert.Equal((3 + 1 + 1, true), (game.gemUsageInfo.Int("price"), game.gemUsageUI.Active));

        game.d.db["playerInfo"].SetField("gem", 5);
        told.Clear();
        Assert.True(game.doGemUsage());
        Assert.Equal((0, 5, 9, 3, 3, "KingData"), (game["playerInfo.gem"], King.Int("sceptreWhite"), King.Int("policyItems", "cottonWhite"),
            King.Int("policyItems", "stoneWhite"), King.Int("policyItems", "leatherWhite"), told.ToString()));
        // Now nothing is missing, so the price is 0 and the window must not open.
        game.gemRequestKingAdvantageMainAttrBuy("policy", "usCiv");
        Assert.Equal((0, false), (game.gemUsageInfo.Int("price"), game.gemUsageUI.Active));
    }

    [Theory]
    [InlineData("main", 1)]
    [InlineData("attach", 2)]
    public void Gems_finish_a_level_at_once_and_are_paid_only_once(string bonus, int noted)
    {
        game.gemUsageUI = new SceneObject(new Stage(), "gemUsageUI") { Active = false };
        game.ctlGemUsageUI = new CtlGemUsageUI();
        game.d.db["playerInfo"].SetField("gem", 1000);
        King["policy"]["usCiv"].SetField("mainLv", 8);
        Provide("policy", "usCiv");
        King["policyItems"].SetField("pearl", 20);
        if (bonus == "main") game.upgradeKingAdvantageMainAttr("policy", "usCiv");
        else game.upgradeKingAdvantageAttachAttr("policy", "usCiv");
        // Another policy is being upgraded, so there is nothing to finish for cnCiv and no window
        // may open.
        game.gemRequestFinishAdvantageUpgrading("finishAdvantage", "policy", "cnCiv", bonus, "");
        Assert.False(game.gemUsageUI.Active);
        game.gemRequestFinishAdvantageUpgrading("finishAdvantage", "policy", "usCiv", bonus, "");
        Assert.True(game.doGemUsage());
        Assert.Equal(("gemFinishAdvantage", "", noted), game.Events[^1]);
        // The gems only end the waiting time. The level itself is granted by these checks, and
        // only the one for the chosen bonus has something to do.
        game.checkKingAdvantageMainAttrUpgradeProcess("policy");
        game.checkKingAdvantageAttachAttrUpgradeProcess("policy");
        Assert.Equal(bonus == "main" ? (9, 1) : (8, 2), (game.getKingAdvantageMainAttrLv("policy", "usCiv"), game.getKingAdvantageAttachAttrLv("policy", "usCiv")));

        var gems = game["playerInfo.gem"];
        // Nothing is left to pay for, so confirming again must return false and take no gems.
        Assert.False(game.doGemUsage());
        Assert.Equal(gems, game["playerInfo.gem"]);
    }

    /// <summary>
    /// The limits are main level 6 and 30 gems. Each of the first two cases misses one of them by
    /// 1.
    /// </summary>
    [Theory]
    [InlineData(5, 30, false)]
    [InlineData(6, 29, false)]
    [InlineData(6, 30, true)]
    public void An_item_gets_a_random_second_bonus_only_with_a_high_enough_level_and_enough_gems(int level, int gems, bool drawn)
    {
        King["policy"]["usCiv"].Set(("mainLv", level), ("attachLv", 3));
        game.d.db["playerInfo"].SetField("gem", gems);
        game.randomKingAdvantageAttachAttr("policy", "usCiv");
        // The draw chooses only the type of the bonus. A level of 3 that was reached before is
        // kept.
        Assert.Equal((drawn, 3), (game.isKingAdvantageAttachAttrInited("policy", "usCiv"), game.getKingAdvantageAttachAttrLv("policy", "usCiv")));
        if (drawn) Assert.Contains(game.getKingAdvantageAttachAttrType("policy", "usCiv"), Config("policy")["buffTypes"].list.Select(bonus => bonus.str));
    }

    /// <summary>
    /// In this test, one material can be exchanged for 4 of the next lower quality, and 4 materials for one of the next higher quality. One scepter can be
    /// exchanged for 3 of the next lower quality, and 5 scepters for one of the next higher quality.
    /// </summary>
    [Theory]
    [InlineData("policy", "wood", "Blue", 10, "White", 0, 160)]
    [InlineData("policy", "wood", "Blue", 10, "Purple", 2, 2)]
    [InlineData("policy", "wood", "Blue", 3, "Purple", 10, 0)]
    [InlineData("sceptre", "sceptre", "Green", 7, "White", 3, 21)]
    [InlineData("sceptre", "sceptre", "Green", 7, "Blue", 5, 1)]
    [InlineData("sceptre", "sceptre", "Green", 7, "Orange", 10, 0)]
    [InlineData("policy", "wood", "Orange", 2_000_000_000, "White", 0, 512_000_000_000)]
    public void Scepters_and_materials_can_be_exchanged_for_other_qualities(string type, string thing, string from, int count, string to, long left, long gained)
    {
        Config("policy").SetField("exchangeRate", 4);
        game.d.db["gameSettings"].Set(("sceptreDownRatio", 3), ("sceptreUpRatio", 5));
        // Scepters lie directly in the king's record, materials in a list of their own.
        var stock = type == "sceptre" ? King : King["policyItems"];
        // The stock is at least 10, so that the cases with a smaller count also show what is left
        // untouched.
        stock.SetField(thing + from, Math.Max(10, count));
        // The estimate is asked for before the exchange and must promise exactly what the exchange
        // then gives.
        Assert.Equal(gained, game.getExchangeEstimate(type, thing, from, count).Long(to));
        game.exchangeItem(type, thing, from, count, to, 0);
        Assert.Equal((left, gained), (stock.Long(thing + from), stock.Long(thing + to)));
    }
}
