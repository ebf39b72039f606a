using System.Diagnostics;
using System.Runtime;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;
using Quorvel.Tests;
using SkiaSharp;

namespace Quorvel.Bench;

/// <summary>
/// The time from the start of the process until the city can be played, and how long each part of the start takes. The account is already
/// stored, and the server runs inside the program. Each run is a process of its own. Target: the whole start takes less than 2 s.
/// </summary>
static class StartBench
{
    private const int Runs = 5;

    public static int Run(string[] args) => args is [var folder] ? Once(folder) : Repeat();

    private static int Repeat()
    {
        using var folder = new TemporaryFolder();
        for (var run = 0; run <= Runs; run++)
        {
            // The first run only creates the account, so it isn't printed.
            if (run > 0) Console.WriteLine($"run {run}");
            using var process = Process.Start(new ProcessStartInfo(Environment.ProcessPath, ["start", folder.Path]) { RedirectStandardOutput = run == 0 });
            process.WaitForExit();
            if (process.ExitCode != 0) return process.ExitCode;
        }
        return 0;
    }

    private static int Once(string folder)
    {
        Log.Sink = static (_, _) => { };
        var data = Directory.CreateDirectory(Path.Combine(folder, "player")).FullName;
        Tell("the program runs");
        var (serving, building, drawing) = (new Stopwatch(), new Stopwatch(), new Stopwatch());
        var starting = Task.Run(() => Timed(serving, () => new GameServer(new ServerSettings { Folder = Path.Combine(data, "world"), ReadyCities = true })));
        Preferences.Open(data);
        var platform = new PlainPlatform { DataFolder = data };
        var stage = new Stage { Platform = platform };
        stage.Screens.Prepare();
        stage.View.Resize(1280, 854);
        var pictures = Stopwatch.StartNew();
        var painting = GameScene.Prepare(stage).ContinueWith(_ => pictures.Stop());
        var compiling = TimeSpan.Zero;
        stage.AddScene(GameScene.Name, Build);
        stage.LoadScene(GameScene.Name);
        using var surface = SKSurface.Create(new SKImageInfo(1280, 854));

        DataEngine Game() => stage.Top.Child("Root")?.Get<DataEngine>();
        Until("the screens are built", () => Game() is { enableFinished: true });
        painting.Wait();
        Console.WriteLine($"        on this thread {(building.Elapsed - compiling).TotalMilliseconds:0} ms building the screens, {Compiled.TotalMilliseconds:0} ms compiling,"
            + $" {drawing.ElapsedMilliseconds} ms drawing; on other threads {pictures.ElapsedMilliseconds} ms for pictures, {serving.ElapsedMilliseconds} ms for the server");
        Until("the server listens", () => starting.IsCompleted);
        (platform.Options["server"], platform.Options["ownServer"]) = ("127.0.0.1:" + starting.Result.Addresses.Game, "");
        Until("the server knows the session key", () => Game().r is { sessionStarted: true });
        Until("the world's tables are compared", () => Game().fileLoadRequested);
        Until("the account is known", () => Game().dbExistChecked);
        if (!Game().dbAuthExist) Game().autoRegister();
        else Until("the database is read", () => Game().dbSecondPartLoaded);
        Until("the first heartbeat is answered", () => Game().continueInit);
        Until("the city is ready", () => Game().u.initFinished);
        // The city's first frame hasn't been drawn yet.
        var ready = stage.Clock.Seconds;
        Until("the city is drawn", () => stage.Clock.Seconds > ready + Clock.FrameLength && !stage.NeedsDrawing);

        stage.Finish(TimeSpan.FromSeconds(10));
        starting.Result.Dispose();
        Preferences.Save();
        return 0;

        IEnumerable<float> Build(SceneObject root)
        {
            using var steps = stage.Screens.Build(root).GetEnumerator();
            while (true)
            {
                var before = Compiled;
                var goesOn = Timed(building, steps.MoveNext);
                compiling += Compiled - before;
                if (!goesOn) yield break;
                yield return steps.Current;
            }
        }

        void Until(string what, Func<bool> condition)
        {
            for (var last = Stopwatch.GetTimestamp(); !condition();)
            {
                Thread.Sleep(2);
                var now = Stopwatch.GetTimestamp();
                stage.Advance(Stopwatch.GetElapsedTime(last, now).TotalSeconds);
                last = now;
                if (stage.NeedsDrawing)
                    Timed(drawing, () =>
                    {
                        stage.Draw(surface.Canvas);
                        return true;
                    });
            }
            Tell(what);
        }
    }

    private static T Timed<T>(Stopwatch watch, Func<T> work)
    {
        watch.Start();
        var result = work();
        watch.Stop();
        return result;
    }

    /// <summary>The time that this thread has spent on compiling.</summary>
    private static TimeSpan Compiled => JitInfo.GetCompilationTime(currentThread: true);

    /// <summary>
    /// Prints how long the process has been running, and how much processor time it has used. The processor time includes all threads, and
    /// hardly depends on what else the machine does.
    /// </summary>
    private static void Tell(string what)
    {
        var process = Process.GetCurrentProcess();
        Console.WriteLine($"{(DateTime.Now - process.StartTime).TotalMilliseconds,6:0} ms, {process.TotalProcessorTime.TotalMilliseconds,5:0} ms of processor time: {what}");
    }
}
