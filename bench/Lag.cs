using System.Diagnostics;
using System.Globalization;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;

namespace Quorvel.Bench;

/// <summary>
/// Three real clients play one match, each in a process of its own and in real time. The first is the witness, and is connected directly. The second
/// has a good connection, and the third has a slow one with a round trip of 800 ms. Again and again, one or both of these two connections are cut for
/// twenty seconds. Target: at most twenty seconds after the connection is back, the client's map is as new as the witness's. From then on, it shows
/// each change at most two seconds after the witness.
/// </summary>
static class Lag
{
    private const int CutSeconds = 20;
    private const double LongestCatchUp = 20, LongestLag = 2;

    public static int Run(string[] args)
    {
        if (args is ["play", var folder, var port]) Play(folder, port);
        var cuts = args.Length > 0 ? int.Parse(args[0], CultureInfo.InvariantCulture) : 6;
        using var files = new Tests.TemporaryFolder();
        using var server = new GameServer(new ServerSettings { Folder = Path.Combine(files.Path, "world"), ReadyCities = true });
        var (near, far) = (new SlowLine(server, 0), new SlowLine(server, 400));
        using var witness = new Watcher(files.Path, "witness", server.Addresses.Game);
        using var quick = new Watcher(files.Path, "good connection", near.Port);
        using var slow = new Watcher(files.Path, "800 ms", far.Port);
        Watcher[] all = [witness, quick, slow];
        foreach (var watcher in all) watcher.Until("city");
        foreach (var watcher in all)
        {
            watcher.Tell("join");
            watcher.Until("map");
        }
        Thread.Sleep(5000);
        for (var cut = 0; cut < cuts; cut++)
        {
            // Two cuts hit both connections, the next two only the slow one, and the next two only the good one. The first cut of each pair ends the
            // connection, and the second only stops what is sent over it.
            var breaks = cut % 2 == 0;
            var hit = (cut / 2 % 3) switch { 0 => [(near, quick), (far, slow)], 1 => [(far, slow)], _ => new[] { (near, quick) } };
            foreach (var (line, watcher) in hit)
            {
                watcher.Cuts.Add((DateTime.UtcNow, DateTime.MaxValue, breaks));
                line.Cut(breaks);
            }
            Thread.Sleep(CutSeconds * 1000);
            foreach (var (line, watcher) in hit)
            {
                line.Mend();
                watcher.Cuts[^1] = watcher.Cuts[^1] with { End = DateTime.UtcNow };
            }
            Thread.Sleep(40_000);
        }
        // In the end, all three clients must show the same map.
        var (texts, isSame) = (new string[3], false);
        for (var times = 0; times < 30 && !isSame; times++)
        {
            Thread.Sleep(1000);
            foreach (var watcher in all) watcher.Tell("state");
            texts = [.. all.Select(watcher => watcher.Until("state"))];
            isSame = texts.Distinct().Count() == 1;
        }
        var isKept = isSame;
        Console.WriteLine($"{witness.Shown.Count} changes in {(witness.Shown[^1].At - witness.Shown[0].At).TotalSeconds:0} s. In the end all three show {(isSame ? "the same" : "different maps: " + string.Join(" | ", texts.Select(text => text.Split(' ')[0])))}");
        foreach (var watcher in all.Skip(1)) isKept &= watcher.Report(witness);
        return isKept ? 0 : 1;
    }

    /// <summary>Runs one of the clients. It reads commands from its standard input, and prints each version of the map that it shows.</summary>
    private static void Play(string folder, string port)
    {
        var running = new RunningGame(Path.Combine(folder, "player"), "127.0.0.1:" + port);
        var (wishes, told, last) = (new System.Collections.Concurrent.ConcurrentQueue<string>(), -1L, DateTime.UtcNow);
        var reader = new Thread(() =>
        {
            while (Console.ReadLine() is { } line) wishes.Enqueue(line);
            Environment.Exit(0);
        });
        reader.IsBackground = true;
        reader.Start();
        running.Until(() => running.Game is { enableFinished: true, dbExistChecked: true });
        running.Game.autoRegister();
        running.Until(() => running.Game.u.initFinished && running.Game.u.sceneLoaded);
        Say("city");
        running.Until(() => false, () =>
        {
            var game = running.Game;
            // A busy machine may stop the client for a moment, which looks like a slow connection. So the report mentions such pauses.
            if (DateTime.UtcNow - last > TimeSpan.FromSeconds(0.5)) Say("stood still");
            last = DateTime.UtcNow;
            if (game.activeArena is { } arena && game.u.RTSUI.Active && arena.Long("ctl", "version") is var version && version != told)
            {
                if (told < 0) Say("map");
                Say($"version {told = version}");
            }
            if (!wishes.TryPeek(out var wish)) return;
            if (wish == "state") Say($"state {told} {Sorted(game.activeArena["cities"].ToBSONObject())}");
            else if (!game.initRTSDataReceieved)
            {
                game.getRTSInitData();
                return;
            }
            else game.joinArena(game.u.ctlRTSEntranceUI.arenaList.list.First(open => open.Text("arenaType") == "Match").Text("uaid"), "Match");
            wishes.TryDequeue(out _);
        });

        static void Say(string line)
        {
            Console.WriteLine(line);
            Console.Out.Flush();
        }
    }

    /// <summary>The tree as text. Its fields are sorted by name, because their order depends on whether they came one after another or all at once.</summary>
    private static string Sorted(BSONObject tree) =>
        tree.IsObject ? "{" + string.Join(',', tree.keys.Order(StringComparer.Ordinal).Select(name => name + ":" + Sorted(tree[name]))) + "}" : tree.Print();

    /// <summary>Starts one of the clients in a process of its own, and collects what the client prints.</summary>
    private sealed class Watcher : IDisposable
    {
        private readonly string name;
        private readonly Process process;
        private readonly System.Collections.Concurrent.BlockingCollection<string> lines = [];

        public Watcher(string folder, string name, int port)
        {
            this.name = name;
            process = Process.Start(new ProcessStartInfo(Environment.ProcessPath, ["lag", "play", Path.Combine(folder, name), port.ToString(CultureInfo.InvariantCulture)]) { RedirectStandardInput = true, RedirectStandardOutput = true });
            process.OutputDataReceived += (_, told) =>
            {
                if (told.Data?.StartsWith("version ", StringComparison.Ordinal) == true)
                    lock (Shown) Shown.Add((DateTime.UtcNow, long.Parse(told.Data[8..], CultureInfo.InvariantCulture)));
                else if (told.Data == "stood still")
                    lock (Stalls) Stalls.Add(DateTime.UtcNow);
                else if (told.Data is not null) lines.Add(told.Data);
            };
            process.BeginOutputReadLine();
        }

        public List<(DateTime At, long Version)> Shown { get; } = [];
        public List<(DateTime Begin, DateTime End, bool Breaks)> Cuts { get; } = [];

        /// <summary>The times at which the machine was too busy to run the client.</summary>
        public List<DateTime> Stalls { get; } = [];

        public void Tell(string wish) => process.StandardInput.WriteLine(wish);

        /// <summary>Waits until the client prints the given word, and returns what follows it.</summary>
        public string Until(string word)
        {
            for (var end = DateTime.UtcNow.AddMinutes(2); ;)
                if (!lines.TryTake(out var line, end - DateTime.UtcNow is { Ticks: > 0 } left ? left : TimeSpan.Zero)) throw new TimeoutException($"{name}: \"{word}\" wasn't printed within two minutes");
                else if (line.Split(' ')[0] == word) return line[word.Length..].Trim();
        }

        public bool Report(Watcher witness)
        {
            var catchUps = Cuts.Select(cut => (cut.Breaks, Seconds: (When(witness.VersionAt(cut.End)) - cut.End).TotalSeconds)).ToList();
            var lags = witness.Shown.Where(change => change.At > Shown[0].At && change.At < witness.Shown[^1].At.AddSeconds(-5) && !Cuts.Exists(cut => change.At > cut.Begin.AddSeconds(-LongestLag) && change.At < cut.End.AddSeconds(LongestCatchUp)))
                .Select(change => (When(change.Version) - change.At).TotalSeconds).Order().ToList();
            Console.WriteLine($"{name}: up to date again after each cut: {string.Join(", ", catchUps.Select(time => $"{Math.Max(0, time.Seconds):0.0} s ({(time.Breaks ? "broken" : "silent")} connection)"))}; delay of {lags.Count} changes: median {lags[lags.Count / 2]:0.00} s, at most {lags[^1]:0.00} s{(Stalls.Count > 0 ? $"; the machine was busy {Stalls.Count} times" : "")}");
            return catchUps.TrueForAll(time => time.Seconds <= LongestCatchUp) && lags[^1] <= LongestLag;
        }

        public void Dispose()
        {
            process.Kill();
            process.Dispose();
        }

        private long VersionAt(DateTime time) => Shown.Last(shown => shown.At <= time).Version;

        private DateTime When(long version) => Shown.Where(shown => shown.Version >= version).Select(shown => shown.At).DefaultIfEmpty(DateTime.MaxValue).First();
    }
}
