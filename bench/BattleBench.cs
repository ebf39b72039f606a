/*
 * Times a whole battle between two armies with equal records. Setup runs once before the
 * measurements and wires the engine by hand, with the settings placed in the database before the
 * buffs and the battle are initialized. Each measured call passes the same two records to the same
 * engine, and returns the round number so that the work has a used result.
 */
using BenchmarkDotNet.Attributes;
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Bench;

/// <summary>A battle between the largest armies, from reading their records to the last round.</summary>
[MemoryDiagnoser]
public class BattleBench
{
    private DataEngine game;
    private XSONObject opponent;

    [GlobalSetup]
    public void Setup()
    {
        game = new DataEngine { bm = new BuffManager() };
        game.d = new Database { i = game, db = Record() };
        game.d.db.AddField("gameSettings", GameSettings.All.ToXSONObject());
        game.bm.init(game);
        game.battleInit();
        opponent = Record();
    }

    [Benchmark]
    public int LargestArmies()
    {
        game.f.initNormalPVP(game.d.db, opponent, "normal", "x", false);
        game.f.toBattle();
        return game.f.round;
    }

    private static XSONObject Record()
    {
        var units = BSONObject.obj;
        foreach (var (type, unit) in GameTables.Soldiers(22, 1_000_000))
        {
            var soldiers = Row.Of(("own", unit.Own), ("unitPhase", unit.Phase), ("price", 0), ("def", 0));
            // Of these stats, only atk and health come from the table; atkSpeed is 400 and each
            // other one is 100.
            foreach (var stat in Names.Stats) soldiers.AddField(stat, stat switch { "atk" => unit.Atk, "health" => unit.Health, "atkSpeed" => 400, _ => 100 });
            units.AddField(type, soldiers);
        }
        return Row.Of(
            ("playerInfo", Row.Of(("username", "anna"))), ("units", units), ("battles", Row.Of(("gloryMedals", 0))),
            ("strategies", Row.Each(Names.Strategies, _ => Row.Of(("strength", 500), ("valid", 1)))),
            ("buff", Row.Each(Names.Magics, _ => Row.Of(("valid", 1))))).ToXSONObject();
    }
}
