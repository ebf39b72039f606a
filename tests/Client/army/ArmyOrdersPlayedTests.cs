using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// A player sends soldiers to cities of the world. No soldier may vanish or be doubled, even if replies get lost, or the game is
/// killed and the player goes on from another device. If an army finds nobody to fight, its soldiers come home, and the price of
/// the march is paid back.
/// </summary>
public sealed class ArmyOrdersPlayedTests : InterruptedGame
{
    private const int Sent = 20, Gems = 5000;

    private readonly int soldiers;

    public ArmyOrdersPlayedTests()
    {
        server.SetNextGift(game.d.uuid, long.MaxValue);
        lock (Database.gate)
        {
            db["playerInfo"].Set(("maxPopulation", 1000), ("gem", Gems));
            db["playerInfo"]["timeSand"].Set(("maxPoints", 90_000), ("curPoints", 40_000));
            db.Arm(4, 150);
        }
        game.createBrotherhood("Oak", "bro1", "FR", "");
        client.Until(() => game.getUBID() != "", 30);
        AwaitCities();
        soldiers = AtHome;
        client.Beat();
    }

    /// <summary>Each army is sent to a closed city that the device believes to be open.</summary>
    [Theory, Trait(ClientTrees.Long, ""), InlineData(false), InlineData(true)]
    public void No_soldier_is_lost_or_doubled(bool moves)
    {
        // The game is killed after the given number of frames; with int.MaxValue, it isn't killed. Only the given number of the server's replies arrive.
        foreach (var (frames, answered) in new[] { (0, 9), (1, 9), (4, 9), (12, 9), (60, 0), (60, 1), (60, 2), (60, 3), (60, 9), (int.MaxValue, 0), (int.MaxValue, 1), (int.MaxValue, 2) })
        {
            LoseReplies(answered);
            Assert.True(game.MarchInVain("lightInfantry", Sent));
            Assert.Equal(soldiers - Sent, AtHome);
            for (var frame = 0; frame < Math.Min(frames, 60); frame++) client.Advance(Clock.FrameLength);
            if (frames < int.MaxValue) Kill(moves);
            Mend();
            if (frames < int.MaxValue) OpenWorld();
            client.Beat();
            server.Now += 11 * 60_000;
            for (var times = 0; times < 3; times++) client.Beat();

            var when = $"{frames} frames, {answered} replies";
            Assert.Equal((when, soldiers, soldiers, (long)Gems, 0), (when, AtHome, Stored, db.Long("playerInfo", "gem"), db["playerInfo"]["orders"].Count));
        }
    }

    [Theory, InlineData(0), InlineData(1), InlineData(2), InlineData(3), InlineData(9)]
    public void An_army_arrives_only_once_however_often_its_order_is_sent(int answered)
    {
        var city = OpenCity;
        LoseReplies(answered);
        Assert.True(game.March(city, static type => type == "lightInfantry" ? Sent : 0, illusions: true));
        client.Advance(2);
        Kill(moves: answered % 2 == 1);
        Mend();
        OpenWorld();
        client.Beat();
        client.Beat();
        var asked = game.Run(game.checkUnvalidCitiesData(Row.Of(("updateRank", false))));
        client.Until(() => asked.Finished && game.r.isIdle && !game.citiesDataHandling, 60);
        client.Advance(0.5);
        // The army may already have fought.
        var (waiting, fought) = (game.cityXSON[city]["battling"].list.Where(army => isOwn(army["data"])), game.cityXSON[city]["battleHistory"].list.Where(report => isOwn(report["attackerPlayerInfo"])));
        Assert.Equal(Sent, Assert.Single(waiting.Select(army => army["units"]).Concat(fought.Select(report => report["attackerUnits"]))).Int("lightInfantry", "own"));
        Assert.InRange(AtHome, soldiers - Sent, soldiers);

        bool isOwn(XSONObject who) => who.Text("username") == game.d.username;
    }

    /// <summary>The player's device hasn't heard of the attack yet when he sends some of the fallen away.</summary>
    [Fact]
    public void A_march_for_which_nobody_is_left_costs_nothing_and_brings_no_chest()
    {
        var raid = Row.Of(("urid", "raid"), ("mode", "normal"), ("defenderUnitsLost", Row.Of(("lightInfantry", soldiers))));
        server.World.Do(() => server.World.Players.Find(game.d.uuid).Report(raid));
        var (sand, marches) = (db.Long("playerInfo", "timeSand", "curPoints"), db.Long("playerInfo", "wwBattleCount"));
        Assert.True(game.March(OpenCity, static type => type == "lightInfantry" ? Sent : 0, illusions: true));
        Assert.InRange(db.Long("playerInfo", "timeSand", "curPoints"), 0, sand - 1);
        for (var times = 0; times < 3; times++) client.Beat();
        Assert.Equal((0, 0, (long)Gems, marches), (AtHome, Stored, db.Long("playerInfo", "gem"), db.Long("playerInfo", "wwBattleCount")));
        Assert.InRange(db.Long("playerInfo", "timeSand", "curPoints"), sand, sand + 1000);
    }

    /// <summary>
    /// While an army is away, the player can train other soldiers in its place. When it comes home, he may have several times as many soldiers as
    /// his camps hold. Even then, he can send out all of them.
    /// </summary>
    [Theory, InlineData(9, 1), InlineData(0, 1), InlineData(9, 2)]
    public void Soldiers_who_came_home_to_full_camps_can_be_sent_again(int answered, int armies)
    {
        const int army = 60_000;
        server.World.Do(() => server.World.Players.Find(game.d.uuid)["units"]["lightInfantry"].SetField("own", army));
        lock (Database.gate) db["units"]["lightInfantry"].SetField("own", army);
        game.updateCurrentPopulation();
        client.Beat();
        LoseReplies(answered);
        for (var sent = 0; sent < armies; sent++) Assert.True(game.MarchInVain("lightInfantry", army / armies));
        client.Advance(2);
        Mend();
        client.Beat();
        server.Now += 11 * 60_000;
        for (var times = 0; times < 3; times++) client.Beat();
        Assert.Equal((army, army), (AtHome, Stored));
    }

    /// <summary>A city that stays open for a while.</summary>
    private string OpenCity => game.cityXSON.keys.First(id =>
        game.getCityDeployTS(id) >= 0 && game.isCityDeployable(id, game.cityData.Int(id, "st")) && game.cityXSON[id].Long("pu2") > game.d.serverTime - 2_400_000);

    private int AtHome => db.Int("units", "lightInfantry", "own");

    private int Stored => (int)server.World.Do(() => server.World.Players.Find(game.d.uuid)["units"]["lightInfantry"]["own"].n);

    private void OpenWorld()
    {
        Open();
        AwaitCities();
    }

    private void AwaitCities() => client.Until(() => game.cityXSON.Count > 0 && db["citiesCache"]["nearby"].Count > 0 && !game.citiesDataHandling, 60);
}
