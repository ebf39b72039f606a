using System.Diagnostics;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>
/// Measures how long the game's frames take while it exchanges heartbeats with a server in the same process, and while it receives answers with
/// 3,000 cities. The player database is 5 MB in size. No frame should be held up for longer than 2 ms, not even by a heartbeat that reports the whole
/// database. On a busy machine, run this with priority (chrt -f 10). Otherwise, it measures other programs, too.
/// </summary>
public sealed class HeartbeatFrames : IDisposable
{
    private const int Frames = 300;

    private readonly TestServer server = new();
    private readonly TestClient client;

    private HeartbeatFrames()
    {
        Log.Sink = (_, _) => { };
        client = new TestClient(server: server);
        client.PlayAsGuest();
        lock (Database.gate)
            foreach (var part in DatabasePart.All)
                Enlarge(game.d.db[part.Name], part.Name, 5_000_000 / DatabasePart.All.Count);

        // The first heartbeats aren't measured, because the server is still reading its world from the disk.
        for (var heartbeat = 0; heartbeat < 5; heartbeat++)
        {
            client.Until(() => game.sync.allowHeartbeat, 100);
            game.sync.fullHeartbeat();
            game.d.timer = 200;
            client.Until(() => !game.sync.allowHeartbeat, 100);
        }
    }

    private DataEngine game => client.Game;

    public static int Run()
    {
        using var bench = new HeartbeatFrames();
        Console.WriteLine("milliseconds                 frames: median    99 %  longest | longest wait for the database | longest garbage pause within a frame | between frames | MB of garbage per heartbeat");
        bench.Measure("without heartbeats", null);
        bench.Measure("with ordinary heartbeats", bench.game.sync.setBuilding);
        bench.Measure("with full heartbeats", bench.game.sync.fullHeartbeat);
        bench.Measure("with answers about 3,000 cities", bench.ReceiveCities());
        return 0;
    }

    public void Dispose()
    {
        client.Dispose();
        server.Dispose();
    }

    /// <summary>
    /// Measures a number of frames, and prints the results in one row. If "tell" isn't null, it is called again and again, each time followed by a
    /// heartbeat.
    /// </summary>
    private void Measure(string name, Action tell)
    {
        client.Until(() => game.sync.allowHeartbeat && Nucleus.isIdle, 100);
        // The screens need a moment to show what the last reply has changed.
        client.Advance(1);
        GC.Collect();
        var times = new double[Frames];
        var (wait, pause, idle, heartbeats, garbage, collected) = (0.0, 0.0, 0.0, 0, GC.GetTotalAllocatedBytes(), GC.GetGCMemoryInfo(GCKind.Ephemeral).Index);
        for (var frame = 0; frame < Frames; frame++)
        {
            if (tell != null && game.sync.allowHeartbeat)
            {
                tell();
                game.d.timer = 200;
                heartbeats++;
            }
            var start = Stopwatch.GetTimestamp();
            lock (Database.gate) wait = Math.Max(wait, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            client.Stage.Advance(Clock.FrameLength);
            times[frame] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            Collected(ref pause);
            var rest = Math.Max(0, (int)(33 - times[frame]));
            Collector.BeforeWait(rest);
            Collected(ref idle);
            Thread.Sleep(rest);
        }
        Array.Sort(times);
        var each = (GC.GetTotalAllocatedBytes() - garbage) / 1e6 / Math.Max(1, heartbeats);
        Console.WriteLine($"{name,-35} {times[Frames / 2],7:0.00} {times[Frames * 99 / 100],7:0.00} {times[^1],8:0.00} | {wait,29:0.00} | {pause,36:0.00} | {idle,14:0.00} | {each,27:0.0}");

        void Collected(ref double longest)
        {
            var last = GC.GetGCMemoryInfo(GCKind.Ephemeral);
            if (last.Index != collected) longest = Math.Max(longest, last.PauseDurations[0].TotalMilliseconds);
            collected = last.Index;
        }
    }

    /// <summary>Returns an action that gives the game an answer with 3,000 cities. After each answer, the game builds all its lists of cities again.</summary>
    private Action ReceiveCities()
    {
        var (cities, army) = (BSONObject.obj, "{\"own\":1200,\"unitPhase\":7,\"star\":3}");
        var fight = $"{{\"stars\":1,\"validTimestamp\":1790000000000,\"attackerUnits\":{{\"navy\":{army},\"cavalry\":{army}}},\"defenderUnits\":{{\"navy\":{army}}}}}";
        for (var id = game.cityData.Count; id < 3000; id++)
            game.cityData.SetField("town" + id, XSONObject.obj.With(("la", id % 1000), ("lo", id % 997), ("st", 1), ("st2", 11), ("co", "FR"), ("na", "Town")));
        foreach (var id in game.cityData.keys)
            cities.AddField(id, new BSONObject($"{{\"pu2\":1790000000000,\"lv\":1,\"ownerList3\":[],\"ownerInfo3\":{{}},\"battleScore\":{{}},\"battling\":[],\"battleHistory\":[{fight},{fight}]}}"));
        var reply = Row.Of(("cmd", nameof(game.queryCitiesDataCallback)), ("request", "success"), ("citiesData", Row.Of(("majorCitiesData", cities))));
        return () =>
        {
            if (game.r.nonBlockingResults.Contains(reply) || game.citiesDataHandling) return;
            game.tsCacheVersion = game.nearbyCacheVersion = 0;
            game.sortMajorTimer = 121;
            game.r.nonBlockingResults.Enqueue(reply);
        };
    }

    private static void Enlarge(XSONObject part, string name, int length)
    {
        var record = new XSONObject("{\"name\":\"A record of some length\",\"open\":true,\"level\":12,\"troops\":[1200,3400,560,0,0,12],\"finishTime\":1790000000000}");
        for (var id = 0; length > 0; id++, length -= 140)
            if (part.IsArray) part.Add(record.deepClone());
            else part.AddField(name + "Record" + id, record.deepClone());
    }
}
