/*
 * Checks the building rules against a game from BattleWorld, without any window. Put places a
 * building, Built raises it to a level, Pass runs frames, and the assertions then read the
 * database. In that database the capitalised tables such as "Buildings" hold the rules for the
 * levels, and the lower-case ones such as "buildings" hold the player's state. Two clocks matter:
 * Pass moves the stage, while the tests set serverTime by hand in milliseconds. A change that
 * depends on serverTime therefore needs the new time first and then a few frames to be noticed.
 */
using System.Numerics;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>The rules of the buildings, tested on a newcomer's database without any screens.</summary>
public class BuildingTests
{
    private readonly GameState game = BattleWorld.Game();

    /// <summary>
    /// xUnit constructs the class anew for each test case, so these amounts hold at the start of
    /// each one. The high limits leave room for earnings, and the 50,000,000 material pays for
    /// upgrades.
    /// </summary>
    public BuildingTests()
    {
        game.d.db["playerInfo"]["material"].SetField("maxPoints", 100_000_000);
        game.d.db["playerInfo"]["material"].SetField("curPoints", 50_000_000);
        game.d.db["playerInfo"]["money"].SetField("maxPoints", 100_000_000);
    }

    private Stage Stage => game.Object.Stage;

    /// <summary>
    /// Looks the record up anew at each call, so it shows the present state. The building must have
    /// got an id first.
    /// </summary>
    private XSONObject Record(Building building) => game.d.db["buildings"][building.buildingID];

    /// <summary>
    /// The order matters: the component is added, the stage runs for 0.05 seconds, and only then
    /// does initSetting register the building. If the building is refused, it is returned all the
    /// same, with a null buildingID.
    /// </summary>
    private T Put<T>(float x = 0, float y = 0) where T : Building, new()
    {
        var building = new SceneObject(Stage, "building", game.Object) { Position = new Vector3(x, y, 0) }.Add<T>();
        Stage.Advance(0.05);
        building.initSetting();
        return building;
    }

    /// <summary>A building that has been raised to the given level at once.</summary>
    private T Built<T>(int lv = 1) where T : Building, new()
    {
        var building = Put<T>();
        // Each doUpgrade completes one level without waiting for serverTime, so lv = 3 takes a new
        // building from level 0 to 3.
        for (var i = 0; i < lv; i++) building.doUpgrade();
        return building;
    }

    private void Pass(double seconds, double frame = 1 / 30.0)
    {
        // The last frame is cut to the time that is left. The bound 1e-9 instead of 0 keeps a
        // rounding remainder from adding a tiny extra frame: 0.1 seconds at 1/30 are three frames.
        for (; seconds > 1e-9; seconds -= frame) Stage.Advance(Math.Min(seconds, frame));
    }

    [Fact]
    public void A_placed_building_has_its_record_and_builds_its_first_level()
    {
        game.d.serverTime = 1_000_000;
        var bank = Put<Bank>(12.7f, -3.2f);
        Assert.Equal("2", bank.buildingID);
        // Compared as text, so the order of the fields counts too. The first level takes 3,000 ms:
        // 1,000,000 + 3,000 = 1,003,000. The place 12.7, -3.2 is first written rounded to the
        // nearest whole numbers, 13 and -3.
        Assert.Equal("""{"lv":0,"type":"Bank","printing":false,"harvestTime":0,"harvestMoney":0,"upgrading":true,"upgradeUntil":1003000,"auto":100,"x":13,"y":-3,"z":0,"rx":0,"ry":0,"rz":0,"sx":1,"sy":1,"sz":1}""",
            Record(bank).ToString());
        // One millisecond before the end the level must still be 0. The place now reads as rounded
        // down, 12 and -4.
        game.d.serverTime = 1_002_999;
        Pass(0.1);
        Assert.Equal((0, 12, -4), (Record(bank).Int("lv"), Record(bank).Int("x"), Record(bank).Int("y")));
        // Now serverTime equals upgradeUntil, and the upgrade counts as done at that very
        // millisecond.
        game.d.serverTime++;
        Pass(0.1);
        Assert.Equal(1, Record(bank).Int("lv"));
        Assert.Equal(1, game["buildings.bankLv"]);
        Assert.False(Record(bank).Flag("upgrading"));
    }

    [Fact]
    public void A_building_beyond_the_limit_gets_no_id_and_the_id_of_a_removed_building_is_never_used_again()
    {
        Assert.Equal("2", Put<Bank>().buildingID);
        // The limits refuse a second bank, a second palace and a black suite. A refused building
        // must not raise buildingCount, which stays at 2.
        Assert.Null(Put<Bank>().buildingID);
        Assert.Null(Put<Palace>().buildingID);
        Assert.Null(Put<BlackSuite>().buildingID);
        Assert.Equal(2, game["buildings.buildingCount"]);

        // Removes the record and frees the bank's place under the limit, but leaves buildingCount
        // at 2. The next id follows from that count, so it is "3" and not "2" again.
        game.d.db["buildings"].RemoveField("2");
        game.d.db["buildings"].SetField("bankNr", 0);
        Assert.Equal("3", Put<Bank>().buildingID);

        // At this palace level, the shop offers no cemetery. If one is placed anyway, it gets an id, but a second one doesn't.
        Assert.Equal((0, 0), (new BuildTerms(game, "Cemetery").count, new BuildTerms(game, "Cemetery").limit));
        Assert.Equal("4", Put<Cemetery>().buildingID);
        Assert.Null(Put<Cemetery>().buildingID);
    }

    [Theory]
    [InlineData("nothing missing", true)]
    [InlineData("palace too low", false)]
    [InlineData("civilization unknown", false)]
    [InlineData("one material short", false)]
    [InlineData("top level", false)]
    public void An_upgrade_begins_only_when_nothing_is_missing_for_it(string situation, bool begins)
    {
        var bank = Built<Bank>(4);
        var next = game.d.db["Buildings"]["Bank"]["lv5"];
        var civilization = game.d.db["civilizations"]["civilization" + next.Int("unlockCiv")];
        // Palace level and material are set to exactly what level 5 asks for, so taking away a
        // single point in the switch is enough to prevent the upgrade.
        game.d.db["buildings"].SetField("palaceLv", next.Int("unlockPalaceLv"));
        civilization.SetField("curStat", 1);
        game.d.db["playerInfo"]["material"].SetField("curPoints", next.Int("buildMaterial"));
        switch (situation)
        {
            case "palace too low": game.d.db["buildings"]["palaceLv"].IncNumber(-1); break;
            case "civilization unknown": civilization.SetField("curStat", 0); break;
            case "one material short": game.d.db["playerInfo"]["material"]["curPoints"].IncNumber(-1); break;
            // Without a row for level 5, level 4 is the last one. The variable next was read
            // earlier and is still usable.
            case "top level": game.d.db["Buildings"]["Bank"].RemoveField("lv5"); break;
        }
        // Read after the switch, so that the case with one material less is compared with its own
        // amount.
        var before = game["playerInfo.material.curPoints"];
        bank.upgrade();
        Assert.Equal(begins, Record(bank).Flag("upgrading"));
        // The player had exactly the price, so a paid upgrade leaves 0, and a refused one must
        // take nothing.
        Assert.Equal(begins ? 0 : before, game["playerInfo.material.curPoints"]);
        if (begins) Assert.Equal(game.d.serverTime + next.Long("buildTime") * 1000, Record(bank).Long("upgradeUntil"));
    }

    [Fact]
    public void A_palace_upgrade_requires_a_certain_player_level_and_raises_the_players_limits()
    {
        // The newcomer's database already has a palace with the id "1", and Put would be refused a
        // second one. The component is therefore tied to the existing record by hand.
        var palace = new SceneObject(Stage, "1", game.Object).Add<Palace>();
        (palace.u, palace.buildingID, palace.b) = (game.u, "1", true);
        palace.upgrade();
        Assert.False(Record(palace).Flag("upgrading"));
        game.d.db["playerInfo"].SetField("prestigeLv", 1);
        palace.upgrade();
        Assert.True(Record(palace).Flag("upgrading"));
        // Jumps to the end of the upgrade; the frames that follow let the palace notice it.
        game.d.serverTime = Record(palace).Long("upgradeUntil");
        Pass(0.1);
        var row = game.d.db["Buildings"]["Palace"]["lv2"];
        Assert.Equal((2, 2), (game["buildings.palaceLv"], game["playerInfo.palaceLv"]));
        Assert.Equal(row.Long("maxTimeSand"), game["playerInfo.timeSand.maxPoints"]);
        Assert.Equal(row.Long("maxAtkTimes"), game["battles.maxAtkTimes"]);
    }

    [Fact]
    public void Stamina_recovers_as_soon_as_the_setting_for_it_has_arrived()
    {
        var settings = game.d.db["gameSettings"]["pvpControl"];
        settings.RemoveField("staminaRecMin");
        game.d.db["playerInfo"]["pvpData"].SetField("currentStamina", 0);
        var palace = new SceneObject(Stage, "1", game.Object).Add<Palace>();
        (palace.u, palace.buildingID, palace.b) = (game.u, "1", true);
        Pass(120);
        Assert.Equal(0, game["playerInfo.pvpData.currentStamina"]);
        settings.SetField("staminaRecMin", 1);
        // At one point a minute, 121 seconds give two points, with a second to spare. The 120
        // seconds before the setting arrived are not made up for, or there would be more.
        Pass(121);
        Assert.Equal(2, game["playerInfo.pvpData.currentStamina"]);
    }

    [Theory]
    [InlineData(1 / 144.0)]
    [InlineData(0.1)]
    public void Buildings_earn_the_same_at_any_frame_rate(double frame)
    {
        var (bank, factory) = (Built<Bank>(), Built<Factory>());
        var (money, material) = (game["playerInfo.money.curPoints"], game["playerInfo.material.curPoints"]);
        Pass(120, frame);
        var (perMinute, perMinuteToo) = (game["Buildings.Bank.lv1.auto"], game["Buildings.Factory.lv1.auto"]);
        // Two minutes must bring twice the rate, give or take a twentieth of a minute's earnings.
        // With a rate of 100 that is 195 to 205.
        Assert.InRange(game["playerInfo.money.curPoints"] - money, perMinute * 2 - perMinute / 20, perMinute * 2 + perMinute / 20);
        Assert.InRange(game["playerInfo.material.curPoints"] - material, perMinuteToo * 2 - perMinuteToo / 20, perMinuteToo * 2 + perMinuteToo / 20);
        Assert.True(bank.b && factory.b);
    }

    [Fact]
    public void A_bank_prints_one_sum_at_a_time_and_pays_it_out_when_it_is_done()
    {
        var bank = Put<Bank>();
        // A bank at level 0 can't print yet.
        Assert.False(bank.print());
        bank.doUpgrade();
        Assert.True(bank.print());
        var ready = Record(bank).Long("harvestTime");
        Assert.Equal(4 * 3600 * 1000, ready - game.d.serverTime);
        Assert.False(bank.print());
        // No frames pass from here on, so the bank's steady income can't mix with the printed sum.
        var money = game["playerInfo.money.curPoints"];
        game.d.serverTime = ready - 1;
        Assert.False(bank.checkHarvest());
        game.d.serverTime = ready;
        Assert.Null(bank.workText);
        Assert.True(bank.checkHarvest());
        // The second call finds nothing left to pay, so the sum arrives once.
        Assert.False(bank.checkHarvest());
        Assert.Equal(game["Buildings.Bank.lv1.print"], game["playerInfo.money.curPoints"] - money);
    }

    [Fact]
    public void While_the_treasury_is_full_a_bank_writes_nothing_to_the_database()
    {
        var bank = Built<Bank>();
        bank.print();
        // Leaves room for a single coin. The harvest pays that 1 and keeps the rest of the sum in
        // harvestMoney.
        game.d.db["playerInfo"]["money"].SetField("curPoints", game["playerInfo.money.maxPoints"] - 1);
        game.d.serverTime = Record(bank).Long("harvestTime");
        Assert.True(bank.checkHarvest());
        Assert.Equal(game["Buildings.Bank.lv1.print"] - 1, Record(bank).Long("harvestMoney"));
        var waiting = Record(bank)["harvestMoney"];
        Assert.False(bank.checkHarvest());
        // Compares the objects and not the numbers, so replacing the value by an equal one would
        // be noticed too.
        Assert.Same(waiting, Record(bank)["harvestMoney"]);
        Assert.Equal(game.lng.getText("TreasuryFull"), bank.workText);
    }

    [Fact]
    public void Stores_and_camps_hold_what_their_levels_say()
    {
        var (money, material, people) = (game["playerInfo.money.maxPoints"], game["playerInfo.material.maxPoints"], game["playerInfo.maxPopulation"]);
        Built<Treasury>(3);
        Built<Warehouse>(2);
        Built<Camp>(2);
        // A level's row holds the whole share of the building at that level: after three upgrades
        // only the lv3 value is added, not the sum of the three rows.
        Assert.Equal(money + game["Buildings.Treasury.lv3.maxMoney"], game["playerInfo.money.maxPoints"]);
        Assert.Equal(material + game["Buildings.Warehouse.lv2.maxMaterial"], game["playerInfo.material.maxPoints"]);
        Assert.Equal(people + game["Buildings.Camp.lv2.maxPopulation"], game["playerInfo.maxPopulation"]);
    }

    [Fact]
    public void New_barracks_bring_soldiers_but_never_replace_better_soldiers()
    {
        // Allows a second barrack at palace level 1, and makes the upgrade of a level 1 barrack
        // depend on soldiers with two stars.
        game.d.db["Buildings"]["Palace"]["lv1"].SetField("maxBarrack", 2);
        game.d.db["Buildings"]["Barrack"]["lv1"].SetField("starNeed", 2);
        var first = Built<Barrack>();
        var unit = game.d.db["Units"][game.d.db["Buildings"]["Barrack"]["lv1"].Text("unlockUnit")];
        var soldiers = game.d.db["units"][unit.Text("unitType")];
        Assert.Equal((1, unit.Int("unitPhase")), (soldiers.Int("star"), soldiers.Int("unitPhase")));

        // A high palace level rules out the palace as the reason for the refusal, so only the
        // stars are left.
        game.d.db["buildings"].SetField("palaceLv", 10);
        first.upgrade();
        Assert.False(Record(first).Flag("upgrading"));
        soldiers.SetField("star", 2);
        first.upgrade();
        Assert.True(Record(first).Flag("upgrading"));

        // Kept as text, because a later change to the same object would otherwise change both
        // sides of the comparison.
        var before = soldiers.ToString();
        // Back to the level whose barrack limit was raised above, so that the second barrack is
        // accepted.
        game.d.db["buildings"].SetField("palaceLv", 1);
        Assert.Equal(1, Record(Built<Barrack>()).Int("lv"));
        Assert.Equal(before, soldiers.ToString());
    }
}
