using System.Collections.Concurrent;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Server;

/// <summary>Ends a service without a change; the client gets the reason, one of those it has a text for.</summary>
internal sealed class Refusal(string reason) : Exception(reason)
{
    private const int Minute = 60_000, Most = 1000;

    private static readonly ConcurrentDictionary<(string Player, string What), long> told = [];

    /// <summary>For what no game asks.</summary>
    public static Refusal To(Player player, string what)
    {
        Tell(player, what);
        return new("verificationFailed");
    }

    /// <summary>The log says what somebody didn't get: in one line, however often he tries it within a minute.</summary>
    public static void Tell(Player player, string what)
    {
        var now = Environment.TickCount64;
        if (told.TryGetValue((player.Id, what), out var last) && now - last < Minute) return;
        if (told.Count >= Most) told.Clear();
        told[(player.Id, what)] = now;
        Log.Info($"Refused to {player.Name} ({player.Id}): {what}");
    }
}
