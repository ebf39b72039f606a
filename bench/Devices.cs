using System.Diagnostics;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>
/// Plays one account on two devices alternately. Prints what was done, and what was lost or doubled. The command line may contain two numbers: how many
/// sessions to play (100 if left out), and a seed for what happens by chance. With "unmarked", deeds don't save their changes themselves, so everything
/// depends on the automatic saving. With "disk", the server's disk is full now and then. With "clock", the server's clock sometimes jumps by a month.
/// </summary>
static class Devices
{
    public static int Run(string[] args)
    {
        var numbers = args.Where(static arg => int.TryParse(arg, out _)).Select(int.Parse).ToArray();
        using var player = new TwoDevices(args.FirstOrDefault(Directory.Exists), numbers.ElementAtOrDefault(1) + 1) { AllowsManualSync = !args.Contains("unmarked"), DiskFills = args.Contains("disk"), ClockJumps = args.Contains("clock") };
        var clock = Stopwatch.StartNew();
        player.Play(numbers.ElementAtOrDefault(0) is > 0 and var given ? given : 100, minutes: 1);
        Console.WriteLine($"{player.Sessions} sessions and {player.Days:0.0} days in {clock.Elapsed.TotalSeconds:0} s: {string.Join(", ", player.Deeds.Select(deed => $"{deed.Value} {deed.Key}"))}");
        Console.WriteLine($"lost after {player.Lost.Count} sudden ends: {player.Lost.Average():0} ms on average, {player.Lost.Max()} ms at most");
        if (player.Refused > 0) Console.WriteLine($"{player.Refused} requests refused");
        Console.WriteLine($"{player.Faults.Count} faults");
        foreach (var fault in player.Faults) Console.WriteLine(fault);
        return player.Faults.Count == 0 ? 0 : 1;
    }
}
