using System.Collections.Concurrent;
using System.Net;

namespace Quorvel.Server;

/// <summary>
/// Checks passwords outside the world's turns (see <see cref="World.Do{T}"/>), so that nobody else has to wait. Until the server restarts, a password that
/// has already proven right is accepted without delay. After many wrong passwords from an address, all other passwords from there wait in a queue, and
/// wrong ones are refused only after a delay. An account that was last played from there has a queue of its own, because many players may share an address
/// with whoever guesses. A game that stayed open while the server restarted skips the queue.
/// </summary>
internal sealed class Doorman(World world)
{
    private const int ErrorsForgiven = 20;
    private const long Memory = 600_000;

    /// <summary>The delay before a wrong password is refused, and the longest wait in the queue. Clients don't wait much longer than that.</summary>
    private static readonly TimeSpan late = TimeSpan.FromSeconds(1), longestLine = TimeSpan.FromSeconds(10);

    private readonly ConcurrentDictionary<IPAddress, Visitors> visitors = [];

    /// <summary>Sessions that have skipped the queue. None may do so again until this list is cleared: with the right password, once is enough.</summary>
    private readonly ConcurrentDictionary<string, bool> returned = [];
    private long since = Environment.TickCount64;

    /// <summary>Hashing a password is slow. Only half of the processors may do it at a time, so that the others are free for those who are playing.</summary>
    private readonly SemaphoreSlim hashing = new(Math.Max(1, Environment.ProcessorCount / 2));

    /// <summary>The passwords that wait to be hashed. The addresses take turns.</summary>
    private readonly Turns waiting = new();

    /// <summary>What is known about one address.</summary>
    private sealed class Visitors
    {
        /// <summary>The queue for new passwords.</summary>
        public readonly SemaphoreSlim Line = new(1);

        /// <summary>The queues for passwords that may be guesses, by account. All accounts that weren't last played from there share the queue "".</summary>
        public readonly ConcurrentDictionary<string, SemaphoreSlim> Guesses = [];
        public int Errors;
    }

    /// <summary>Whether the password is the account's.</summary>
    public async Task<bool> Prove(IPAddress from, Session session, string? id, string? password)
    {
        if (await world.Next(from, () => world.Players.Knows(id, password))) return true;
        if (session.Player == id && returned.TryAdd(session.Id, true) && await Work(from, tryIt)) return true;
        var own = From(from);
        // A password counts as wrong until it has proven right: otherwise, an attacker could send many at once before the first is refused.
        var isSuspect = Interlocked.Increment(ref own.Errors) > ErrorsForgiven;
        var fits = isSuspect ? await InLine(own.Guesses.GetOrAdd(await world.Next(from, () => PlayedFrom(from, id)), static _ => new(1)), tryLate) : await Work(from, tryIt);
        if (fits) Interlocked.Decrement(ref own.Errors);
        return fits;

        bool tryIt() => world.Players.Prove(id, password);

        async Task<bool> tryLate()
        {
            if (await Work(from, tryIt)) return true;
            Refusal.Tell($"{from}", "many wrong passwords");
            await Task.Delay(late);
            return false;
        }
    }

    /// <summary>The account's id if it was last played from this address, and not too long ago; otherwise "".</summary>
    private string PlayedFrom(IPAddress from, string? id) =>
        world.Players.Find(id) is { } player && world.Sessions.IsAt(player.Session, from, lately: 30 * Day) ? player.Id : "";

    /// <summary>The hash of a new password. Each address gets only one at a time.</summary>
    public Task<string> Hash(IPAddress from, string password) => InLine(From(from).Line, () => Work(from, () => Password.Hash(password)));

    private Task<T> Work<T>(IPAddress from, Func<T> hash)
    {
        var work = new Task<T>(hash, TaskCreationOptions.RunContinuationsAsynchronously);
        waiting.Add(from, () => work.RunSynchronously(TaskScheduler.Default));
        _ = HashNext();
        return work;
    }

    private async Task HashNext()
    {
        await hashing.WaitAsync();
        // On a machine with a single processor, one hash after another would otherwise keep all other work waiting.
        await Task.Yield();
        try
        {
            waiting.Take()();
        }
        finally
        {
            hashing.Release();
        }
    }

    private static async Task<T> InLine<T>(SemaphoreSlim line, Func<Task<T>> work)
    {
        if (!await line.WaitAsync(longestLine)) throw new OperationCanceledException();
        try
        {
            return await work();
        }
        finally
        {
            line.Release();
        }
    }

    private Visitors From(IPAddress address)
    {
        if (Environment.TickCount64 - Interlocked.Read(ref since) > Memory)
        {
            Interlocked.Exchange(ref since, Environment.TickCount64);
            visitors.Clear();
            returned.Clear();
        }
        return visitors.GetOrAdd(address, static _ => new());
    }
}
