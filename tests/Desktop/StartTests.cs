using System.Diagnostics;
using System.Runtime.InteropServices;
using Quorvel.Desktop;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class StartTests
{
    public const string FillLog = "fill-log";

    /// <summary>
    /// The test puts a folder where the log file belongs, so that the file can't be opened. Players have this problem when another program has
    /// locked the file.
    /// </summary>
    [Fact]
    public void A_log_that_cant_be_opened_causes_no_error()
    {
        using var folder = new TemporaryFolder();
        using var log = new LogLines();
        Directory.CreateDirectory(Path.Combine(folder.Path, "log.txt"));
        LogFile.Open(folder.Path);
        Log.Error("heard by nobody");
    }

    /// <summary>
    /// A network drive can take away the right to write to a file that is already open. In its place, the test replaces the open file with one that is only for reading.
    /// </summary>
    [Fact]
    public void A_log_that_becomes_read_only_causes_no_error()
    {
        if (!OperatingSystem.IsLinux()) return;
        using var folder = new TemporaryFolder();
        using var log = new LogLines();
        LogFile.Open(folder.Path);
        var opened = Directory.GetFiles("/proc/self/fd").First(file => new FileInfo(file).LinkTarget == LogFile.Place);
        using var readOnly = File.OpenHandle(LogFile.Place, share: FileShare.ReadWrite);
        Assert.NotEqual(-1, ReplaceOpenFile((int)readOnly.DangerousGetHandle(), int.Parse(Path.GetFileName(opened))));
        Log.Error("lost");
        Assert.Equal("", folder.Read("log.txt"));
    }

    [DllImport("libc", EntryPoint = "dup2")]
    private static extern int ReplaceOpenFile(int by, int opened);

    /// <summary>
    /// Only the system administrator can make a small disk. Instead, the test forbids a second process to make a file longer than 999,936 bytes, just before its log
    /// would start over. Without the first setting, .NET itself couldn't start.
    /// </summary>
    [Fact]
    public void A_long_log_on_a_full_disk_causes_no_error()
    {
        if (!OperatingSystem.IsLinux()) return;
        using var folder = new TemporaryFolder();
        using var process = Process.Start("sh", ["-c", "export DOTNET_EnableWriteXorExecute=0; trap '' XFSZ; ulimit -f 1953; exec \"$0\" \"$@\"",
            SavingProcess.Dotnet, typeof(StartTests).Assembly.Location, FillLog, folder.Path]);
        process.WaitForExit();
        Assert.Equal((0, 999_936), (process.ExitCode, folder.Read("log.txt").Length));
    }

    internal static void Fill(string folder)
    {
        LogFile.Open(folder);
        for (var line = 0; line < 20_000; line++)
            try
            {
                Log.Info("The same words again and again, until the log is full");
            }
            catch (ArgumentOutOfRangeException)
            {
                // Only the limit causes this exception. On a full disk, it is one that the log expects.
            }
    }

    [Theory]
    [InlineData("Unknown option: --dta", false, "--dta")]
    [InlineData("use its files", false, "--data", "log.txt")]
    [InlineData("use its files", false, "--data", "full")]
    [InlineData("No display can be used", true, "--data", "")]
    public void A_start_that_fails_says_why(string reason, bool logged, params string[] arguments)
    {
        using var folder = new TemporaryFolder();
        folder.Write("log.txt", "");
        // A folder with this name makes the game believe that the disk is full.
        Directory.CreateDirectory(Path.Combine(folder.Path, "full", "room"));
        if (arguments.Length > 1) arguments[1] = Path.Combine(folder.Path, arguments[1]);
        var start = new ProcessStartInfo(SavingProcess.Dotnet, [typeof(Options).Assembly.Location, .. arguments]) { RedirectStandardError = true };
        foreach (var (name, value) in new[] { ("SDL_VIDEODRIVER", "none"), ("HOME", folder.Path), ("XDG_DATA_HOME", folder.Path), ("DISPLAY", ""), ("WAYLAND_DISPLAY", "") })
            start.Environment[name] = value;
        using var game = Process.Start(start);
        string said;
        do said = game.StandardError.ReadLine();
        while (said is not null && !said.Contains(reason));
        Assert.NotNull(said);
        // On some systems, the program also shows the message in a window, and keeps running until somebody closes the window.
        game.Kill();
        game.WaitForExit();
        if (logged) Assert.Contains(reason, folder.Read("log.txt"));
    }

    /// <summary>
    /// Without a window system, SDL finds OpenGL in the same way as under Wayland. If the computer has no OpenGL, the game must start all the same.
    /// </summary>
    [Fact]
    public void The_game_can_use_OpenGL_without_X11()
    {
        if (!OperatingSystem.IsLinux()) return;
        using var folder = new TemporaryFolder();
        var start = new ProcessStartInfo(SavingProcess.Dotnet, [typeof(Options).Assembly.Location, "--data", folder.Path, "--quit-after-first-screen"]);
        foreach (var (name, value) in new[] { ("SDL_VIDEODRIVER", "offscreen"), ("SDL_AUDIODRIVER", "dummy") }) start.Environment[name] = value;
        using var game = Process.Start(start);
        game.WaitForExit();
        Assert.Equal(0, game.ExitCode);
        Assert.DoesNotContain("can't be used", folder.Read("log.txt"));
    }
}
