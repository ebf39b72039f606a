/*
 * Runs one of the tools, chosen by the first words of the command line, and returns its result as
 * the exit code. Command lines that fit no pattern go to BenchmarkDotNet, which looks for
 * benchmark classes in the assembly.
 */
using System.Globalization;
using BenchmarkDotNet.Running;
using Quorvel.Bench;

// Set before a tool starts, so that numbers are read and printed alike whatever the system's
// language, also on other threads.
CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
// Patterns are tried from the top, so "war pictures" must stand before "war". "icon" matches only
// without further arguments.
return args switch
{
    ["icon"] => ProgramIcon.Write(),
    ["sprites", .. var rest] => SpriteSheet.Write(rest),
    ["first-hour", .. var rest] => FirstHour.Run(rest),
    ["days", .. var rest] => Days.Run(rest),
    ["casino", .. var rest] => Casino.Run(rest),
    ["cities", .. var rest] => Conquest.Run(rest),
    ["commands", .. var rest] => LostReplies.Run(rest),
    ["heartbeat"] => HeartbeatFrames.Run(),
    ["players", .. var rest] => FullHouse.Run(rest),
    ["city", .. var rest] => City.Write(rest),
    ["matches", .. var rest] => Matches.Run(rest),
    ["memory", .. var rest] => Memory.Run(rest),
    ["news"] => MapNews.Run(),
    ["devices", .. var rest] => Devices.Run(rest),
    ["books", .. var rest] => Books.Run(rest),
    ["presses", .. var rest] => Presses.Run(rest),
    ["lag", .. var rest] => Lag.Run(rest),
    ["ranks", .. var rest] => RankReplies.Run(rest),
    ["start", .. var rest] => StartBench.Run(rest),
    ["kills", .. var rest] => KillBench.Run(rest),
    ["world", .. var rest] => WorldPicture.Write(rest),
    ["war", "pictures", .. var rest] => War.Write(rest),
    ["war", .. var rest] => War.Run(rest),
    ["screens", .. var rest] => ScreenPictures.Write(rest),
    _ => BenchmarkSwitcher.FromAssembly(typeof(SpriteSheet).Assembly).Run(args).Any() ? 0 : 1,
};
