using System.Collections.Concurrent;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Server;

/// <summary>
/// Thrown to refuse a request. Nothing that the request has changed is kept. The client gets the reason, which must be one of those for which it has a text.
/// </summary>
internal sealed class Refusal(string reason) : Exception(reason)
{
    private const int Most = 1000;

    private static readonly ConcurrentDictionary<(string Whom, string What), long> told = [];

    /// <summary>Refuses a request that no honest game makes, and logs it.</summary>
    public static Refusal To(Player player, string what)
    {
        Tell(player, what);
        return new("verificationFailed");
    }

    public static void Tell(Player player, string what) => Tell($"{player.Name} ({player.Id})", what);

    /// <summary>Logs a refusal. If the same player or client tries the same thing again within a minute, it isn't logged again.</summary>
    /// <param name="whom">The player's name and id, or the client's address if the player isn't known.</param>
    public static void Tell(string whom, string what)
    {
        var now = Environment.TickCount64;
        if (told.TryGetValue((whom, what), out var last) && now - last < Minute) return;
        if (told.Count >= Most) told.Clear();
        told[(whom, what)] = now;
        Log.Info($"Refused to {whom}: {what}");
    }
}
