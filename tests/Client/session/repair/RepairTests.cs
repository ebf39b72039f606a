/*
 * Checks what dbFix derives from the buildings, namely the limits of the player, the unlocked
 * units and the phase of the soldiers, and how checkBroArmy reduces borrowed soldiers. Repair
 * builds a small database, runs dbFix on it and returns the game together with the changes it has
 * told. The tests then compare single values or whole records, without a client or a server.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class RepairTests
{
    /// <summary>
    /// TreePattern turns a name such as "{atk|health}" into one field for each choice, and "{1-3}"
    /// into one for each number. The limits passed in are the values before the repair, so a test
    /// can tell a limit that was kept from one that was calculated.
    /// </summary>
    private static (GameState Game, ToldChanges Told) Repair(string buildings, string soldiers = "{\"unitPhase\":0,\"{atk|health}\":0}", int limits = 0)
    {
        var game = new GameState(new TreePattern(0).Expand($$$"""
            {
              "playerInfo":{"maxPopulation":{{{limits}}},"{money|material}":{"maxPoints":{{{limits}}}} },
              "buildings":{{{buildings}}},
              "units":{"lightInfantry":{{{soldiers}}}},
              "Units":{
                "Archer":{"unitType":"lightInfantry","unitPhase":1,"atk":100,"health":276,"unlock":false},
                "Crossbowman":{"unitType":"lightInfantry","unitPhase":2,"atk":300,"health":552,"unlock":false}
              },
              "Buildings":{
                "Treasury":{"lv2":{"maxMoney":700},"lv3":{"maxMoney":40}},"Warehouse":{"lv1":{"maxMaterial":9}},"Camp":{"lv1":{"maxPopulation":50}},
                "Barrack":{"lv1":{"unlockUnit":"Archer"},"lv4":{"unlockUnit":"Crossbowman"},"lv5":{"unlockUnit":"Nobody"}}
              }
            }
            """).ToString());
        var told = new ToldChanges();
        game.sync = told;
        game.dbFix();
        return (game, told);
    }

    /// <summary>
    /// Money starts at 50,000, and the treasuries of levels 2 and 3 add 700 + 40, which makes
    /// 50,740; the empty places 3 and 4 do no harm. With a buildingCount of 2, the third camp is
    /// ignored: 2 × 50 = 100. Buildings of level 0 add nothing. In the last two rows, a type or
    /// level that "Buildings" doesn't list leaves all three limits at 7, even if another building
    /// is valid.
    /// </summary>
    [Theory]
    [InlineData("""{"buildingCount":0}""", 0, 50_000, 50_000)]
    [InlineData("""{"buildingCount":5,"1":{"type":"Palace","lv":99},"2":{"type":"Treasury","lv":2},"5":{"type":"Treasury","lv":3}}""", 0, 50_740, 50_000)]
    [InlineData("""{"buildingCount":2,"{1-3}":{"type":"Camp","lv":1}}""", 100, 50_000, 50_000)]
    [InlineData("""{"buildingCount":3,"1":{"type":"Barrack","lv":0},"2":{"type":"Treasury","lv":0},"3":{"type":"Camp","lv":1}}""", 50, 50_000, 50_000)]
    [InlineData("""{"buildingCount":2,"1":{"type":"Warehouse","lv":1},"2":{"type":"Moat","lv":1}}""", 7, 7, 7)]
    [InlineData("""{"buildingCount":1,"1":{"type":"Warehouse","lv":2}}""", 7, 7, 7)]
    public void The_limits_on_population_money_and_material_follow_from_the_buildings(string buildings, int population, int money, int material)
    {
        var (game, _) = Repair(buildings, limits: 7);
        Assert.Equal((population, money, material), (game["playerInfo.maxPopulation"], game["playerInfo.money.maxPoints"], game["playerInfo.material.maxPoints"]));
    }

    /// <summary>
    /// The values of the Crossbowman are added to those the soldiers have: 100 + 300 = 400 and 276
    /// + 552 = 828. Repair has already run dbFix once, so if the second run advanced them again,
    /// atk would be 700 and "Units" would be told twice.
    /// </summary>
    [Fact]
    public void Soldiers_advance_only_once_and_reach_the_highest_phase_that_any_of_the_barracks_unlocks()
    {
        const string barracks = """{"buildingCount":3,"1":{"type":"Barrack","lv":4},"2":{"type":"Barrack","lv":1},"3":{"type":"Barrack","lv":4}}""";
        var (game, told) = Repair(barracks, """{"unitPhase":1,"atk":100,"health":276,"star":5,"currentPower":40,"currentPowerPercent":20,"price":1,"trainTime":1}""");
        game.dbFix();
        Assert.Equal("""{"unitPhase":2,"atk":400,"health":828,"star":1,"currentPower":0,"currentPowerPercent":0,"price":700,"trainTime":88}""", game.d.db["units"]["lightInfantry"].ToString());
        Assert.Equal("Units", told.ToString());
        Assert.True(game.d.db["Units"]["Archer"]["unlock"].b && game.d.db["Units"]["Crossbowman"]["unlock"].b);
    }

    /// <summary>
    /// A barrack of level 1 unlocks only phase 1. Soldiers of phase 0 rise to it and get its price
    /// and time, while those of phase 1 or 2 keep their 7s.
    /// </summary>
    [Theory]
    [InlineData(0, 200, 44)]
    [InlineData(1, 7, 7)]
    [InlineData(2, 7, 7)]
    public void Soldiers_never_return_to_an_earlier_phase(int phase, int price, int trainTime)
    {
        var (game, _) = Repair("""{"buildingCount":1,"1":{"type":"Barrack","lv":1}}""", $$"""{"unitPhase":{{phase}},"{atk|health}":0,"price":7,"trainTime":7}""");
        Assert.Equal((Math.Max(1, phase), price, trainTime), (game["units.lightInfantry.unitPhase"], game["units.lightInfantry.price"], game["units.lightInfantry.trainTime"]));
    }

    /// <summary>
    /// A tenth of 245 is 24.5, and each soldier takes up 2, so 12 may stay. The largest number
    /// would overflow a 32-bit integer when doubled and could then pass for a small one.
    /// </summary>
    [Theory]
    [InlineData(10, 10)]
    [InlineData(13, 12)]
    [InlineData(-4, 0)]
    [InlineData(1_500_000_000, 12)]
    public void Borrowed_soldiers_that_exceed_their_share_of_the_population_are_removed(int own, int left)
    {
        var game = new GameState($$$"""
            {
              "playerInfo":{"maxPopulation":245},"gameSettings":{"broControl":{"borrowRatio":10}},"Units":{"Horseman":{"population":2}},
              "units":{"broArmy":{"own":{{{own}}},"unitType":"cavalry","unitPhase":2}}
            }
            """);
        game.checkBroArmy();
        Assert.Equal(left, game["units.broArmy.own"]);
    }
}
