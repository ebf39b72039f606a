using System.Collections.Concurrent;
using Quorvel.Engine;

namespace Quorvel.Server;

/// <summary>Tells what was refused and to whom, the same once in ten minutes: who floods the server doesn't flood its log, too.</summary>
internal static class RefusalLog
{
    private const long Silence = 600_000;
    private const int MostKnown = 1000;

    private static readonly ConcurrentDictionary<(string Whom, string What), long> told = [];

    public static void Tell(object whom, string what)
    {
        var (entry, now) = (($"{whom}", what), Environment.TickCount64);
        if (told.TryGetValue(entry, out var last) && now - last < Silence) return;
        if (told.Count >= MostKnown) told.Clear();
        told[entry] = now;
        Log.Info($"Refused to {entry.Item1}: {what}");
    }
}
