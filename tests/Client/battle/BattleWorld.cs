/*
 * Creates independent game states for battle tests without a client's screens. A test calls Game
 * once, arms the player, builds an Opponent and passes it to Fight.
 */
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>A newcomer's whole game state, as the server creates it, and opponents with armies of any size.</summary>
internal static class BattleWorld
{
    /// <summary>
    /// Registers with a test server once, at first use. The state is kept as text, so every game
    /// parses its own and no test can change another's.
    /// </summary>
    private static readonly Lazy<string> newcomer = new(() =>
    {
        using var server = new TestServer();
        return new Device(server.Port).Register().ToString();
    });

    public static GameState Game(int seed = 1)
    {
        var game = new GameState(newcomer.Value) { random = new Random(seed), bm = new BuffManager(), lng = new LngManager() };
        game.d.serverTime = game["playerInfo.serverTime"];
        game.u.i = game;
        game.sync = new Sync();
        game.sync.initSync(game);
        game.bm.init(game);
        game.battleInit();
        // Each request gets the next seed, so battles differ from each other but repeat exactly in
        // the next run.
        game.f.dealer = () => new Random(seed++);
        return game;
    }

    public static XSONObject Opponent(this GameState game, int barrackLevel, double places, string only = null)
    {
        var record = XSONObject.obj;
        foreach (var name in new[] { "playerInfo", "units", "strategies", "buff", "battles" }) record.AddField(name, new XSONObject(game.d.db[name].ToString()));
        return record.Arm(barrackLevel, places, only);
    }

    /// <summary>Fights a battle without writing a report.</summary>
    public static void Fight(this GameState game, XSONObject opponent)
    {
        game.f.initNormalPVP(game.d.db, opponent, "normal", "x", false);
        game.f.toBattle();
        // Must follow the battle, as it works out the lost percentages that the tests read.
        game.f.calcDamagePercentageOfArmy(game.f.i);
        game.f.calcDamagePercentageOfArmy(game.f.o);
    }
}
