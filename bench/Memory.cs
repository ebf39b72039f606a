using System.Diagnostics;
using Quorvel.Client;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Bench;

/// <summary>
/// Measures how much memory the game needs: in the city, after all screens have been opened, and while they are opened again and again for minutes.
/// Also measures how much processor time and garbage the city costs while no screen is open, and how long each screen takes to open. All figures
/// include the server, the sound and the drawing of the window's picture. Target: the game needs less than 250 MB and 3% of a core, and each screen
/// opens within one of the game's frames.
/// </summary>
static class Memory
{
    private const double Frame = 1000 * Clock.FrameLength;

    /// <param name="args">The folder in which a scripted player has left his city, and the number of minutes to measure.</param>
    public static int Run(string[] args)
    {
        if (args.Length == 0 || !Directory.Exists(args[0]))
        {
            Console.Error.WriteLine("Name the folder of a player: dotnet run -c Release --project bench -- first-hour 60 --keep FOLDER makes one.");
            return 1;
        }
        // As in the real game, threads go to sleep as soon as they have no work.
        AppContext.SetData("System.Threading.ThreadPool.UnfairSemaphoreSpinLimit", 0);
        NativeMemory.Share();
        var game = new RunningGame(args[0]);
        game.Stage.Sound.Heard = true;
        using var speaker = new Timer(static mixer => Listen((Mixer)mixer), game.Stage.Sound.Mixer, 20, 20);
        game.FindServer();
        game.Stage.Sprites.Improved = () => game.Stage.Post(game.Stage.Sprites.ShowImproved);
        using var surface = SKSurface.Create(new SKImageInfo(1280, 854));
        game.Until(() => game.Game is { u.sceneLoaded: true, itemCacheBuilt: true }, () => Draw());
        Look(5);
        Collector.GiveBack();
        Tell("in the city");

        var ui = game.Game.u;
        OpenAll("for the first time");
        Tell("after all screens were opened");
        // Gives memory back, as the window does when the player leaves the game alone.
        Collector.GiveBack();
        Tell("a moment later");
        for (var minute = 1; minute <= (args.Length > 1 ? int.Parse(args[1]) : 1); minute++)
        {
            var (process, thread, garbage) = (Environment.CpuUsage.TotalTime, ThreadTime.Now, GC.GetTotalAllocatedBytes());
            Look(30);
            Console.WriteLine($"The city takes {(Environment.CpuUsage.TotalTime - process).TotalSeconds / 30:0.0 %} of a core, {(ThreadTime.Now - thread) / 30_000:0.0 %} on the main thread, and leaves {(GC.GetTotalAllocatedBytes() - garbage) / 30_000} KB of garbage a second");
            OpenAll("again");
            Collector.GiveBack();
            Tell($"{minute} min later");
        }
        Environment.Exit(0);
        return 0;

        void OpenAll(string when)
        {
            var all = new List<(double Longest, double Opening, double Closing, string Story)>();
            foreach (var (name, screen) in game.Stage.Screens.All.Where(static screen => screen.Value.Parent.Name == "popups"))
            {
                var start = ThreadTime.Now;
                lock (game.Stage.Gate) ui.setPopupUI(screen, "");
                var shown = ThreadTime.Now;
                game.Stage.Advance(Clock.FrameLength);
                var filled = ThreadTime.Now;
                Draw();
                var drawn = ThreadTime.Now;
                var later = Look(0.3);
                lock (game.Stage.Gate) ui.unsetPopupUI();
                var closed = Look(0.3);
                all.Add((Math.Max(drawn - start, Math.Max(later, closed)), drawn - start, closed,
                    $"{name} {drawn - start:0} ms ({shown - start:0} to show it, {filled - shown:0} for its first frame, {drawn - filled:0} to draw it), later {later:0}, to close it {closed:0}"));
            }
            Console.WriteLine($"{all.Count(static screen => screen.Longest > Frame)} of {all.Count} screens took more than a frame when opened {when}; on average {all.Average(static screen => screen.Opening):0.0} ms to open, {all.Average(static screen => screen.Closing):0.0} to close. The slowest:");
            foreach (var (_, _, _, story) in all.OrderByDescending(static screen => screen.Longest).Take(5)) Console.WriteLine("  " + story);
        }

        void Draw()
        {
            if (game.Stage.NeedsDrawing) game.Stage.DrawChanges(surface.Canvas);
        }

        // Returns the longest time that a frame took.
        double Look(double seconds)
        {
            var (since, begun, longest) = (Stopwatch.StartNew(), ThreadTime.Now, 0.0);
            game.Until(() => since.Elapsed.TotalSeconds > seconds, () =>
            {
                Draw();
                longest = Math.Max(longest, ThreadTime.Now - begun);
                var wait = Wait();
                Collector.BeforeWait(wait);
                Thread.Sleep(wait);
                begun = ThreadTime.Now;
            });
            return longest;
        }

        // Returns the milliseconds until the next frame. The real window waits just as long while the player only watches: frames come at the display's
        // rate if something glides, otherwise at the game's rate, and at half of that if nothing moves except clocks and smoke.
        int Wait() => game.Stage.Glides ? 14 : (int)(1000 * (game.Stage.SecondsToFrame + (game.Stage.Rests ? Clock.FrameLength : 0)));

        void Tell(string when)
        {
            var heap = GC.GetGCMemoryInfo(GCKind.Any);
            Console.WriteLine($"{Megabytes(Process.GetCurrentProcess().WorkingSet64)} {when}: objects {Megabytes(GC.GetTotalMemory(false))} on a heap of {Megabytes(heap.TotalCommittedBytes)}, pictures {Megabytes(game.Stage.Sprites.MemoryUsed)}");
        }
    }

    private static string Megabytes(long bytes) => $"{bytes >> 20,4} MB";

    private static readonly float[] heard = new float[Mixer.Rate / 50 * 2];

    private static void Listen(Mixer mixer)
    {
        // On a busy machine, the timer may call this again before the previous call is over.
        lock (mixer) mixer.Mix(heard);
    }
}
