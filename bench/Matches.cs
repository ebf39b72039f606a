/*
 * Simulates half-hour matches on a test server whose clock is moved by hand, and prints statistics
 * for each kind of player. Run spreads the matches over up to four workers and sums up the results
 * that Play returns. Play lets one guest join, then steps through the match 5 seconds at a time:
 * it fetches the map, notes whether anybody marches, and lets the player act on that map. After
 * the end, it reads rank, rewards and returned soldiers from the player's messages. The exit code
 * is 0 only if every pause between marches stayed under a minute.
 */
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>
/// Plays matches on the real-time map against the computer players, with five kinds of players: one joins and does nothing, one takes a city and
/// stays there, one plays sensibly, one takes as many cities as he can and leaves a few soldiers in each, and one brings another army of the same
/// size after 6, 12 and 18 minutes. Prints how often each kind wins, what a match earns and costs, and the longest time without a march.
/// </summary>
static class Matches
{
    private const long Second = 1000, Minute = 60 * Second;
    private const int Players = 24;

    /// <summary>
    /// Run matches these names with the arguments, and Play compares them as text to choose what
    /// the player does, so a name must be changed in all these places.
    /// </summary>
    private static readonly string[] ways = ["absent", "still", "sensible", "bold", "rich"];

    /// <summary>
    /// Lost is a share of the first army (0.75 if 250 of 1000 soldiers come home), Quiet is in
    /// milliseconds, and Best is the highest score of any other owner of cities.
    /// </summary>
    private sealed record Result(int Place, long Gems, long Goods, double Lost, long Quiet, long Points, long Best);

    /// <summary>Plays the matches. Fails if there was a whole minute in which nobody marched.</summary>
    /// <param name="args">The number of matches for each kind of player (200 if missing), then the kinds to play (all if missing).</param>
    public static int Run(string[] args)
    {
        Log.Sink = static (_, _) => { };
        var count = args.Length > 0 && int.TryParse(args[0], out var number) ? number : 200;
        var fits = true;
        Console.WriteLine($"{count} matches for each kind of player, with barracks of levels 3 to 18.");
        foreach (var way in ways.Where(way => args.Length < 2 || args.Contains(way)))
        {
            var results = new Result[count];
            // Each part has a server of its own because Play moves the server's clock. Part 1
            // plays matches 1, 5, 9 and so on, so no two parts write the same result and no lock
            // is needed.
            Parallel.For(0, Math.Min(4, count), new ParallelOptions { MaxDegreeOfParallelism = 4 }, part =>
            {
                using var server = new TestServer(now: 1_900_000_000_000);
                // Levels go round in 3, 6, 9, 12, 15, 18: match 7 gets 3 + 1 * 3 = 6. The match
                // number is also the seed, so each kind of player gets the same levels and seeds.
                for (var match = part; match < count; match += 4) results[match] = Play(server, way, 3 + match % 6 * 3, new Random(match));
            });
            var places = results.Select(static result => result.Place).Order().ToList();
            Console.WriteLine($"{way,-9} won {Share(results, static result => result.Place == 1)}  first three {Share(results, static result => result.Place <= 3)}  last third {Share(results, static result => result.Place > Players * 2 / 3)}"
                + $"  median place {places[count / 2],2}  gems {results.Average(static result => result.Gems):0.0}  goods {results.Average(static result => result.Goods):0}"
                + $"  soldiers lost {results.Average(static result => result.Lost):0%}  points {results.Average(static result => result.Points):0.0}, the best other {results.Average(static result => result.Best):0.0}  longest without a march {results.Max(static result => result.Quiet) / Second} s");
            fits &= results.Max(static result => result.Quiet) < Minute;
            // Finds a result's barracks level from its index, with the same formula that chose it
            // above. Both must change together.
            if (way is "sensible" or "bold" or "rich")
                foreach (var level in results.Index().GroupBy(static result => 3 + result.Index % 6 * 3)) Console.WriteLine($"   barracks {level.Key,2}: won {Share([.. level.Select(static result => result.Item)], static result => result.Place == 1)}");
        }
        return fits ? 0 : 1;

        static string Share(Result[] results, Func<Result, bool> of) => $"{(double)results.Count(of) / results.Length,4:0%}";
    }

    private static Result Play(TestServer server, string way, int barrack, Random random)
    {
        var player = server.Guest();
        var units = Troops.Make(barrack, (long)(GameTables.Places(barrack) * 0.6));
        var all = Names.Units.Sum(type => units[type]["own"].n);
        player.Beat($"\"units\":{units.Print()},\"buildings\":{{\"barrackLv\":{barrack},\"palaceLv\":{(barrack + 1) / 2}}}");
        using var link = new ArenaLink(server, player);
        // The server's answer names the match that the player really got. All later requests use
        // that id.
        var id = Ask("joinArena", "match-1")["activeArenaData"]["ctl"]["uaid"].str;
        BSONObject map = null;
        var rally = new[] { "rallywest", "rallysouth", "rallyeast" }[random.Next(3)];
        if (way != "absent") Land();
        var (moves, quiet, lastMarch) = (0, 0L, server.Now.Value);
        // The last map is fetched at 29:50 and the loop leaves the clock at 29:55. The 10 seconds
        // added after it lead past the half hour.
        for (var time = 0L; time < 30 * Minute - 5 * Second; time += 5 * Second)
        {
            map = Ask("getRTSArenaStandardData", id)["activeArenaData"];
            // Counts the player's own marches as well as those of the others.
            var isMarching = map["cities"].list.Concat(map["player"]["cities"].list).Any(static city => city["marchData"].Count > 0);
            if (isMarching) lastMarch = server.Now.Value;
            quiet = Math.Max(quiet, server.Now.Value - lastMarch);
            // The still player tries every 5 seconds until one march is accepted, then stops. The
            // three active kinds try every 10 seconds, whether or not the last try succeeded.
            if (way is "sensible" or "bold" or "rich" && time % (10 * Second) == 0 || way == "still" && moves == 0) moves += Move() ? 1 : 0;
            if (way == "rich" && time > 0 && time <= 18 * Minute && time % (6 * Minute) == 0) Land();
            server.Now += 5 * Second;
        }
        // Adds up the cities on the last map by owner. The player starts with 0, so that he has an
        // entry even if he holds nothing.
        var points = new Dictionary<string, long> { [player.Uuid] = 0 };
        foreach (var city in map["cities"].list)
            if (city["ownerInfo"]["uuid"]?.str is { } owner) points[owner] = points.GetValueOrDefault(owner) + city["points"].n;
        server.Now += 10 * Second;
        var mail = player.Beat("\"gem\":1")["playerUpdate"]["messages"].list;
        // Returning soldiers come as negative reductions, so an "own" of -300 adds 300 to those
        // who are home.
        var home = mail.Sum(static message => message["reduceData"]?["units"] is { } back ? back.list.Sum(static unit => -unit["own"].n) : 0);
        var ended = mail.First(static message => message["msgType"]?.str == "RoundEnded");
        var goods = mail.Where(static message => message.HasField("hide") && message.HasField("rewards")).Sum(static message => message["rewards"].list.Sum(static amount => amount.n));
        return new(int.Parse(ended["rank"].str), ended["rewards"]?["gem"]?.n ?? 0, goods, way == "absent" ? 0 : 1 - (double)home / all, quiet, points[player.Uuid], points.Where(one => one.Key != player.Uuid).Max(static one => one.Value));

        // Gives the player the starting army, reports it as taken from his stock, and sends all of
        // it from the camp to his rally point. Each landing has a new syncKey, as the rich player
        // lands four times.
        void Land()
        {
            server.Arm(player, $"\"units\":{units.Print()}");
            player.Ask("ServiceUploadSyncData", $"\"syncKey\":\"{Guid.NewGuid()}\",\"reduceData\":{{\"units\":{units.Print()}}}");
            March("camp", rally, units, 1);
        }

        BSONObject Ask(string command, string uaid) => player.Ask("ServiceRTSOperation", $"\"cmd\":\"{command}\",\"uaid\":\"{uaid}\"");

        // The player spreads his army over valuable cities, and sends soldiers only from places that hold a good part of it. He attacks only where the game
        // calls his soldiers clearly stronger. The bold player first takes the nearest cities that have no owner.
        bool Move()
        {
            var (cities, own) = (map["cities"], map["player"]["cities"]);
            var army = own.list.Sum(static city => Size(city["deployData"]) + city["marchData"].list.Sum(Size));
            // Places that already have a march of his are no targets, so he doesn't send a second
            // army there.
            var heading = own.keys.Where(place => own[place]["marchData"].Count > 0).ToHashSet();
            // Tries the largest garrison first, and leaves out places where a battle is going on.
            foreach (var post in own.keys.Where(place => cities[place]["battleKeys"].Count == 0).OrderByDescending(place => Size(own[place]["deployData"])))
            {
                var (here, isRally, isBold) = (Size(own[post]["deployData"]), post.Contains("rally"), way == "bold");
                // A rally point may always send its soldiers. With an army of 1000, a city needs
                // 300 of them before it sends any, or 80 if the player is bold.
                if (here == 0 || !isRally && here < army * (isBold ? 0.08 : 0.3)) continue;
                // Stays null for all but the bold player, because the condition then fails for
                // each city.
                var free = cities.keys.Where(place => isBold && !place.Contains("rally") && !heading.Contains(place) && cities[place]["ownerInfo"].Count == 0).MinBy(place => Way(post, place));
                if (free is not null) return March(post, free, own[post]["deployData"]["units"], 0.01)["request"].str == "success";
                // Only a rally point can get here with less than 30% of the army, unless the
                // player is bold. It sends everything; larger garrisons keep half.
                var share = isBold ? 0.95 : here < army * 0.3 ? 1 : 0.5;
                var worth = (long)(share * own[post]["deployData"]["units"].list.Sum(static unit => unit["own"].n * SoldierPrice.Of((int)unit["atk"].n, (int)unit["health"].n)));
                // Weighs points against the way: 9 points at 60 seconds give 10 / 120 = 0.083 and
                // beat 3 points next door with 4 / 60 = 0.067. The added 1 lets nearness decide
                // between cities without points.
                var target = cities.keys.Where(place => !place.Contains("rally") && !heading.Contains(place) && cities[place]["ownerInfo"]["uuid"]?.str != player.Uuid
                        && cities[place]["battleKeys"].Count == 0 && Defence.Compare(worth, (int)cities[place]["deployTotal"].n, map["ctl"]["strongest"].n) > 0)
                    .MaxBy(place => (1 + cities[place]["points"].n) / (60 + Way(post, place)));
                if (target is not null) return March(post, target, own[post]["deployData"]["units"], share)["request"].str == "success";
            }
            return false;
        }

        // Rounds each kind of unit up, so that 1% of 250 soldiers sends 3 and a small group still
        // sends one. An army without "unitType" is keyed by the type itself, so the key takes its
        // place.
        BSONObject March(string source, string target, BSONObject army, double share) => player.Ask("ServiceRTSOperation",
            $"\"cmd\":\"rtsDeploy\",\"marchData\":{{\"uaid\":\"{id}\",\"sourceCity\":\"{source}\",\"targetCity\":\"{target}\",\"ucid\":\"normal\",\"units\":{{"
            + string.Join(',', army.keys.Select(unit => $"\"{unit}\":{{\"unitType\":\"{army[unit]["unitType"]?.str ?? unit}\",\"own\":{(long)Math.Ceiling(army[unit]["own"].n * share)}}}")) + "}}");
    }

    /// <summary>
    /// An army without "units", such as the empty data of a place with no march, counts as 0.
    /// </summary>
    private static long Size(BSONObject army) => army["units"]?.list.Sum(static unit => unit["own"].n) ?? 0;

    /// <summary>How long a march takes, in seconds.</summary>
    private static double Way(string from, string to)
    {
        var places = Tables.Of("gameSettings")["RTSLocations"];
        return Math.Sqrt(Math.Pow(places[from]["x"].n - places[to]["x"].n, 2) + Math.Pow(places[from]["y"].n - places[to]["y"].n, 2)) / 12;
    }
}
