/*
 * Checks that the game copes with sound devices that halt, come late or vanish, and that SDL's
 * audio starts and ends only while nobody holds Speaker.Search. Two tests run the game as a
 * process of its own, with a sound driver of SDL that needs no hardware, and watch its exit code,
 * its log or its output. The third uses a Speaker within the test's own process. What happens in
 * the background is awaited with a limit of Device.Patience.
 */
using System.Diagnostics;
using Quorvel.Desktop;
using Quorvel.Engine;
using SDL;

namespace Quorvel.Tests;

public sealed class SpeakerTests : IDisposable
{
    private readonly TemporaryFolder folder = new();
    private Process game;

    /// <summary>
    /// The setting is one more environment variable, with which a test adjusts the sound driver.
    /// The window is offscreen, so no display is needed.
    /// </summary>
    private void Start(string driver, string setting, string value, params string[] arguments)
    {
        var start = new ProcessStartInfo(SavingProcess.Dotnet, [typeof(Options).Assembly.Location, "--data", folder.Path, .. arguments]);
        (start.Environment["SDL_VIDEO_DRIVER"], start.Environment["SDL_AUDIO_DRIVER"], start.Environment[setting]) = ("offscreen", driver, value);
        game = Process.Start(start);
    }

    public void Dispose()
    {
        // The game uses the folder, so it has to be gone before the folder is deleted. Kill
        // doesn't wait for that. There is no game if a test didn't start one.
        game?.Kill();
        game?.WaitForExit();
        game?.Dispose();
        folder.Dispose();
    }

    /// <summary>A sound device can halt, for example because the system has suspended it. This one needs hours for its first few sounds.</summary>
    [Fact]
    public void The_game_ends_even_if_the_sound_device_has_halted()
    {
        Start("dummy", "SDL_AUDIO_DUMMY_TIMESCALE", "1000000", "--quit-after-first-screen");
        Assert.True(game.WaitForExit(Device.Patience));
        Assert.Equal(0, game.ExitCode);
    }

    /// <summary>
    /// The device is a pipe that isn't there at first. Once nobody reads it any more, it is lost, like a device whose sound server has ended. A file then takes
    /// its place.
    /// </summary>
    [Fact]
    public async Task The_game_finds_a_sound_device_that_comes_later_and_one_that_comes_back()
    {
        if (OperatingSystem.IsWindows()) return;
        var (prepared, devices) = (Path.Combine(folder.Path, "prepared"), Path.Combine(folder.Path, "devices"));
        var (device, log) = (Path.Combine(devices, "speaker"), Path.Combine(folder.Path, "log.txt"));
        Directory.CreateDirectory(prepared);
        // The pipe is made in another folder, and the device's folder doesn't exist yet. Otherwise
        // the game could create an ordinary file there at its first try. The later move lets the
        // finished pipe appear in one step.
        using (var make = Process.Start("mkfifo", Path.Combine(prepared, "speaker"))) make.WaitForExit();
        Start("disk", "SDL_AUDIO_DISK_OUTPUT_FILE", device);
        Wait(() => File.Exists(log) && File.ReadAllText(log).Contains("No sound device"));
        Directory.Move(prepared, devices);
        // With access for reading and writing, Linux opens a pipe without waiting for the other
        // end.
        using (var pipe = new FileStream(device, FileMode.Open, FileAccess.ReadWrite))
        {
            // Reading blocks until the game has sent its first byte, hence the separate task with
            // a time limit.
            await Task.Run(pipe.ReadByte).WaitAsync(Device.Patience);
            // The name is freed while the pipe is still being read. When the game loses the pipe
            // and opens the device again, it creates a file instead of finding the old pipe.
            File.Delete(device);
        }
        Wait(() => File.Exists(device) && new FileInfo(device).Length > 0);
    }

    [Fact]
    public void SDLs_audio_doesnt_start_or_end_while_events_are_fetched()
    {
        SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DRIVER, "dummy");
        Speaker speaker;
        lock (Speaker.Search)
        {
            speaker = new Speaker(new Sound());
            // Gives a start that ignores the lock enough time to show itself.
            Thread.Sleep(200);
            Assert.False(IsStarted());
        }
        Wait(IsStarted);
        lock (Speaker.Search)
        {
            // Dispose has to return although the lock is held, and leave SDL's audio running until
            // the lock is free.
            speaker.Dispose();
            Assert.True(IsStarted());
        }
        Wait(() => !IsStarted());

        static bool IsStarted() => SDL3.SDL_WasInit(SDL_InitFlags.SDL_INIT_AUDIO) != 0;
    }

    private static void Wait(Func<bool> done) => Assert.True(SpinWait.SpinUntil(done, Device.Patience));
}
