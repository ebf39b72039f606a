using System.Collections.Concurrent;
using System.Net;

namespace Quorvel.Server;

/// <summary>
/// Checks passwords outside the world's turns (see <see cref="World.Do{T}"/>), so that nobody else has to wait. The passwords of guests are accepted without
/// delay, and so is each password that has already proven right since the server's start. After many wrong passwords from an address, all other passwords from
/// there wait in a queue, and wrong ones are refused only after a delay. Many players may share an address with whoever guesses. So an account that was last
/// played from there has a queue of its own, and a game that stayed open while the server restarted skips the queue.
/// </summary>
internal sealed class Doorman(World world)
{
    private const int ErrorsForgiven = 20;
    private const long Memory = 600_000;

    /// <summary>The delay before a wrong password is refused, and the longest wait in the queue. Clients don't wait much longer than that.</summary>
    private static readonly TimeSpan late = TimeSpan.FromSeconds(1), longestLine = TimeSpan.FromSeconds(10);

    /// <summary>Each address has a queue for each account that was last played from there, one for new passwords, and one for all other accounts.</summary>
    private readonly ConcurrentDictionary<(IPAddress From, string Account), Line> lines = [];
    private const string New = "new", Other = "";

    /// <summary>Sessions that have skipped the queue. None may do so again until this list is cleared: with the right password, once is enough.</summary>
    private readonly ConcurrentDictionary<string, bool> returned = [];
    private long since = Environment.TickCount64;

    /// <summary>Hashing a password is slow. Only half of the processors may do it at a time, so that the others are free for those who are playing.</summary>
    private readonly Turns hashing = new(Math.Max(1, Environment.ProcessorCount / 2), TaskCreationOptions.LongRunning);

    private sealed class Line
    {
        public readonly SemaphoreSlim Turn = new(1);
        public int Errors;
    }

    /// <summary>Whether the password is the account's.</summary>
    public async Task<bool> Prove(IPAddress from, Session session, string? id, string? password)
    {
        if (await world.Next(from, () => world.Players.Knows(id, password) ? null : PlayedFrom(from, id)) is not { } account) return true;
        if (session.Player == id && returned.TryAdd(session.Id, true) && await tryIt()) return true;
        var line = LineOf(from, account);
        // A password counts as wrong until it has proven right: otherwise, an attacker could send many at once before the first is refused.
        var isSuspect = Interlocked.Increment(ref line.Errors) > ErrorsForgiven;
        var fits = isSuspect ? await InLine(line, tryLate) : await tryIt();
        if (fits) Interlocked.Decrement(ref line.Errors);
        return fits;

        // When hundreds come back at once after a restart, many clients give up waiting and ask again. By then, their first request may have proven the password.
        Task<bool> tryIt() => hashing.Do(from, () => world.Players.Knows(id, password) || world.Players.Prove(id, password));

        async Task<bool> tryLate()
        {
            if (await tryIt()) return true;
            Refusal.Tell($"{from}", "many wrong passwords");
            await Task.Delay(late);
            return false;
        }
    }

    /// <summary>The hash of a new password. Each address gets only one at a time.</summary>
    public Task<string> Hash(IPAddress from, string password) => InLine(LineOf(from, New), () => hashing.Do(from, () => Password.Hash(password)));

    private static async Task<T> InLine<T>(Line line, Func<Task<T>> work)
    {
        if (!await line.Turn.WaitAsync(longestLine)) throw new OperationCanceledException();
        try
        {
            return await work();
        }
        finally
        {
            line.Turn.Release();
        }
    }

    /// <summary>The account's id if it was last played from this address, and not too long ago.</summary>
    private string PlayedFrom(IPAddress from, string? id) =>
        world.Players.Find(id) is { } player && world.Sessions.IsAt(player.Session, from, lately: 30 * Day) ? player.Id : Other;

    private Line LineOf(IPAddress from, string account)
    {
        if (Environment.TickCount64 - Interlocked.Read(ref since) > Memory)
        {
            Interlocked.Exchange(ref since, Environment.TickCount64);
            lines.Clear();
            returned.Clear();
        }
        return lines.GetOrAdd((from, account), static _ => new());
    }
}
