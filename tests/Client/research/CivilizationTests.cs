/*
 * Tests the EvolutionLab by calling its methods directly: checkUnlock opens civilizations, evolve
 * pays and starts the research, checkEvolution completes it, and getEvolutionBonus strengthens the
 * soldiers. In the database, "Civilizations" holds the rules, such as price and time, while
 * "civilizations" holds what the player has reached. Time passes only when a test moves
 * serverTime. The last tests check the texts that describe a civilization, and that an idle lab
 * allocates nothing.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>The rules of civilizations, tested with a newcomer's database. No screen is open.</summary>
public class CivilizationTests
{
    private readonly GameState game = BattleWorld.Game();
    private readonly EvolutionLab lab;

    public CivilizationTests()
    {
        lab = new SceneObject(game.Object.Stage, "lab", game.Object).Add<EvolutionLab>();
        game.Object.Stage.Advance(0.05);
        lab.initSetting();
        lab.doUpgrade();
        // The store is enlarged so that the 500,000 points fit into it.
        game.d.db["playerInfo"]["civilizationRes"].SetField("maxPoints", 1_000_000);
        Own(500_000);
    }

    private long Points => game["playerInfo.civilizationRes.curPoints"];

    private void Own(long points) => game.d.db["playerInfo"]["civilizationRes"].SetField("curPoints", points);

    private XSONObject Record(int number) => game.d.db["civilizations"]["civilization" + number];

    /// <summary>
    /// Moves the clock to the end of the research, because checkEvolution completes nothing
    /// earlier. The player must have enough points, or evolve doesn't start.
    /// </summary>
    private void Learn(int number)
    {
        lab.evolve(number.ToString());
        game.d.serverTime = Record(number).Long("upgradeUntil");
        lab.checkEvolution();
    }

    /// <summary>
    /// Evaluated anew at each use, in ascending order, so the same name shows the state before and
    /// after checkUnlock.
    /// </summary>
    private IEnumerable<int> Open => Enumerable.Range(1, 37).Where(number => Record(number).Int("unlocked") == 1);

    /// <summary>All other civilizations depend on the first one, which has no conditions.</summary>
    [Fact]
    public void Known_civilizations_and_a_larger_lab_unlock_further_civilizations()
    {
        lab.checkUnlock();
        Assert.Equal([1], Open);
        Learn(1);
        lab.checkUnlock();
        Assert.Equal([1, 2], Open);
        // Now that the first civilization is known, only the lab's level still holds back the
        // third.
        lab.doUpgrade();
        lab.checkUnlock();
        Assert.Equal([1, 2, 3], Open);
    }

    /// <summary>
    /// The IDs in "preID" are separated by "$". Only 1 and 2 are known here, so 3 keeps the
    /// civilization locked whether it comes first or last.
    /// </summary>
    [Theory]
    [InlineData("", true)]
    [InlineData("1", true)]
    [InlineData("1$2", true)]
    [InlineData("1$3", false)]
    [InlineData("3$1", false)]
    [InlineData("99", false)]
    public void A_civilization_is_unlocked_when_all_those_before_it_are_known(string before, bool opens)
    {
        Record(1).SetField("curStat", 1);
        Record(2).SetField("curStat", 1);
        // The lab from the constructor is large enough for level 1, so "preID" alone decides.
        game.d.db["Civilizations"]["civilization5"].Set(("preID", before), ("evolutionLabLv", 1));
        lab.checkUnlock();
        Assert.Equal(opens, Open.Contains(5));
    }

    [Fact]
    public void A_civilization_is_paid_for_only_once_and_becomes_known_when_its_research_time_is_over()
    {
        var row = game.d.db["Civilizations"]["civilization2"];
        var (start, prestige, attack) = (game.d.serverTime, game["playerInfo.prestige"], game["units.heavyInfantry.atk"]);
        Own(row.Long("civilizationRes") - 1);
        lab.evolve("2");
        Assert.False(Record(2).Flag("upgrading"));

        // One payment leaves exactly 7 points. The rules give the time in seconds, but the clock
        // counts milliseconds, hence the factor of 1000.
        Own(row.Long("civilizationRes") + 7);
        lab.evolve("2");
        lab.evolve("2");
        Assert.Equal((7, start + row.Long("time") * 1000), (Points, Record(2).Long("upgradeUntil")));
        Assert.Equal("civilization2", game.u.getUpgradingCivilizationID());

        // One millisecond before the end the research must still run, and at the exact end it must
        // be complete.
        game.d.serverTime = Record(2).Long("upgradeUntil") - 1;
        lab.checkEvolution();
        Assert.True(Record(2).Flag("upgrading"));
        game.d.serverTime++;
        lab.checkEvolution();
        // A second check must not grant the prestige and the attack bonus again.
        lab.checkEvolution();
        Assert.Equal((1, false, 0), (Record(2).Int("curStat"), Record(2).Flag("upgrading"), Record(2).Int("upgradeUntil")));
        Assert.Equal((prestige + row.Long("expGained"), attack + 5), (game["playerInfo.prestige"], game["units.heavyInfantry.atk"]));
        Assert.Equal("", game.u.getUpgradingCivilizationID());
        Assert.True(game.sync.playerData.Flag("withCivilizations") && game.sync.playerData.Flag("withUnits"));
    }

    /// <param name="types">One bit for each type of soldiers, in the order of <see cref="Names.Units"/>. It is set if the type becomes stronger.</param>
    [Theory]
    [InlineData(2, "atk", 5, 2)]
    [InlineData(4, "atk", 0, 0)]
    [InlineData(6, "atk", 10, 15)]
    [InlineData(9, "morale", 10, 47)]
    [InlineData(12, "armor", 5, 47)]
    [InlineData(13, "united", 10, 47)]
    [InlineData(31, "atk", 100, 63)]
    [InlineData(36, "miss", 20, 63)]
    [InlineData(37, "atk", 300, 63)]
    public void Civilizations_make_soldiers_stronger(int number, string stat, int gain, int types)
    {
        // ToArray reads the values now. Without it they would be read only after the bonus, and
        // the comparison would add the gain twice.
        var before = Names.Units.Select(type => game[$"units.{type}.{stat}"]).ToArray();
        lab.getEvolutionBonus(number);
        // Bit 0 stands for the first type. 15 is 1111 in binary and means the first four types,
        // while 47 is 101111 and leaves out the fifth.
        Assert.Equal(Names.Units.Select((_, at) => before[at] + ((types >> at & 1) == 1 ? gain : 0)), Names.Units.Select(type => game[$"units.{type}.{stat}"]));
    }

    [Fact]
    public void The_screen_says_what_a_civilization_gives_and_needs()
    {
        // With these texts the expected results contain keys such as "civilizationName8", and
        // don't depend on a translation.
        game.lng = new GameState.Keys();
        Record(6).SetField("curStat", 1);
        Assert.Equal(("atk +5: heavyInfantry", "miss +20: AllSoldiers", ""), (UI.getCivilizationBonusByID("2"), UI.getCivilizationBonusByID("36"), UI.getCivilizationBonusByID("1")));
        Assert.Equal(("civilizationName8", ""), (UI.getCivilizationNeedsByID("9"), UI.getCivilizationNeedsByID("1")));
        Assert.Equal("Bank Lv. 5, civilizationName13, civilizationName19", UI.getCivilizationOpensByID("9"));
    }

    private UIEngine UI => new() { i = game };

    [Fact]
    public void A_lab_in_which_nothing_changes_allocates_no_memory() => Assert.Equal(0, Garbage.Of(() =>
    {
        lab.checkUnlock();
        lab.checkEvolution();
        game.refreshUpgradingCivilizationID();
        game.bm.update();
    }));
}
