/*
 * Checks training, marching and loot by calling the buildings directly and reading their records
 * in the database. The constructor places a spy house that is still under construction, so a test
 * that needs a working one calls doUpgrade first. A price from Price is handed to train, then
 * march sends the spies out, and checkMarch settles the march once the server time has reached
 * marchUntil. The tests set that time themselves. The cemetery follows the same pattern with
 * summon and checkHarvest.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>The rules of the spy house and of the cemetery, on a newcomer's database without any screen.</summary>
public class SpyTests
{
    private readonly GameState game = BattleWorld.Game();
    private readonly BlackSuite house;

    public SpyTests()
    {
        game.d.db["buildings"].SetField("palaceLv", 3);
        house = Put<BlackSuite>();
        // Stocks lie far below their maximum, so the tests can pay and receive loot without
        // touching a limit unless they set one.
        foreach (var resource in Names.Resources) Player[resource].Set(("curPoints", 1_000_000), ("maxPoints", 100_000_000));
    }

    private XSONObject Player => game.d.db["playerInfo"];
    private XSONObject Record => game.d.db["buildings"][house.buildingID];
    private XSONObject Row => game.d.db["Buildings"]["BlackSuite"]["lv1"];
    private XSONObject[] Reports => [.. game.getAllAttackReports().list];

    /// <summary>
    /// The building joins the stage and lives through one short step before initSetting is called.
    /// It isn't finished after that: a spy house still has space for nobody.
    /// </summary>
    private T Put<T>() where T : Building, new()
    {
        var building = new SceneObject(game.Object.Stage, "building", game.Object).Add<T>();
        game.Object.Stage.Advance(0.05);
        building.initSetting();
        return building;
    }

    /// <summary>
    /// getTrainCost writes its result into the object it is given. For a house under construction,
    /// that object stays empty.
    /// </summary>
    private XSONObject Price(int spies)
    {
        var cost = XSONObject.obj;
        house.getTrainCost(XSONObject.obj.With(("trainSpies", spies)), cost);
        return cost;
    }

    [Fact]
    public void A_spy_house_under_construction_can_neither_train_spies_nor_send_them_out()
    {
        Assert.Equal((0, 0, 0), (house.getMaxSpyNumber(), house.getCurrentSpyNumber(), Price(1).Count));
        // Each call must return false for the next one to run, so a pass means that all three have
        // been tried.
        Assert.False(house.train(Price(1)) || house.canMarch() || house.march());
    }

    /// <summary>
    /// A house of the first level holds 15 spies. With 4 at home there are 11 places, so 11 fit and
    /// 12 don't, and nobody is trained in part. Asking for no spies at all is refused too, although
    /// there is room.
    /// </summary>
    [Theory]
    [InlineData(4, 11, true, "11/11")]
    [InlineData(4, 12, false, "12/11")]
    [InlineData(15, 1, false, "1/0")]
    [InlineData(0, 0, false, "0/15")]
    public void Spies_are_trained_only_if_the_spy_house_has_space_for_all_of_them(int atHome, int wanted, bool trained, string room)
    {
        house.doUpgrade();
        Record.SetField("currentAmount", atHome);
        var cost = Price(wanted);
        Assert.Equal(room, cost.Text("totalPopulationCostStr"));
        Assert.Equal(trained, house.train(cost));
        Assert.Equal(trained ? atHome + wanted : atHome, house.getCurrentSpyNumber());
        // A refused order must cost nothing, so the stocks are compared in both cases.
        var paid = trained ? wanted : 0;
        Assert.Equal((1_000_000 - paid * Row.Long("trainMaterial"), 1_000_000 - paid * Row.Long("trainTime")), (Player.Long("material", "curPoints"), Player.Long("timeSand", "curPoints")));
    }

    /// <summary>The price of each single spy is rounded, and halves are rounded to the nearest even number.</summary>
    [Fact]
    public void The_kings_policies_make_each_spy_cheaper()
    {
        house.doUpgrade();
        // Half of 25 is 12.5, which rounds to 12, so ten spies cost 120. A tenth off 35 leaves
        // 31.5, which rounds to 32, so they cost 320. Rounding only the totals would give 125 and
        // 315.
        Row.Set(("trainMaterial", 25), ("trainTime", 35));
        game.bm.kingPolicyBuff = XSONObject.obj.With(("trainSpyMaterialBuff", 50), ("trainSpyTSBuff", 10), ("spyMarchTimeBuff", 25));
        var cost = Price(10);
        Assert.Equal((120, 320), (cost.Int("totalResourceCost"), cost.Int("totalTimeSandCost")));
        house.train(cost);
        Assert.True(house.march());
        // A quarter less than four hours is three hours. The clock doesn't move after the march
        // begins, so the countdown is still complete.
        Assert.Equal(10_800_000, house.getMarchCountdownTime());
    }

    [Fact]
    public void A_march_takes_all_spies_and_its_loot_is_paid_once()
    {
        house.doUpgrade();
        Row.Set(("trainMaterial", 100), ("trainTime", 20));
        house.train(Price(10));
        Assert.True(house.march());
        // With the two prices fixed above, ten spies make a march value of 1600, or 160 each.
        Assert.Equal((0, 10, 1600), (house.getCurrentSpyNumber(), Record.Int("marchSpy"), Record.Int("marchValue")));

        // The player can train new spies during the march, but they can't leave until it is over.
        house.train(Price(3));
        Assert.False(house.canMarch() || house.march());
        // One millisecond before the end, a check must not settle the march.
        game.d.serverTime = Record.Long("marchUntil") - 1;
        house.checkMarch();
        Assert.Empty(Reports);

        var (money, sand, learning, gems) = (Player.Long("money", "curPoints"), Player.Long("timeSand", "curPoints"), Player.Long("civilizationRes", "curPoints"), Player.Long("gem"));
        game.d.serverTime++;
        // The time is up, but the house counts as marching until checkMarch has run. Only its text
        // is gone already.
        Assert.Equal((true, null), (house.isMarching(), house.workText));
        house.checkMarch();
        // The second check finds the march settled, so there is still a single report and the loot
        // is added once.
        house.checkMarch();
        var report = Assert.Single(Reports);
        Assert.Equal(("spyMarch", 10, true), (report.Text("mode"), report.Int("lostSpy"), report.Flag("handled")));
        Assert.Equal((money + report.Long("oppLootMoney"), sand + report.Long("oppLootTimeSand"), learning + report.Long("oppLootCivRes"), gems + report.Long("oppLootGem")),
            (Player.Long("money", "curPoints"), Player.Long("timeSand", "curPoints"), Player.Long("civilizationRes", "curPoints"), Player.Long("gem")));
        // The three spies trained during the march have stayed at home and are free to leave now.
        Assert.Equal((3, true), (house.getCurrentSpyNumber(), house.canMarch()));

        // Here, the store for money is overfull, as it can be after a purchase. It keeps everything, and the report counts only the loot that fit.
        Player["money"].SetField("maxPoints", 5);
        // Leaves room for exactly one time sand, which is why the report counts 1.
        Player["timeSand"].SetField("maxPoints", Player.Long("timeSand", "curPoints") + 1);
        money = Player.Long("money", "curPoints");
        house.march();
        game.d.serverTime = Record.Long("marchUntil");
        house.checkMarch();
        Assert.Equal((2, money), (Reports.Length, Player.Long("money", "curPoints")));
        Assert.Equal((0, 0, 1), (Reports[1].Long("oppLootMoney"), Reports[1].Long("oppLootMoneyWithReward"), Reports[1].Long("oppLootTimeSand")));
        Assert.Contains("money", Reports[1]["noRoom"].list.Select(static resource => resource.str));
        gems = Player.Long("gem");

        // Loot that didn't fit into the stores is paid out as soon as it fits, and only once.
        var waiting = Record["waitingLoot"].deepClone();
        // Room for half of the waiting money: that half is paid, and the rest goes on waiting.
        Player["money"].SetField("maxPoints", money + waiting.Long("money") / 2);
        house.checkMarch();
        Assert.Equal(money + waiting.Long("money") / 2, Player.Long("money", "curPoints"));
        Player["money"].SetField("maxPoints", 100_000_000);
        Player["timeSand"].SetField("maxPoints", 100_000_000);
        for (var check = 0; check < 3; check++) house.checkMarch();
        Assert.Equal((money + waiting.Long("money"), false), (Player.Long("money", "curPoints"), Record.HasField("waitingLoot")));

        // The check of attack reports doesn't pay out the spies' loot again.
        game.checkAttackReports();
        Assert.Equal(gems, Player.Long("gem"));
    }

    /// <summary>
    /// The money lies between 12% and 160% of the march's value, and the civilization points within
    /// a tenth of these bounds. Even a march worth nothing brings at least one gem.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(1_000_000, 120_000, 1_600_000)]
    public void The_loot_of_spies_depends_on_luck_but_stays_within_bounds(long value, long least, long most)
    {
        // ToArray fixes the draws. Without it, the bounds and the average would be checked on
        // different random loot, since each pass would draw again.
        var found = Enumerable.Range(0, 2000).Select(_ => SpyLoot.Draw(game, value)).ToArray();
        Assert.All(found, loot =>
        {
            Assert.InRange(loot.Money, least, most);
            Assert.InRange(loot.CivilizationRes, least / 10, most / 10);
            Assert.InRange(loot.TimeSand, 0, game["gameSettings.spyTSMax"]);
            Assert.InRange(loot.Gems, 1, 10);
        });
        var usual = SpyLoot.Usual(game, value);
        // The usual loot is what the player is told to expect, so 2000 draws must average within
        // 5% of it.
        Assert.InRange(found.Average(loot => loot.Money), usual.Money * 0.95, usual.Money * 1.05);
    }

    [Fact]
    public void Each_summoning_at_the_cemetery_adds_undead_soldiers_only_once()
    {
        var cemetery = Put<Cemetery>();
        var record = game.d.db["buildings"][cemetery.buildingID];
        record.Set(("lv", 3), ("totalLoot", 5));
        // Without earlier undead soldiers, the 7 expected below come from this summoning alone.
        game.d.db["units"].RemoveField("undead");
        Assert.False(cemetery.checkHarvest());

        Assert.True(cemetery.summon());
        Assert.False(cemetery.summon());
        var (ready, again) = (record.Long("harvestTime"), record.Long("summonUntil"));
        // The soldiers are ready after 5 to just under 10 seconds.
        Assert.InRange(ready - game.d.serverTime, 5000, 9999);
        game.d.serverTime = ready - 1;
        Assert.False(cemetery.checkHarvest());
        // The later of the two times is taken, so that both the harvest and the wait for the next
        // summoning have come to their end.
        game.d.serverTime = Math.Max(ready, again);
        Assert.True(cemetery.checkHarvest());
        Assert.False(cemetery.checkHarvest());
        Assert.Equal(7, game["units.undead"]);

        // At summonUntil itself, summoning is still refused. It works from the next millisecond
        // on.
        game.d.serverTime = again;
        Assert.False(cemetery.summon());
        game.d.serverTime++;
        Assert.True(cemetery.summon());
    }

    /// <summary>
    /// The house is under construction and has no march here, so this measures a check that finds
    /// nothing to do.
    /// </summary>
    [Fact]
    public void A_spy_house_in_which_nothing_changes_allocates_no_memory() => Assert.Equal(0, Garbage.Of(() => house.checkMarch()));
}
