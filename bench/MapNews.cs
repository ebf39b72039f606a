using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>
/// 30 players watch one real-time match, each over a link of his own, and 24 of them send soldiers around. Target: for all 30 together, the server
/// needs less than 2 ms and sends less than 100 KB each second. Also prints how long the server takes to catch up on the world's war after half a day
/// in which nobody looked.
/// </summary>
static class MapNews
{
    private const int Players = 30, Seats = 24, Seconds = 1700;

    public static int Run()
    {
        Log.Sink = static (_, _) => { };
        using var server = new TestServer(now: 1_900_000_000_000);
        var players = Enumerable.Range(0, Players).Select(_ => server.Guest()).ToList();
        const string id = "match-1";
        foreach (var player in players.Take(Seats))
        {
            player.Beat("\"units\":{\"navy\":{\"own\":500,\"unitPhase\":1,\"atk\":50,\"health\":138,\"atkSpeed\":100,\"atkAccuracy\":50}}");
            player.Ask("ServiceRTSOperation", $"\"cmd\":\"joinArena\",\"uaid\":\"{id}\"");
            player.Ask("ServiceUploadSyncData", "\"syncKey\":\"k\",\"reduceData\":{\"units\":{\"navy\":{\"own\":500}}}");
            March(player, "camp", "rallywest");
        }
        var links = players.ConvertAll(player => new ArenaLink(server, player));
        foreach (var link in links) link.Fetch(id);
        var (times, before, random) = (new List<double>(), links.Sum(static link => link.Bytes), new Random(1));
        for (var second = 0; second < Seconds; second++)
        {
            // Each second, one of the players sends an army.
            var at = random.Next(Seats);
            var held = links[at].Map["player"]["cities"] is var own ? own.keys.Where(place => own[place]["deployData"].Count > 0).ToList() : [];
            if (held.Count > 0) March(players[at], held[random.Next(held.Count)], links[at].Map["cities"].keys[random.Next(33)]);
            var start = ThreadTime.Now;
            server.Now += 1000;
            times.Add(ThreadTime.Now - start);
            if (second % 10 == 0) links.ForEach(static link => link.Hear());
        }
        links.ForEach(static link => link.Hear());
        var bytes = (links.Sum(static link => link.Bytes) - before) / 1000.0 / Seconds;
        times.Sort();
        Console.WriteLine($"{Players} players: {times.Average():0.00} ms a second (half of them below {times[Seconds / 2]:0.00}, most below {times[Seconds * 99 / 100]:0.00}), {bytes:0.0} KB");

        server.World.Do(() => server.World.Players.Find(players[0].Uuid).Honor = 100);
        players[0].Ask("ServiceRTSOperation", "\"cmd\":\"joinArena\",\"uaid\":\"World-1\"");
        links[0].Fetch("World-1");
        var made = new List<double>();
        for (var day = 0; day < 5; day++)
        {
            var start = ThreadTime.Now;
            server.Now += 12 * 3_600_000;
            made.Add(ThreadTime.Now - start);
        }
        links.ForEach(static link => link.Dispose());
        Console.WriteLine($"Half a day of the world's war in which nobody looked: {string.Join(", ", made.Select(static time => $"{time:0}"))} ms");
        return times.Average() < 2 && bytes < 100 ? 0 : 1;

        static void March(Device player, string source, string target) => player.Ask("ServiceRTSOperation",
            $"\"cmd\":\"rtsDeploy\",\"marchData\":{{\"uaid\":\"{id}\",\"sourceCity\":\"{source}\",\"targetCity\":\"{target}\",\"units\":{{\"Galley\":{{\"unitType\":\"navy\",\"own\":{(source == "camp" ? 500 : 60)}}}}}}}");
    }
}
