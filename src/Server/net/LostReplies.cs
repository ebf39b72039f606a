using System.Collections.Concurrent;
using System.Security.Cryptography;

namespace Quorvel.Server;

/// <summary>
/// Keeps the last reply of each session until the client has taken it. This is for clients that don't number their requests. A client that missed its reply
/// sends the very same request again and gets the same reply, so nothing is done twice.
/// </summary>
internal sealed class LostReplies
{
    private const int Most = 1000;

    /// <summary>How long a reply is kept, in milliseconds.</summary>
    private const long Kept = 120_000;

    private readonly ConcurrentDictionary<string, Delivery> deliveries = [];

    private sealed record Delivery(string Request, byte[] Reply, Task<bool> Taken, long Since);

    /// <summary>The reply that the client missed, or null if the request comes for the first time or its reply was taken.</summary>
    public async Task<byte[]?> Find(string session, byte[] request) =>
        deliveries.TryGetValue(session, out var earlier) && earlier.Request == Sum(request) && !await earlier.Taken ? earlier.Reply : null;

    /// <summary>Keeps a reply until the client has taken it.</summary>
    /// <param name="taken">Whether the client has taken the reply. This is known when the delivery has ended.</param>
    public async Task Watch(string session, byte[] request, byte[] reply, Task<bool> taken)
    {
        foreach (var old in deliveries.Where(entry => Environment.TickCount64 - entry.Value.Since > Kept)) deliveries.TryRemove(old);
        if (deliveries.Count >= Most) deliveries.TryRemove(deliveries.MinBy(static entry => entry.Value.Since));
        var delivery = KeyValuePair.Create(session, new Delivery(Sum(request), reply, taken, Environment.TickCount64));
        deliveries[delivery.Key] = delivery.Value;
        if (await taken) deliveries.TryRemove(delivery);
    }

    private static string Sum(byte[] request) => Convert.ToBase64String(SHA256.HashData(request));
}
