using System.Collections.Concurrent;
using System.Diagnostics;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;

namespace Quorvel.Bench;

/// <summary>
/// The game's frames beside heartbeats of a player database of 5 MB, over the real link and to the server in the same process.
/// No heartbeat may hold up a frame for longer than 2 ms, not even one that brings everything. On a busy machine, run it with
/// priority (chrt -f 10), or it measures the others.
/// </summary>
public sealed class HeartbeatFrames : IDisposable
{
    private const int Frames = 300;

    private readonly string folder = Directory.CreateTempSubdirectory("quorvel-bench-").FullName;
    private readonly GameServer server;
    private readonly Stage stage = new() { Platform = new PlainPlatform() };
    private readonly DataEngine game;

    private HeartbeatFrames()
    {
        Log.Sink = (_, _) => { };
        server = new GameServer(new ServerSettings { Folder = Path.Combine(folder, "server") });
        var load = GameScene.Open(stage);
        Until(() => load.Finished);
        game = stage.Top.Child("Root").Get<DataEngine>();
        SignIn();
    }

    /// <summary>Prints a row for each kind of heartbeat.</summary>
    public static int Run()
    {
        using var bench = new HeartbeatFrames();
        Console.WriteLine("milliseconds                 frames: median    99 %  longest | longest wait for the database | longest pause for garbage | MB of it a heartbeat");
        bench.Measure("alone", null);
        bench.Measure("beside ordinary heartbeats", bench.game.sync.setBuilding);
        bench.Measure("beside full heartbeats", bench.game.sync.fullHeartbeat);
        return 0;
    }

    public void Dispose()
    {
        server.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>Lets one heartbeat follow the other, each with what the game tells before it.</summary>
    private void Measure(string name, Action tell)
    {
        Until(() => Nucleus.waitingQueue.IsEmpty && Nucleus.isRunningQueueEmpty());
        GC.Collect();
        var times = new double[Frames];
        var (wait, pause, heartbeats, garbage, collected) = (0.0, 0.0, 0, GC.GetTotalAllocatedBytes(), GC.GetGCMemoryInfo(GCKind.Ephemeral).Index);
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
            stage.Advance(Clock.FrameLength);
            times[frame] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            if (GC.GetGCMemoryInfo(GCKind.Ephemeral) is var last && last.Index != collected) pause = Math.Max(pause, last.PauseDurations[0].TotalMilliseconds);
            Thread.Sleep(Math.Max(0, (int)(33 - times[frame])));
        }
        Array.Sort(times);
        var each = (GC.GetTotalAllocatedBytes() - garbage) / 1e6 / Math.Max(1, heartbeats);
        Console.WriteLine($"{name,-35} {times[Frames / 2],7:0.00} {times[Frames * 99 / 100],7:0.00} {times[^1],8:0.00} | {wait,29:0.00} | {pause,25:0.00} | {each,10:0.0}");
    }

    private void SignIn()
    {
        FileIO.hashTable = new ConcurrentDictionary<string, object>();
        FileIO.persistentPath = game.dataFolder = game.persistentPath = Directory.CreateDirectory(Path.Combine(folder, "player")).FullName;
        game.gatewayPort = server.Addresses.Game;
        game.allowLocalSync = true;
        game.d = new Database { vault = new PasswordVault(new KeyFile(folder + "/.key")) };
        game.d.init(game);
        game.r = new RemoteDatabaseX { i = game };
        game.r.init();
        game.enableRUpdate = true;
        Until(() => game.r.sessionStarted);
        game.r.autoRegister();
        Until(() => game.r.reginResultStr != null);

        var player = new BSONObject(game.r.reginResultStr)["player"];
        foreach (var part in DatabasePart.All) Enlarge(player[part.Name], part.Name, 5_000_000 / DatabasePart.All.Count);
        game.d.db = player.ToXSONObject();
        game.d.db.path = "$";
        XSONObject.setAllWritable();
        var info = player["playerInfo"];
        (game.d.serverTime, game.d.uuid, game.d.username, game.d.password) = (info["serverTime"].n, info["uuid"].str, info["username"].str, info["password"].str);
        game.sync = new Sync();
        game.sync.initSync(game);
        new Gear("method", game.sync.heartbeatInit).run();
        Until(() => game.continueInit);
        game.enableFrameUpdate = game.enableHeartbeat = true;
    }

    private static void Enlarge(BSONObject part, string name, int length)
    {
        var record = new BSONObject("{\"name\":\"A record of some length\",\"open\":true,\"level\":12,\"troops\":[1200,3400,560,0,0,12],\"finishTime\":1790000000000}");
        for (var id = 0; length > 0; id++, length -= 140)
            if (part.IsArray) part.Add(record.deepClone());
            else part.AddField(name + "Record" + id, record.deepClone());
    }

    private void Until(Func<bool> condition)
    {
        for (; !condition(); Thread.Sleep(1)) stage.Advance(0.01);
    }
}
