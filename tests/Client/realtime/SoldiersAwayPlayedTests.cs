using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// A player sends soldiers to the battle map. Replies get lost, the game is killed, and he goes on from the same device or a different one.
/// Each soldier must be in the camp or on the map, and when the war on the map ends, all must be back in the camp.
/// </summary>
public sealed class SoldiersAwayPlayedTests : InterruptedGame
{
    private const string Type = "lightInfantry", Rally = "rallywest";
    private const int Sent = 3;
    private const long Minute = 60_000;

    private readonly int soldiers;
    private readonly string arena;

    public SoldiersAwayPlayedTests()
    {
        lock (Database.gate)
        {
            game.d.db["playerInfo"].SetField("maxPopulation", 1000);
            game.d.db.Arm(4, 150);
        }
        soldiers = AtHome;
        client.Beat();
        game.r.initRTSData();
        client.Until(() => game.initRTSDataReceieved, 30);
        arena = client.UI.ctlRTSEntranceUI.arenaList.list.First(open => open.Text("arenaType") == "Match").Text("uaid");
        game.joinArena(arena, "Match");
        client.Until(() => game.activeUAID == arena && !client.UI.waiting, 30);
    }

    private int AtHome => game.d.db.Int("units", Type, "own");

    [Theory, Trait(ClientTrees.Long, ""), InlineData(false), InlineData(true)]
    public void No_soldier_is_lost_or_doubled(bool moves)
    {
        // How many frames pass before the game is killed, and how many replies arrive until then. All later replies are lost.
        foreach (var (frames, answered) in new[] { (0, 9), (1, 9), (4, 9), (12, 9), (60, 0), (60, 1), (60, 2), (60, 3), (60, 9) })
        {
            LoseReplies(answered);
            var home = AtHome;
            Assert.True(Send("camp", Rally));
            // A second order takes no soldiers before the first one is answered.
            Assert.False(Send("camp", Rally));
            Assert.Equal(home - Sent, AtHome);
            for (var frame = 0; frame < frames; frame++) client.Advance(Clock.FrameLength);
            Kill(moves);
            Mend();
            Open();
            Settle();
            Assert.Equal(($"killed after {frames} frames", soldiers), ($"killed after {frames} frames", AtHome + OnMap()));
        }

        // Soldiers come home when their order is refused, and when the war ends.
        var away = soldiers - AtHome;
        Assert.True(away > 0);
        Assert.True(Send("camp", "rome"));
        Settle();
        Assert.Equal(away, soldiers - AtHome);
        server.Now += 40 * Minute;
        Settle();
        var stored = server.World.Do(() => server.World.Players.Find(game.d.uuid)["units"][Type]["own"].n);
        Assert.Equal((soldiers, soldiers, 0), (AtHome, (int)stored, game.d.db["playerInfo"]["orders"].Count));
    }

    /// <summary>
    /// Soldiers fall at home, but the reply that reports it is late. Meanwhile, the player sends away almost all soldiers, and new ones are trained or he goes on
    /// on another device. The soldiers can march to the rally point. An order to march to a city is refused, so they come back.
    /// </summary>
    [Theory, InlineData(Rally, false), InlineData(Rally, true), InlineData("rome", false), InlineData("rome", true)]
    public void Nobody_who_has_fallen_at_home_marches_away(string target, bool moves)
    {
        var (fallen, trained) = (20, moves ? 0 : 10);
        server.World.Do(() => server.World.Players.Find(game.d.uuid).Report(Row.Of(("urid", "raid"), ("mode", "normal"), ("defenderUnitsLost", Row.Of((Type, fallen))))));
        LoseReplies(0);
        game.activeUAID = arena;
        Assert.True(game.deployTroops("camp", target, "normal", game.d.db["units"], XSONObject.obj.With((Type, soldiers - 5))));
        client.Advance(2);
        lock (Database.gate) game.d.db["units"][Type]["own"].IncNumber(trained);
        if (moves) Kill(moves);
        Mend();
        if (moves) Open();
        Settle();
        Assert.Equal(soldiers - fallen + trained, AtHome + OnMap());
    }

    /// <summary>The server speeds up the march before it answers the player who paid for that. The game may be killed before the answer arrives.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void A_hurried_march_is_paid_for_once_even_if_the_game_is_killed_before_the_answer(bool moves)
    {
        const string Far = "sydney";
        Assert.True(Send("camp", Rally));
        Settle();
        // How many replies arrive before the game is killed.
        foreach (var answered in new[] { 0, 1, 9 })
        {
            OnMap();
            var resting = game.rtsArenaData[arena]["player"]["cities"][Rally]["deployData"]["units"];
            game.activeUAID = arena;
            Assert.True(game.deployTroops(Rally, Far, "normal", resting.deepClone(), XSONObject.obj.With((resting.keys[0], 1))));
            Settle();
            OnMap();
            var (march, gems) = (Marches().keys[^1], Gems);
            LoseReplies(answered);
            game.activeUAID = arena;
            game.accelerateMarch(march, "accelerate1");
            client.Advance(2);
            Kill(moves);
            Mend();
            Open();
            Settle();
            OnMap();
            Assert.Equal((answered, 120_000L, gems - 2), (answered, Marches().Long(march, "channelMarchEnd") - Marches().Long(march, "startTime"), Gems));
        }

        XSONObject Marches() => game.rtsArenaData[arena]["player"]["cities"][Far]["marchData"];
    }

    /// <summary>The device deducts those who fall only when the battle's time is over. If they had marched away by then, they would come home alive.</summary>
    [Fact]
    public void Nobody_marches_away_from_a_battle_in_which_he_falls()
    {
        // The others would fall first.
        lock (Database.gate)
            foreach (var type in Names.Units.Where(static type => type != Type)) game.d.db["units"][type].SetField("own", 0);
        client.Beat();
        var strong = server.Guest();
        server.Arm(strong, """
            "units":{"heavyInfantry":{"own":50,"unitPhase":1,"atk":500,"health":1380,"atkSpeed":100,"atkAccuracy":50}}
            """);
        server.World.Do(() => server.World.Players.Find(game.d.uuid).Report(Row.Of(("urid", "raid"), ("mode", "normal"), ("canRevenge", true), ("attackerPlayerInfo", Row.Of(("uuid", strong.Uuid))))));
        game.r.getTargetMatch(Row.Of(("targetUUID", strong.Uuid), ("urid", "raid"), ("isRevenge", true)));
        client.Until(() => game.targetPlayer is not null, 30);
        LoseReplies(0);
        game.attack("target", strong.Uuid);
        client.Advance(1);
        Assert.False(Send("camp", Rally));
        Mend();
        client.Until(() => game.getAllAttackReports().Count == 1, 30);
        Assert.False(Send("camp", Rally));
        var fallen = game.getAttackReportByIndex(0).Int("unitsLost", Type);
        Assert.InRange(fallen, 1, soldiers - Sent);
        client.Until(() => Send("camp", Rally), 12);
        Settle();
        Assert.Equal((soldiers - fallen - Sent, Sent), (AtHome, OnMap()));
    }

    private long Gems => game.d.db["playerInfo"].Long("gem");

    private bool Send(string source, string target)
    {
        game.activeUAID = arena;
        return game.deployTroops(source, target, "normal", game.d.db["units"], XSONObject.obj.With((Type, Sent), ("cavalry", 0)));
    }

    private int OnMap()
    {
        game.activeUAID = arena;
        game.askForArena(arena);
        client.Until(() => game.rtsPollFinished, 30);
        return game.rtsArenaData[arena]["player"]["cities"].list
            .SelectMany(place => place["marchData"].list.Prepend(place["deployData"])).SelectMany(army => army.At("units")?.list ?? XSONObject.obj.list)
            .Where(unit => unit.Text("unitType") == Type).Sum(unit => unit.Int("own"));
    }

    /// <summary>Waits until all orders have been sent and answered, and the answers have taken effect.</summary>
    private void Settle()
    {
        for (var times = 0; times < 4; times++) client.Beat();
    }
}
