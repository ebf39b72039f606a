using System.Diagnostics;
using System.Globalization;
using System.Text.RegularExpressions;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>The server as a program of its own.</summary>
public sealed partial class ServerProgram : IDisposable
{
    private readonly Process process;

    /// <param name="before">A command that a shell runs before it starts the server.</param>
    public ServerProgram(string folder, string before = null)
    {
        string[] command = [.. Command, "--data", folder, "--port", "0"];
        if (before is not null) command = ["sh", "-c", before + "; exec \"$0\" \"$@\"", .. command];
        process = Process.Start(new ProcessStartInfo(command[0], command[1..]) { RedirectStandardOutput = true });
        FirstLine = NextLine() is { } line ? WithoutTime(line) : null;
    }

    private static string[] Command { get; } = [SavingProcess.Dotnet, typeof(GameServer).Assembly.Location];

    /// <summary>The first line of the log, without its time. Null if the log is written elsewhere.</summary>
    public string FirstLine { get; }

    public int Port => int.Parse(PortNumber().Match(FirstLine).Groups[1].Value);

    /// <summary>The next line of the log. Null if the server has ended, or if the log is written elsewhere.</summary>
    public string NextLine() => process.StandardOutput.ReadLineAsync().WaitAsync(Device.Patience).GetAwaiter().GetResult();

    /// <summary>Everything that the server prints. Only for options with which it ends by itself.</summary>
    public static string OutputOf(params string[] options)
    {
        using var process = Process.Start(new ProcessStartInfo(Command[0], [.. Command[1..], .. options]) { RedirectStandardOutput = true, RedirectStandardError = true });
        var said = Task.WhenAll(process.StandardOutput.ReadToEndAsync(), process.StandardError.ReadToEndAsync());
        if (!process.WaitForExit(Device.Patience)) process.Kill();
        return string.Concat(said.Result);
    }

    /// <summary>Why a server can't start, according to its log.</summary>
    public static string FaultOf(params string[] options) => WithoutTime(OutputOf(options).TrimEnd());

    public int End(string signal)
    {
        Process.Start("sh", ["-c", $"kill -{signal} {process.Id}"]).WaitForExit();
        Assert.True(process.WaitForExit(Device.Patience));
        return process.ExitCode;
    }

    public void Kill()
    {
        process.Kill();
        process.WaitForExit();
    }

    public void Dispose()
    {
        Kill();
        process.Dispose();
    }

    /// <summary>Checks that a line of the log begins with the present time in UTC, and returns the rest of it.</summary>
    private static string WithoutTime(string line)
    {
        var time = DateTime.ParseExact(line[..20], "u", CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal);
        Assert.InRange(time, DateTime.UtcNow - Device.Patience, DateTime.UtcNow);
        return line[21..];
    }

    [GeneratedRegex("port (\\d+)")]
    private static partial Regex PortNumber();
}
