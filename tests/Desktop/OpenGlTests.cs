using System.Diagnostics;
using Quorvel.Desktop;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class OpenGlTests : IDisposable
{
    private readonly TemporaryFolder folder = new();
    private readonly Clocks clocks = new();

    public void Dispose() => folder.Dispose();

    [Theory]
    [InlineData("works", 0, 0)]
    [InlineData("ends the program", 30, 30)]
    [InlineData("ends the program in its second frame, once", 0, 0)]
    [InlineData("ends the program in its second frame, twice", 30, 30)]
    [InlineData("works until the player closes the game in its second frame, twice", 0, 0)]
    [InlineData("is too slow", 30, 0)]
    [InlineData("is missing", 1, 0)]
    public void OpenGL_is_tried_again_after_some_days(string driver, int days, int onWindows)
    {
        for (var runs = driver.EndsWith("twice") ? 2 : 1; runs > 0; runs--)
        {
            using var running = DataFolder.Claim(folder.Path);
            var trial = new OpenGlTrial(running, clocks);
            trial.Begin();
            for (var frames = driver == "works" ? 1000 : driver.Contains("frame") ? 1 : 0; frames > 0; frames--) trial.NoteFrame();
            if (driver.Contains("closes")) trial.Succeed();
            if (driver is "is too slow" or "is missing") trial.Fail(slow: driver == "is too slow");
        }
        var passed = 0;
        for (; !IsDue(); passed++) clocks.Wall += TimeSpan.FromDays(1);
        Assert.Equal(OperatingSystem.IsWindows() ? onWindows : days, passed);

        bool IsDue()
        {
            using var running = DataFolder.Claim(folder.Path);
            return new OpenGlTrial(running, clocks).IsDue;
        }
    }

    /// <summary>Otherwise, the game would end with an error when it closes its window, and couldn't save the city after the disk has been connected again.</summary>
    [Fact]
    public void OpenGL_causes_no_error_if_the_disk_was_pulled_out()
    {
        using var running = new PulledOut(Path.Combine(folder.Path, "running"));
        new OpenGlTrial(running, clocks).Succeed();
    }

    private sealed class PulledOut(string path) : FileStream(path, FileMode.Create)
    {
        public override void SetLength(long value) => throw new IOException("Input/output error");
    }

    [Theory]
    [InlineData("OpenGL 4.6.0 NVIDIA 550.54.14 by NVIDIA GeForce RTX 3060/PCIe/SSE2", false)]
    [InlineData("OpenGL 3.1 Mesa 24.2.8 by V3D 4.2.14.0", false)]
    [InlineData("OpenGL 4.5 (Compatibility Profile) Mesa 22.3.6 by llvmpipe (LLVM 15.0.6, 256 bits)", true)]
    [InlineData("OpenGL 2.1 Metal - 88.1 by Apple M2", true)]
    public void OpenGL_is_used_only_if_it_draws_faster_than_the_processor(string renderer, bool slow) => Assert.Equal(slow, OpenGlPicture.IsSlow(renderer));

    /// <summary>Some drivers lose the game's pictures meanwhile, so the game has to notice.</summary>
    [Fact]
    public void The_game_notices_that_the_computer_has_slept()
    {
        var watch = new SleepWatch(clocks);
        // The window was minimized for an hour, so nothing was drawn.
        clocks.Wall += TimeSpan.FromHours(1);
        clocks.Program += TimeSpan.FromHours(1);
        Assert.False(watch.HasSlept());
        clocks.Wall += TimeSpan.FromMinutes(1);
        Assert.Equal((true, false), (watch.HasSlept(), watch.HasSlept()));
    }

    /// <summary>Here, the driver is a pipe into which nobody writes. The game waits for it until the player ends the game.</summary>
    [Fact]
    public async Task A_driver_that_stops_the_game_does_so_only_once()
    {
        if (!OperatingSystem.IsLinux()) return;
        var driver = Path.Combine(folder.Path, "driver");
        using (var make = Process.Start("mkfifo", driver)) make.WaitForExit();
        using (var stopped = Start(("SDL_VIDEODRIVER", "offscreen"), ("SDL_OPENGL_LIBRARY", driver)))
        {
            // The pipe can't be opened for writing before the game reads from it.
            var loading = Task.Run(() => new FileStream(driver, FileMode.Open, FileAccess.Write, FileShare.ReadWrite));
            using var silent = await loading.WaitAsync(Device.Patience);
            stopped.Kill();
            stopped.WaitForExit();
        }
        AssertStarts(("SDL_VIDEODRIVER", "offscreen"), ("SDL_OPENGL_LIBRARY", driver));
    }

    /// <summary>After a driver has been updated, it often doesn't work until the computer has been restarted. Here, its folder is empty.</summary>
    [XvfbFact]
    public void The_game_starts_under_X11_even_if_the_driver_doesnt_work()
    {
        using var display = Process.Start(new ProcessStartInfo("Xvfb", ["-displayfd", "1"]) { RedirectStandardOutput = true });
        try
        {
            AssertStarts(("SDL_VIDEODRIVER", "x11"), ("DISPLAY", ":" + display.StandardOutput.ReadLine()), ("LIBGL_DRIVERS_PATH", folder.Path));
        }
        finally
        {
            // Unlike a killed display, one that is asked to end removes its files.
            using var end = Process.Start("kill", display.Id.ToString());
            display.WaitForExit();
        }
    }

    private void AssertStarts(params (string, string)[] environment)
    {
        using var game = Start(environment);
        if (!game.WaitForExit(Device.Patience)) game.Kill();
        game.WaitForExit();
        Assert.Equal(0, game.ExitCode);
    }

    private Process Start(params (string, string)[] environment)
    {
        var start = new ProcessStartInfo(SavingProcess.Dotnet, [typeof(Options).Assembly.Location, "--data", folder.Path, "--quit-after-first-screen"]);
        foreach (var (name, value) in environment.Append(("SDL_AUDIODRIVER", "dummy"))) start.Environment[name] = value;
        return Process.Start(start);
    }

    private sealed class Clocks : TimeProvider
    {
        public DateTimeOffset Wall { get; set; } = new(2027, 1, 1, 12, 0, 0, TimeSpan.Zero);

        /// <summary>Measures time for the program, and stops while the computer sleeps.</summary>
        public TimeSpan Program { get; set; }

        public override long TimestampFrequency => TimeSpan.TicksPerSecond;

        public override DateTimeOffset GetUtcNow() => Wall;

        public override long GetTimestamp() => Program.Ticks;
    }
}
