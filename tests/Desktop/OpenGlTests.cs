using System.Diagnostics;
using Quorvel.Desktop;

namespace Quorvel.Tests;

public sealed class OpenGlTests : IDisposable
{
    private readonly TemporaryFolder folder = new();

    public void Dispose() => folder.Dispose();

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
}
