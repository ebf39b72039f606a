using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>The balance as a new player feels it: what he does in his first hour, and where he has to wait.</summary>
static class FirstHour
{
    public static int Run(string[] args)
    {
        using var player = new Newcomer();
        var told = 0;
        for (var minute = 0; minute < (args.Length > 0 ? int.Parse(args[0]) : 60); minute += 5)
        {
            player.Play(5);
            foreach (var (when, deed) in player.Deeds.Skip(told)) Console.WriteLine($"{when,9:0.0}  {deed}");
            told = player.Deeds.Count;
            Console.WriteLine(player);
        }
        Console.WriteLine($"Longest time without anything to do: {player.LongestWait.Seconds:0} s, from minute {player.LongestWait.Minute:0.0}");
        return 0;
    }
}
