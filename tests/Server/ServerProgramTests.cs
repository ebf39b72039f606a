using System.Text.RegularExpressions;

namespace Quorvel.Tests;

/// <summary>What the operator of a server sees when he starts and ends it.</summary>
public sealed class ServerProgramTests
{
    [Theory]
    [InlineData("")]
    [InlineData("Unknown option: --dta", "--dta", "world")]
    [InlineData("--data needs a value", "--data")]
    [InlineData("--data needs a value", "--data", "--port", "4310")]
    [InlineData("--data is missing", "--port", "4310")]
    [InlineData("--port needs a number up to 65533, because the server also uses the next two ports, not 65535", "--data", "world", "--port", "65535")]
    [InlineData("--listen needs an IP address such as 0.0.0.0, not localhost", "--data", "world", "--listen", "localhost")]
    [InlineData("--listen needs an IP address such as 0.0.0.0, not [::]:5000", "--data", "world", "--listen", "[::]:5000")]
    [InlineData("--host needs a name or an address that players can reach, without a port, such as example.org, not example.org:4310", "--data", "world", "--host", "example.org:4310")]
    [InlineData("--host needs a name or an address that players can reach, without a port, such as example.org, not 0.0.0.0", "--data", "world", "--host", "0.0.0.0")]
    public void Whoever_starts_the_server_with_a_wrong_option_learns_what_is_wrong_and_sees_all_options(string fault, params string[] options)
    {
        var help = ServerProgram.OutputOf("--help");
        Assert.Contains("--listen ADDRESS", help);
        Assert.Equal((fault == "" ? "" : $"{fault}\n\n") + help, ServerProgram.OutputOf(options));
    }

    [Fact]
    public void A_server_that_cannot_start_says_what_to_do()
    {
        using var folder = new TemporaryFolder();
        using var other = new TemporaryFolder();
        using var first = new ServerProgram(folder.Path);
        var port = first.Port;
        Assert.Equal("The server can't start: Another server runs with this folder.", ServerProgram.FaultOf("--data", folder.Path, "--port", "0"));
        Assert.Equal($"The server can't start: Another program uses port {port}, {port + 1} or {port + 2}. Choose others with --port.", ServerProgram.FaultOf("--data", other.Path, "--port", $"{port}"));
        // This address is reserved for examples, so no machine has it.
        Assert.Equal("The server can't start: 192.0.2.1 isn't an address of this machine. Choose another one with --listen, or 0.0.0.0 for all.",
            ServerProgram.FaultOf("--data", other.Path, "--port", "0", "--listen", "192.0.2.1"));
        // An address of this kind belongs to one of the machine's networks, and needs the name of that network.
        Assert.StartsWith("The server can't start: fe80::1 isn't an address of this machine.", ServerProgram.FaultOf("--data", other.Path, "--port", "0", "--listen", "fe80::1"));
    }

    /// <summary>Whoever mistypes the folder would otherwise wonder where all the cities are.</summary>
    [Fact]
    public void A_server_says_when_it_begins_a_new_world()
    {
        using var folder = new TemporaryFolder();
        using (var first = new ServerProgram(folder.Path)) Assert.EndsWith($"A new world begins in {folder.Path}, because there was none.", first.NextLine());
        if (OperatingSystem.IsWindows()) return;
        using var second = new ServerProgram(folder.Path);
        second.End("TERM");
        Assert.Null(second.NextLine());
    }

    /// <summary>The system administrator may open everybody's files. So that the test also works for him, a folder is where one of the files belongs.</summary>
    [Fact]
    public void A_server_that_cant_write_its_files_names_their_folder()
    {
        using var folder = new TemporaryFolder();
        Directory.CreateDirectory(Path.Combine(folder.Path, "world.db.lock"));
        Assert.Equal($"The server can't start: It can't write its files in {folder.Path}. If they belong to another user, make the server's user their owner, or choose another folder with --data.",
            ServerProgram.FaultOf("--data", folder.Path, "--port", "0"));
    }

    [Fact]
    public void A_server_runs_on_even_if_its_log_is_a_file_on_a_full_disk()
    {
        if (!File.Exists("/dev/full")) return;
        using var folder = new TemporaryFolder();
        using var program = new ServerProgram(folder.Path, "exec > /dev/full 2>&1");
        Device.Until(() => File.Exists(Path.Combine(folder.Path, "server.key")));
        Assert.Equal(0, program.End("TERM"));
    }

    [Fact]
    public void Players_dont_wait_for_a_paused_terminal_and_later_its_log_says_how_many_lines_are_missing()
    {
        if (!OperatingSystem.IsLinux()) return;
        using var folder = new TemporaryFolder();
        using var program = new ServerProgram(folder.Path);
        const int Lines = 2500;
        PauseLog(program, Lines);
        new Device(program.Port).Register();
        var (written, missing) = (0, 0);
        while (written + missing < Lines)
        {
            var line = program.NextLine();
            if (line.Contains("Refused to")) written++;
            if (Regex.Match(line, "paused here, and (\\d+) lines are missing") is { Success: true } gap) missing += int.Parse(gap.Groups[1].Value);
        }
        Assert.NotEqual(0, missing);
    }

    /// <summary>Only the system administrator can make a small disk. Instead, the test forbids the server to make a file longer than a few KB.</summary>
    [Fact]
    public void A_server_that_starts_on_a_full_disk_says_where_room_is_needed()
    {
        if (!OperatingSystem.IsLinux()) return;
        using var folder = new TemporaryFolder();
        using (new TestServer(folder.Path)) { }
        // Without the first setting, .NET itself couldn't start.
        using var program = new ServerProgram(folder.Path, "export DOTNET_EnableWriteXorExecute=0; trap '' XFSZ; ulimit -f 8; exec 2>&1");
        Assert.Equal($"The server can't start: The disk is full: make room for {folder.Path}.", program.FirstLine);
    }

    /// <summary>
    /// A small rented machine may lack the library in which .NET usually looks up languages. The test makes .NET look for a library that doesn't exist.
    /// </summary>
    [Fact]
    public void A_server_runs_without_the_systems_language_library()
    {
        if (OperatingSystem.IsWindows()) return;
        using var folder = new TemporaryFolder();
        using var program = new ServerProgram(folder.Path, "export DOTNET_SYSTEM_GLOBALIZATION_APPLOCALICU=none");
        new Device(program.Port).Register();
    }

    /// <summary>A server that runs alone can't ask the system which letters are the same, as the server in the game's own process could.</summary>
    [Fact]
    public void Whoever_has_registered_with_one_keyboard_can_log_in_with_another_on_a_server_that_runs_alone()
    {
        using var folder = new TemporaryFolder();
        using var program = new ServerProgram(folder.Path);
        foreach (var (typed, name) in new[] { ("Old\u00A0Tom", "Old Tom"), ("Hu\u00EA\u0301 hoa", "Hu\u1EBF hoa"), ("Ju\u0308rgen", "J\u00FCrgen"), ("ﻻمار", "لامار") })
        {
            var device = new Device(program.Port);
            device.Register();
            Assert.Equal(name, device.Ask("ServiceBindAccount", $"\"username\":\"{typed}\",\"nation\":\"DE\"")["username"]?.str);
            foreach (var either in new[] { typed, name })
            {
                device.Name = either;
                Assert.Equal(name, device.LogIn()?["playerInfo"]["username"].str);
            }
        }
    }

    /// <summary>TERM is sent when the system shuts down, HUP when somebody closes the server's terminal.</summary>
    [Theory]
    [InlineData("TERM")]
    [InlineData("TERM", true)]
    [InlineData("HUP")]
    public void A_server_that_is_asked_to_end_closes_its_files_even_if_its_terminal_is_paused(string signal, bool isPaused = false)
    {
        if (OperatingSystem.IsWindows() || isPaused && !OperatingSystem.IsLinux()) return;
        using var folder = new TemporaryFolder();
        // Tests that were started with nohup ignore the signal HUP, and the server would inherit that. So this command makes it react to signals again.
        using var program = new ServerProgram(folder.Path, "env --default-signal true 2> /dev/null && exec env --default-signal \"$0\" \"$@\"");
        new Device(program.Port).Register();
        if (isPaused) PauseLog(program, lines: 1500);
        Assert.Equal(0, program.End(signal));
        Assert.Equal(["server.key", "world.db", "world.db.lock"], Directory.GetFiles(folder.Path).Select(Path.GetFileName).Order());
    }

    /// <summary>
    /// A terminal can be paused, for example by Ctrl+S. Here, nobody reads the log while the server writes the given number of lines, one for each address that sends
    /// nonsense. Long before the last one, the system stops taking them.
    /// </summary>
    private static void PauseLog(ServerProgram program, int lines)
    {
        for (var at = 0; at < lines; at++) new Device(program.Port) { From = new([127, 1, (byte)(at / 250), (byte)(1 + at % 250)]) }.Send([0, 0, 0, 1, 0]);
    }
}
