/*
 * Plays a simulated newcomer in steps of five minutes and prints a report on the console. After
 * each step, Run prints the deeds that are new since the last one, and the player's state. When
 * the time is up, Tell sums up the news and the waits from what the player has recorded.
 */
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>Tests the balance for a new player: what he does in his first hour, and where he has to wait.</summary>
static class FirstHour
{
    /// <summary>Plays for an hour, or for the given number of minutes. "--keep FOLDER" saves the city, so that somebody can go on playing there.</summary>
    public static int Run(string[] args)
    {
        // Only the last two arguments count as "--keep" and its folder. Without them, folder stays
        // null, Directory.Exists returns false for it, and Run ends right after the summary.
        var folder = args is [.., "--keep", var chosen] ? Path.GetFullPath(chosen) : null;
        if (Directory.Exists(folder) && Directory.EnumerateFileSystemEntries(folder).Any())
        {
            Console.Error.WriteLine($"There are files in {folder} already. Name a new folder.");
            return 1;
        }
        using var player = new Newcomer(folder);
        var told = 0;
        // The time is rounded up to whole steps: 12 minutes give rounds at 0, 5 and 10, so 15 are
        // played. If the first argument isn't a number, it is 60.
        for (var minute = 0; minute < (args.Length > 0 && int.TryParse(args[0], out var minutes) ? minutes : 60); minute += 5)
        {
            player.Play(5);
            foreach (var (when, deed) in player.Deeds.Skip(told)) Console.WriteLine($"{when,9:0.0}  {deed}");
            told = player.Deeds.Count;
            Console.WriteLine(player);
            Console.WriteLine($"           Scrolls: {string.Join(", ", player.HeldScrolls)}");
        }
        Tell(player);
        if (folder is null) return 0;
        player.Leave();
        Console.WriteLine($"Play on with: dotnet run --project src/Desktop -- --data {folder}");
        return 0;
    }

    private static void Tell(Newcomer player)
    {
        Console.WriteLine("\nSomething new:");
        var (last, pause) = (0.0, (Minutes: 0.0, From: 0.0));
        // The null at the end stands for the end of play, so that the time after the last news
        // counts as a pause, too. With news at minutes 2 and 10 and the end at 15, the pauses are
        // 2, 8 and 5, and the longest starts at minute 2.
        foreach (var moment in player.News.GroupBy(static news => news.Minute).Append(null))
        {
            var minute = moment?.Key ?? player.Minute;
            // Of equally long pauses, the first is kept.
            if (minute - last > pause.Minutes) pause = (minute - last, last);
            last = minute;
            if (moment is not null) Console.WriteLine($"{minute,9:0.0}  {string.Join(", ", moment.Select(static news => news.Text))}");
        }
        Console.WriteLine($"Longest time without anything new: {pause.Minutes:0} min, from minute {pause.From:0}");
        Console.WriteLine($"Longest time without anything to do: {player.LongestWait.Seconds:0} s, from minute {player.LongestWait.Minute:0.0}");
        Console.WriteLine($"All such times together: {player.Waits.Sum(static wait => wait.Minutes):0} min; longer than two minutes: {player.Waits.Count(static wait => wait.Minutes > 2)} of them");
    }
}
