using System.Buffers.Binary;
using System.Collections.Concurrent;
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Runtime.Versioning;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>
/// 3,000 players at once in a world of 50,000 accounts. The server is a process of its own and has four cores. The players send heartbeats, search
/// for opponents, fight, and look at the rankings. Target: 95 of 100 replies come within 50 ms, and the server's memory stays below 1 GB. The
/// arguments are the number of minutes, and a folder that keeps the world for the next time. If "rush" is the first argument, everybody requests all
/// of the world's cities again and again. That is far more than the server can do, but it must go on answering as many requests as it can.
/// </summary>
static class FullHouse
{
    private const int Accounts = 50_000, Playing = 3_000, Cores = 4;
    private const double BetweenBeats = 33, BetweenDeeds = 60;

    private static readonly TimeSpan start = TimeSpan.FromSeconds(30), patience = TimeSpan.FromSeconds(RemoteDatabaseX.LongestExchange * Clock.FixedLength);
    private static readonly ConcurrentQueue<(string What, double Time)> replies = [], duringCopies = [];
    private static volatile bool measures, isCopied, ended;
    private static bool rushes;
    private static int failed, beaten;

    /// <summary>What went wrong, and how often.</summary>
    private static readonly ConcurrentDictionary<string, int> troubles = [];

    public static int Run(string[] args)
    {
        Log.Sink = static (_, _) => { };
        rushes = args is ["rush", ..];
        if (rushes) args = args[1..];
        var time = TimeSpan.FromMinutes(args.Length > 0 ? double.Parse(args[0]) : 1);
        using var temporary = new TemporaryFolder();
        var folder = args.Length > 1 ? args[1] : temporary.Path;
        var secret = Path.Combine(folder, "password");
        if (!File.Exists(secret)) File.WriteAllText(secret, Populate(folder));
        using var server = Start(folder, out var port);
        try
        {
            return Measure(server, folder, [.. Population.Ids(Playing).Select(id => new Guest(port, id, File.ReadAllText(secret)))], time);
        }
        finally
        {
            server.Kill();
        }
    }

    private static string Populate(string folder)
    {
        using var server = new TestServer(folder);
        var guest = server.Guest();
        var people = Population.Add(server, guest, Accounts).Take(Playing).ToList();
        var store = server.World.Store;
        // The accounts that play need all parts of a player's database, not only those that others see.
        foreach (var some in people.Chunk(500))
            server.World.Do(() =>
            {
                foreach (var part in DatabasePart.All)
                    if (store.Find(part.Name, guest.Uuid) is { } section)
                        foreach (var id in some)
                            if (store.Find(part.Name, id) is null) store.Keep(part.Name, id, section.Copy());
            });
        // When an opponent first looks at an account, the server stores what he sees. After weeks of play, that has happened to all accounts.
        foreach (var some in server.World.Do(() => store.Ids("account")).Chunk(1000))
            server.World.Do(() =>
            {
                foreach (var id in some) server.World.Players.Shown(id);
            });
        return guest.Password;
    }

    private static Process Start(string folder, out int port)
    {
        string[] arguments = [typeof(GameServer).Assembly.Location, "--data", folder, "--port", "0"];
        var begin = new ProcessStartInfo(SavingProcess.Dotnet, arguments) { RedirectStandardOutput = true };
        var server = OperatingSystem.IsLinux() || OperatingSystem.IsWindows() ? StartOnFewCores(begin) : Process.Start(begin);
        var told = server.StandardOutput.ReadLine();
        _ = server.StandardOutput.ReadToEndAsync();
        port = int.Parse(told.Split("port ")[1].Split('.')[0]);
        return server;
    }

    /// <summary>Starts the server on a few cores: a process inherits the cores of the process that starts it.</summary>
    [SupportedOSPlatform("linux"), SupportedOSPlatform("windows")]
    private static Process StartOnFewCores(ProcessStartInfo begin)
    {
        using var own = Process.GetCurrentProcess();
        var (all, few) = (own.ProcessorAffinity, (nint)(1 << Cores) - 1);
        own.ProcessorAffinity = few;
        var started = Process.Start(begin);
        // The players use the other cores, if there are any.
        own.ProcessorAffinity = (all & ~few) == 0 ? all : all & ~few;
        return started;
    }

    private static int Measure(Process server, string folder, Guest[] guests, TimeSpan time)
    {
        var playing = guests.Select(static guest => Task.Run(guest.Play)).ToArray();
        // The server makes its first copy of the world while the first players arrive.
        var copying = Stopwatch.StartNew();
        copying.Stop();
        using var watch = new Timer(_ =>
        {
            isCopied = File.Exists(Path.Combine(folder, "copies", "world.db.unfinished"));
            if (isCopied) copying.Start();
            else copying.Stop();
        }, null, 0, 100);
        Thread.Sleep(start);
        Console.WriteLine($"{Accounts} accounts, {Playing} players, {Cores} cores");
        Console.WriteLine("        memory  cores busy  world's file and its log  95% of the replies within");
        var (most, all) = (0L, new List<(string What, double Time)>());
        for (var since = Stopwatch.StartNew(); since.Elapsed < time;)
        {
            server.Refresh();
            var worked = server.TotalProcessorTime;
            measures = true;
            var part = TimeSpan.FromMinutes(1);
            if (time - since.Elapsed < part) part = time - since.Elapsed;
            var begun = Stopwatch.StartNew();
            Thread.Sleep(part);
            measures = false;
            server.Refresh();
            most = Math.Max(most, server.WorkingSet64);
            var sizes = new[] { "world.db", "world.db-wal" }.Select(file => new FileInfo(Path.Combine(folder, file)).Length >> 20).ToArray();
            List<(string What, double Time)> lately = [];
            while (replies.TryDequeue(out var reply)) lately.Add(reply);
            all.AddRange(lately);
            Console.WriteLine($"{since.Elapsed.TotalMinutes,3:0} min {server.WorkingSet64 >> 20,4} MB {(server.TotalProcessorTime - worked) / begun.Elapsed,11:0.00} {sizes[0],13} + {sizes[1],3} MB        {Within(lately, 95),6:0.0} ms: "
                + string.Join(", ", lately.GroupBy(static reply => reply.What[7..]).OrderBy(static kind => kind.Key).Select(static kind => $"{kind.Key} {Within(kind, 95):0}")));
        }
        ended = true;
        foreach (var kind in all.GroupBy(static reply => reply.What).OrderBy(static kind => kind.Key)) Tell(kind.Key, kind);
        var late = Tell("all", all);
        if (!duringCopies.IsEmpty) Tell($"{copying.Elapsed.TotalSeconds:0} s of copying", duringCopies);
        var battles = all.Count(static reply => reply.What == "ServiceBattle");
        foreach (var (trouble, times) in troubles.OrderByDescending(static trouble => trouble.Value)) Console.WriteLine($"{times,6} times {trouble}");
        Console.WriteLine($"{failed} requests failed, {beaten} of {battles} battles came too late: somebody else had attacked that opponent");
        return late <= 50 && most < 1 << 30 && failed == 0 && beaten * 100 <= battles ? 0 : 1;
    }

    private static void Note(string service, string what) => troubles.AddOrUpdate($"{service} {what}", 1, static (_, times) => times + 1);

    private static void Fail(string service, string why)
    {
        Interlocked.Increment(ref failed);
        Note(service, "failed: " + why);
    }

    private static double Tell(string what, IEnumerable<(string What, double Time)> some)
    {
        var late = Within(some, 95);
        Console.WriteLine($"{what,-20} {some.Count(),7} replies   median {Within(some, 50),6:0.0} ms   95% within {late,6:0.0}   99% within {Within(some, 99),6:0.0}   longest {Within(some, 100),6:0.0}");
        return late;
    }

    private static double Within(IEnumerable<(string What, double Time)> some, int percent)
    {
        var times = some.Select(static reply => reply.Time).Order().ToArray();
        return times.Length == 0 ? double.NaN : times[(times.Length - 1) * percent / 100];
    }

    /// <summary>A player who talks to the server as the game does: with numbered commands, and a connection for each of them.</summary>
    private sealed class Guest(int port, string id, string password)
    {
        private readonly Device device = new(port) { Uuid = id, Password = password };
        private readonly Random random = new(id.GetHashCode());
        /// <summary>About how many ships the player has: from 10 for a newcomer to 3,000 for somebody who has played for weeks.</summary>
        private readonly int army = (int)Math.Pow(10, 1 + 2.5 * new Random(id.GetHashCode()).NextDouble());
        private uint number;
        private readonly List<string> booked = [];
        private string offered = "";

        public async Task Play()
        {
            // The players don't all arrive at once.
            await Pause(start.TotalSeconds * 0.8 * random.NextDouble());
            device.ShakeHands();
            await Beat($"\"heartbeatInitSession\":\"{device.Session}\",");
            var (beat, deed) = (BetweenBeats * random.NextDouble(), BetweenDeeds * random.NextDouble());
            while (rushes && !ended) await Ask("ServiceGetCitiesData", "\"query\":{\"NearbyUCIDList\":[]}");
            while (!ended)
            {
                var wait = Math.Min(beat, deed);
                await Pause(wait);
                beat -= wait;
                deed -= wait;
                if (beat <= 0)
                {
                    await Beat("");
                    beat = BetweenBeats;
                }
                if (deed > 0) continue;
                await Fight();
                deed = BetweenDeeds * (0.5 + random.NextDouble());
                // Half a second after a deed, the game uploads what has changed.
                beat = Math.Min(beat, 0.5);
            }
        }

        private async Task Fight()
        {
            var found = await Ask("ServiceRandomMatch", $"\"winRate\":65,\"playerUnlockList\":[{offered}]");
            if (found?["oppPlayers"] is not { Count: > 1 } opponents) return;
            offered = string.Join(',', opponents.keys.SkipLast(1).Select(static id => $"\"{id}\""));
            await Pause(5 * random.NextDouble());
            var battle = await Ask("ServiceBattle", $"\"mode\":\"normal\",\"defenderID\":\"{opponents.keys[random.Next(opponents.Count - 1)]}\"");
            if (battle?["battleFinale"]?["urid"]?.str is { } report) booked.Add(report);
            if (random.Next(2) == 0) await Ask("ServiceGetRank", "");
        }

        /// <summary>Sends a heartbeat that reports what the game would report: a changed army, and the battles whose results the device has stored.</summary>
        private async Task Beat(string begins)
        {
            var keys = string.Concat(booked.Select(static report => $",\"{report}\":1"));
            booked.Clear();
            var reply = await Ask("ServiceHeartbeat", begins + $$$"""
                "sessionID":"{{{device.Session}}}","brotherhoodData":{},"gameSettingsVersion":999999999999,"playerData":{
                  "platform":"Android","maxPopulation":500,"currentPopulation":100,"timeSand":{"curPoints":{{{random.Next(999)}}},"maxPoints":1000,"newTime":0},
                  "money":{"curPoints":{{{random.Next(99999)}}},"maxPoints":100000,"doubleUntil":0},"material":{"curPoints":{{{random.Next(99999)}}},"maxPoints":100000,"doubleUntil":0},
                  "gem":{{{random.Next(99)}}},"clientVersion":"1","localUBID":"","matchBattleCount":{{{number}}},"militaryPower":1000,"clientMilitaryPower":true,"syncKeys":{"logIn":9999999999999{{{keys}}}},
                  "units":{"navy":{"own":{{{army * random.Next(80, 120) / 100}}},"unitPhase":1,"star":0,"atk":40,"health":120,"atkSpeed":100,"atkAccuracy":50,"price":50,"trainTime":30}},"withUnits":true}
                """);
            foreach (var attack in (reply?["playerUpdate"]?["newBattles"] ?? BSONObject.arr).list) booked.Add(attack["urid"].str);
        }

        /// <summary>Repeats a request until there is an answer, as the game does.</summary>
        private async Task<BSONObject> Ask(string service, string fields)
        {
            var request = new BSONObject($"{{{fields}}}");
            request = (request.IsNull ? BSONObject.obj : request).With(("serviceClass", service), ("uuid", device.Uuid), ("password", device.Password));
            var frame = Frame.Join(Row.Of(("c", "bluebird"), ("i", device.Session), ("v", "1")), Frame.Seal(request, device.Key, ++number));
            var begun = Stopwatch.GetTimestamp();
            for (var isIntroduced = false; !ended;)
                try
                {
                    var (naked, secret) = Frame.Split(await Exchange(frame));
                    if (naked["c"].str == "error" && !isIntroduced)
                    {
                        Note(service, "sent again because the server had forgotten the session");
                        isIntroduced = true;
                        device.BringKey();
                        continue;
                    }
                    var reached = (service, Stopwatch.GetElapsedTime(begun).TotalMilliseconds);
                    if (measures) replies.Enqueue(reached);
                    if (measures && isCopied) duringCopies.Enqueue(reached);
                    var reply = naked["c"].str == "error" ? naked : Frame.Open(secret, device.Key);
                    if (reply["request"]?.str == "success" || reply.HasField("needResync")) return reply;
                    var reason = reply["failReason"]?.str ?? "not understood";
                    if (service == "ServiceBattle" && reason == "verificationFailed") Interlocked.Increment(ref beaten);
                    else Fail(service, reason);
                    return null;
                }
                catch (OperationCanceledException)
                {
                    Note(service, "sent again because the answer took too long");
                }
                catch (Exception failure) when (failure is IOException or SocketException)
                {
                    Note(service, "sent again: " + failure.Message);
                    await Pause(3);
                }
                catch (Exception failure)
                {
                    Fail(service, failure.Message);
                    return null;
                }
            return null;
        }

        private async Task<byte[]> Exchange(byte[] frame)
        {
            using var late = new CancellationTokenSource(patience);
            using var client = new TcpClient();
            await client.ConnectAsync(IPAddress.Loopback, port, late.Token);
            var stream = client.GetStream();
            await stream.WriteAsync(frame, late.Token);
            var head = new byte[4];
            await stream.ReadExactlyAsync(head, late.Token);
            var body = new byte[BinaryPrimitives.ReadInt32BigEndian(head)];
            await stream.ReadExactlyAsync(body, late.Token);
            return body;
        }

        private static Task Pause(double seconds) => Task.Delay(TimeSpan.FromSeconds(Math.Max(0, seconds)));
    }
}
