using System.Diagnostics;
using System.Runtime.InteropServices;
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>A second process that changes and saves a whole player database again and again, until it is killed.</summary>
public sealed class SavingProcess : IDisposable
{
    public const string Command = "save-forever";

    private readonly Process process;

    public SavingProcess(string folder)
    {
        process = Process.Start(new ProcessStartInfo(Dotnet, [typeof(SavingProcess).Assembly.Location, Command, folder]) { RedirectStandardOutput = true });
    }

    /// <summary>The path of the "dotnet" program that runs these tests.</summary>
    public static string Dotnet { get; } = Path.Combine(RuntimeEnvironment.GetRuntimeDirectory(), "..", "..", "..", OperatingSystem.IsWindows() ? "dotnet.exe" : "dotnet");

    /// <summary>Waits for the next complete save and returns its generation. From then on, all stored parts are of this generation or a later one.</summary>
    public long NextSave() => long.Parse(process.StandardOutput.ReadLine() ?? throw new EndOfStreamException("The saving process ended by itself"));

    public void Dispose()
    {
        process.Kill();
        process.WaitForExit();
        process.Dispose();
    }

    /// <summary>
    /// The content of a part in one generation. It is so large that writing it takes a while, and its end shows whether it is complete.
    /// </summary>
    public static string Part(string name, long generation) =>
        $"{{\"generation\":{generation},\"name\":\"{name}\",\"fill\":\"{new string((char)('a' + generation % 26), 40_000)}\",\"end\":{generation}}}";

    internal static void SaveForever(string folder)
    {
        var account = new StoredAccount(folder);
        var generation = account.Database.initDBFromSecFiles() ? account.Database.db.list.Max(part => (long)part["generation"].GetNumber()) : 0;
        while (true)
        {
            generation++;
            account.Register(name => Part(name, generation));
            account.Save();
            Console.WriteLine(generation);
        }
    }
}
