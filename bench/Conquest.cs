using System.Diagnostics;
using System.Globalization;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>
/// Plays the war over the world's cities for thirty days, or for the given number of days. Three times a day, a player attacks cities near him that
/// are open to attack and weaker than his army, which grows as fast as a typical newcomer's. Prints what he holds and earns, how many cities the
/// nations hold, and how long the server takes to list all cities.
/// </summary>
internal static class Conquest
{
    private const long Minute = 60_000, Day = 24 * 60 * Minute;
    private const int AttacksAtOnce = 5;

    /// <summary>How much the player's army is worth, in thousands, after a number of days.</summary>
    private static readonly (double Day, double Worth)[] growth = [(0, 200), (1, 600), (7, 4500), (14, 7000), (30, 31_000)];

    public static int Run(string[] args)
    {
        var days = args.Length > 0 ? int.Parse(args[0], CultureInfo.InvariantCulture) : 30;
        using var server = new TestServer(now: 1_900_000_000_000);
        var player = server.Guest();
        player.Found("Oak");
        var start = server.Now!.Value;
        Console.WriteLine("day  army  towns great (stars)  attacks   lost  money+material    sand  capitals  free towns  largest nation      list  again");
        var random = new Random(3);
        var (beats, attacks, lost, earned, sand, first) = (0, 0, 0L, 0L, 0L, new long[6]);
        for (var visit = 0; visit <= 3 * days; visit++)
        {
            server.Now = start + visit * Day / 3 + (visit > 0 ? random.NextInt64(5 * 60 * Minute) : 0);
            var day = visit / 3.0;
            var (look, again) = (Look(), Look());
            var (worth, attacked) = (Worth(day), new List<string>());
            var palace = Math.Clamp(3 + (int)(day / 4), 3, 10);
            var room = GameTables.Sections["Buildings"]["Palace"]["lv" + palace]["maxTimeSand"].n;
            for (var attack = 0; attack < AttacksAtOnce; attack++)
            {
                var army = Troops.Make(Math.Clamp(3 + (int)(day / 2), 3, 19), 1000);
                var soldiers = worth / Math.Max(1, Troops.Value(army) / 1000.0);
                foreach (var type in Names.Units) army[type].SetField("own", (long)(army[type]["own"].n * soldiers / 1000));
                var value = Troops.Value(army);
                player.Beat($"\"buildings\":{{\"palaceLv\":{palace}}},\"units\":{army}");
                if (Target(server, player.Uuid, value, attacked) is not { } target) break;
                player.Ask("ServiceUploadSyncData", $"\"syncKey\":\"{Guid.NewGuid()}\",\"reduceData\":{{\"tsCost\":{room},\"units\":{army}}}");
                if (Ask("ServiceUploadCityBattleDetails3", $"\"ucid\":\"{target.Id}\",\"type\":\"player\",\"deployMulti\":0,\"units\":{army}")["request"].str != "success") throw new InvalidOperationException("The server refused an army");
                sand -= (long)(Distance(target) * GameSettings.All["wwTSRatio"].n / 100 * Math.Max(1, (double)room / GameSettings.All["priceStores"]["timeSand"].n));
                attacks++;
                if (2.5 * Garrisons.Value(target.Stars) < value) attacked.Add(target.Id);
                server.Now += Minute;
                lost += value - Mail(army);
            }
            server.Now += 2 * 60 * Minute;
            Mail(null);
            var held = server.World.Do(() => server.World.CityIndex.CitiesOf(player.Uuid)).ConvertAll(id => CityPlace.All[id]);
            foreach (var city in held) if (first[city.IsGreat ? city.Stars : 0] == 0) first[city.IsGreat ? city.Stars : 0] = server.Now.Value - start;
            if (visit % 3 != 0 && visit > 3) continue;
            var nations = server.World.Do(() => CityPlace.All.Keys.Select(server.World.CityIndex.NationOf).OfType<string>().CountBy(nation => nation).OrderByDescending(nation => nation.Value).ToList());
            Console.WriteLine($"{day,4:0.0} {worth / 1000,5:0.0} {held.Count(city => !city.IsGreat),5} {held.Count(city => city.IsGreat),5} ({held.Where(city => city.IsGreat).Select(city => city.Stars).DefaultIfEmpty().Max()})"
                + $" {attacks,13} {lost / 1000,6}k {earned / 1000,10}k {sand,10} {server.World.Do(server.World.CityIndex.ForeignCapitals),8} {CityPlace.All.Count - nations.Sum(nation => nation.Value),10} {nations[0].Key + " " + nations[0].Value,16} {look,8:0} ms {again,3:0} ms");
        }
        Console.WriteLine("Hours until the first city of each kind: town " + Hours(first[0]) + string.Concat(Enumerable.Range(1, 5).Select(stars => $", {stars} stars {Hours(first[stars])}")));
        return 0;

        // Requests all cities, and returns how many milliseconds of processor time that took. The reply isn't parsed: only the server's work should count.
        double Look()
        {
            var before = Process.GetCurrentProcess().TotalProcessorTime;
            player.Exchange(player.Request("ServiceGetCitiesData", "\"query\":{\"NearbyUCIDList\":[]}"));
            return (Process.GetCurrentProcess().TotalProcessorTime - before).TotalMilliseconds;
        }

        BSONObject Ask(string service, string fields) => player.Ask(service, fields);

        // Adds up what has come by mail, and returns how much the soldiers who came home are worth.
        long Mail(BSONObject army)
        {
            var (home, messages) = (0L, player.Beat($"\"gem\":{++beats}")["playerUpdate"]["messages"]);
            if (messages is null) return 0;
            foreach (var message in messages.list)
            {
                if (message["rewards"] is { } rewards)
                {
                    earned += (rewards["money"]?.n ?? 0) + (rewards["material"]?.n ?? 0);
                    sand += rewards["timeSand"]?.n ?? 0;
                }
                if (message["reduceData"]?["units"] is { } units && army is not null) home += units.keys.Sum(type => -units[type]["own"].n * army[type]["price"].n);
            }
            if (messages.Count > 0) player.Ask("ServiceConfirmMessage", $"\"confirmedMessages\":[{string.Join(',', messages.list.Select(message => $"\"{message["umid"].str}\""))}]");
            return home;
        }

        static string Hours(long time) => time == 0 ? "-" : (time / 3_600_000).ToString(CultureInfo.InvariantCulture);
    }

    private static double Worth(double day)
    {
        for (var at = 1; at < growth.Length; at++)
            if (day <= growth[at].Day)
                return 1000 * double.Lerp(growth[at - 1].Worth, growth[at].Worth, (day - growth[at - 1].Day) / (growth[at].Day - growth[at - 1].Day));
        return 1000 * growth[^1].Worth;
    }

    /// <summary>
    /// The next city to attack. Of the open cities nearby that are clearly weaker than the player's army, this is the one with the most stars.
    /// Null if there is no such city.
    /// </summary>
    private static CityPlace Target(TestServer server, string player, long value, List<string> attacked) => server.World.Do(() =>
    {
        var own = server.World.CityIndex.CitiesOf(player).ToHashSet();
        return CityPlace.All.Values.OrderBy(Distance).Take(100).Where(city => city.IsOpen(server.World.Now) && !own.Contains(city.Id) && !attacked.Contains(city.Id) && Garrisons.Value(city.Stars) < 0.8 * value)
            .OrderByDescending(city => city.Stars).FirstOrDefault();
    });

    /// <summary>A city's distance from Paris, the capital of the player's nation, in kilometers.</summary>
    private static long Distance(CityPlace city)
    {
        var (place, home) = (GeographyTables.Cities[city.Id], GeographyTables.Capital("FR"));
        var (north, east) = ((place["la"].n - home["la"].n) * 1.11, (place["lo"].n - home["lo"].n) * 0.73);
        return (long)Math.Sqrt(north * north + east * east);
    }
}
