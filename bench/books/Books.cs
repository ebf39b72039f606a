using System.Diagnostics;

namespace Quorvel.Bench;

/// <summary>
/// Keeps the books of a player who does ordinary deeds while games, replies and connections get lost, and while others attack him. If he has more or less than
/// the sum of what his deeds have cost and brought, that is a fault. The command line may say for how many minutes to play, how many games at a time, and the first
/// game's seed. Each game has a seed of its own, which decides what happens by chance. "seed 17" plays only this game again, and tells each deed.
/// </summary>
static class Books
{
    private const int Rounds = 40;

    public static int Run(string[] args)
    {
        if (args is ["seed", var seed, .. var more]) return Play(int.Parse(seed), more.Length == 0);
        var (minutes, lanes, first) = (Number(0, 1), Number(1, 4), Number(2, 1));
        var (clock, next, games, wrong) = (Stopwatch.StartNew(), first - 1, 0, 0);
        var threads = Enumerable.Range(0, lanes).Select(_ => new Thread(Lane)).ToList();
        threads.ForEach(static lane => lane.Start());
        threads.ForEach(static lane => lane.Join());
        Console.WriteLine($"{wrong} of {games} games with faults");
        return wrong == 0 ? 0 : 1;

        int Number(int at, int usual) => args.Length > at ? int.Parse(args[at]) : usual;

        void Lane()
        {
            while (clock.Elapsed.TotalMinutes < minutes)
            {
                var seed = Interlocked.Increment(ref next);
                using var game = Process.Start(new ProcessStartInfo(Environment.ProcessPath, ["books", "seed", $"{seed}", "briefly"]) { RedirectStandardOutput = true });
                var told = game.StandardOutput.ReadToEnd();
                game.WaitForExit();
                Interlocked.Increment(ref games);
                if (game.ExitCode != 0) Interlocked.Increment(ref wrong);
                Console.WriteLine($"{clock.Elapsed.TotalMinutes:0.0} min, {told.TrimEnd()}");
            }
        }
    }

    private static int Play(int seed, bool tells)
    {
        var clock = Stopwatch.StartNew();
        using var player = new Bookkeeper(tells);
        for (var round = 0; round < Rounds; round++) player.Play(seed * Rounds + round);
        var deeds = string.Join(", ", player.Deeds.Select(static deed => $"{deed.Value} {deed.Key}"));
        Console.WriteLine($"seed {seed}: {player.Faults} faults in {clock.Elapsed.TotalSeconds:0} s; {deeds}");
        return player.Faults == 0 ? 0 : 1;
    }
}
