using System.Diagnostics;
using System.Runtime.Versioning;

namespace Quorvel.Client;

/// <summary>
/// Keeps the key in the user's keychain. The game doesn't access the keychain directly, since the keychain might take an
/// updated game for a different program and refuse to return the key. Instead, the game runs the system's own tool, and
/// passes the key through the tool's input and output, never on a command line.
/// </summary>
[SupportedOSPlatform("macos")]
public sealed class MacKeyStore : IKeyStore
{
    private const string Item = "-s Quorvel -a accounts";
    private const int NoSuchItem = 44;
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(3);

    public byte[] read()
    {
        var (code, output) = run($"find-generic-password {Item} -w", "");
        if (code == NoSuchItem) return null;
        return code == 0 ? Convert.FromBase64String(output) : throw new IOException($"The keychain refused to return the key ({code})");
    }

    public void write(byte[] key)
    {
        var (code, _) = run("-i", $"add-generic-password -U {Item} -w {Convert.ToBase64String(key)}\n");
        if (code != 0) throw new IOException($"The keychain refused to store the key ({code})");
    }

    private static (int Code, string Output) run(string arguments, string input)
    {
        using var tool = Process.Start(new ProcessStartInfo("/usr/bin/security", arguments)
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        });
        var output = tool.StandardOutput.ReadToEndAsync();
        _ = tool.StandardError.ReadToEndAsync();
        tool.StandardInput.Write(input);
        tool.StandardInput.Close();
        if (tool.WaitForExit(Patience) && output.Wait(Patience)) return (tool.ExitCode, output.Result.Trim());
        tool.Kill();
        throw new TimeoutException("The keychain doesn't answer");
    }
}
