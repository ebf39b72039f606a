using System.Diagnostics;
using Quorvel.Client;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Bench;

/// <summary>
/// What the game takes of the machine: memory in the city, once every screen was open, and minutes later, while they are opened again and again;
/// the processor's time for a city without an open window, and for opening each screen. The server, the sound and a window's picture belong to it.
/// Promises: below 250 MB, 3 % of a core, and each screen open within a game's frame.
/// </summary>
static class Memory
{
    private const double Frame = 1000 * Clock.FrameLength;

    /// <param name="args">A folder that a scripted player has left, and for how many minutes he plays on.</param>
    public static int Run(string[] args)
    {
        if (args.Length == 0 || !Directory.Exists(args[0]))
        {
            Console.Error.WriteLine("Name the folder of a player: dotnet run -c Release --project bench -- first-hour 60 --keep FOLDER makes one.");
            return 1;
        }
        // As the program does: threads without work sleep at once.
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
        Tell("all screens were open");
        // As the window does when the player leaves it alone.
        Collector.GiveBack();
        Tell("a moment later");
        for (var minute = 1; minute <= (args.Length > 1 ? int.Parse(args[1]) : 1); minute++)
        {
            var (process, thread) = (Environment.CpuUsage.TotalTime, ThreadTime.Now);
            Look(30);
            Console.WriteLine($"The city takes {(Environment.CpuUsage.TotalTime - process).TotalSeconds / 30:0.0 %} of a core, {(ThreadTime.Now - thread) / 30_000:0.0 %} on the main thread");
            OpenAll("again");
            Collector.GiveBack();
            Tell($"{minute} min later");
        }
        Environment.Exit(0);
        return 0;

        void OpenAll(string when)
        {
            List<string> slow = [];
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
                if (Math.Max(drawn - start, later) > Frame)
                    slow.Add($"{name} {drawn - start:0} ms ({shown - start:0} to show it, {filled - shown:0} for its first frame, {drawn - filled:0} to draw it), later {later:0}");
                lock (game.Stage.Gate) ui.unsetPopupUI();
                Look(0.1);
            }
            Console.WriteLine($"More than a frame to open {when}: {(slow.Count == 0 ? "none" : "\n  " + string.Join("\n  ", slow))}");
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
                Collector.BeforeWait(14);
                Thread.Sleep(14);
                begun = ThreadTime.Now;
            });
            return longest;
        }

        void Tell(string when)
        {
            var heap = GC.GetGCMemoryInfo(GCKind.Any);
            Console.WriteLine($"{Megabytes(Process.GetCurrentProcess().WorkingSet64)} {when}: the program's objects {Megabytes(GC.GetTotalMemory(false))} of {Megabytes(heap.TotalCommittedBytes)} taken for them, pictures {Megabytes(game.Stage.Sprites.MemoryUsed)}");
        }
    }

    private static string Megabytes(long bytes) => $"{bytes >> 20,4} MB";

    private static readonly float[] heard = new float[Mixer.Rate / 50 * 2];

    private static void Listen(Mixer mixer)
    {
        // On a busy machine the next moment may be due before this one is over.
        lock (mixer) mixer.Mix(heard);
    }
}
