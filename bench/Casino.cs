using System.Globalization;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>
/// Places many bets of each kind at each level, and measures how much of the stakes comes back. On average, a bet that is paid in gold must bring
/// back less than it costs, even if the player sells all scrolls and items that he wins.
/// </summary>
static class Casino
{
    private static readonly string[] resources = ["money", "material", "civilizationRes", "timeSand"];

    /// <summary>
    /// The arguments are the number of bets of each kind at each level (100,000 if it is left out), and "mastered". With "mastered", the player has
    /// mastered all his scrolls, so he can also win scrolls for soldiers that he doesn't have yet.
    /// </summary>
    public static int Run(string[] args)
    {
        var count = args.Select(static arg => int.TryParse(arg, out var number) ? number : 0).FirstOrDefault(static number => number > 0, 100_000);
        Log.Sink = static (_, _) => { };
        using var client = TestClient.InCity("en");
        var game = client.Game;
        client.Until(() => game.itemCacheBuilt, 60);
        (game.r, game.miss) = (new NoLink { i = game }, new NoMission());
        var player = game.d.db["playerInfo"];
        var pays = true;
        Console.WriteLine($"{count:#,0} bets each. After the stake, each line shows what one bet brings on average: gold and material (in percent of the stake if that is gold), civilization points, time sand, scrolls and items, and what those sell for.");
        for (var level = 1; level <= 10; level++)
        {
            // The level of the stakes depends on the barracks. These are the highest barracks for this level.
            game.d.db["buildings"].Set(("barrackLv", level == 10 ? 22 : level * 2 + 1), ("palaceLv", 10));
            foreach (var scroll in game.d.db["scrolls"].list.Concat(game.d.db["compoundScrolls"].list).Where(static scroll => scroll.HasField("power"))) scroll.SetField("power", args.Contains("mastered") ? 100 : 0);
            foreach (var soldier in game.d.db["Units"].list.Take(game.d.db.Int("buildings", "barrackLv")))
                game.d.db["units"][soldier.Text("unitType")].SetField("unitPhase", soldier.Int("unitPhase"));
            game.buildScrollItemCacheThread();
            foreach (var (name, place) in new (string, Func<BtnBet, XSONObject>)[]
                     { ("gold once", bet => bet.goldBetOnce()), ("gold ten", bet => bet.goldBetTenTimes()), ("gems once", bet => bet.gemBetOnce()), ("gems ten", bet => bet.gemBetTenTimes()), ("free", bet => bet.vipBet()) })
            {
                var bet = client.Find("casinoUI/goldOnceBtn").Get<BtnBet>();
                foreach (var pool in game.d.db["bet"].list) pool.Set(("inputSum", 0), ("outputSum", 0));
                var (won, things, sold) = (new long[resources.Length], 0L, 0L);
                for (var at = 0; at < count; at++)
                {
                    player["money"].SetField("curPoints", 10_000_000);
                    player.SetField("gem", 10_000);
                    player["vip"].SetField("vipBetLeft", 2);
                    player["dailyResourceControl"].SetField("timeSandLoot", 0);
                    foreach (var prize in place(bet).list)
                        if (Array.IndexOf(resources, prize.Text("type")) is >= 0 and var kind) won[kind] += prize.Long("amount");
                        else
                        {
                            things++;
                            sold += new SaleTerms(game, prize.Text("type"), prize.Text("index"), 1).price;
                        }
                    game.d.db["bet"].RemoveField("prizes");
                    game.ramSynckeys.Clear();
                }
                var price = name switch { "gold once" => bet.goldOnce, "gold ten" => bet.goldTenTimes, "gems once" => bet.gemOnce, "gems ten" => bet.gemTenTimes, _ => 0 };
                var share = name.StartsWith("gold", StringComparison.Ordinal) ? $"{100.0 * won[0] / count / price,5:0.0}% +{100.0 * won[1] / count / price,5:0.0}%" : $"{won[0] / count,6} +{won[1] / count,6}";
                pays &= !name.StartsWith("gold", StringComparison.Ordinal) || won[0] + won[1] + sold < price * count;
                Console.WriteLine($"level {level,2}  {name,-9}  {price,7:#,0}  {share}  {(double)won[2] / count,8:0.0}  {(double)won[3] / count,8:0.0}  {(double)things / count,5:0.00}  {sold / count,7:#,0}");
            }
        }
        return pays ? 0 : 1;
    }

    /// <summary>A link that doesn't report the bets to a server.</summary>
    private sealed class NoLink : RemoteDatabaseX
    {
        public override void uploadSyncData(BSONObject par) { }
    }

    private sealed class NoMission : Mission
    {
        public override void bet(string mode, int count) { }
    }
}
