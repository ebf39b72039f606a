using System.Collections.Concurrent;
using System.Net;
using System.Runtime.InteropServices;

namespace Quorvel.Server;

/// <summary>
/// All open connections. Each counts as one of the files that the process may have open, so their number is limited. When there are too many, those that have
/// never said anything are ended, the oldest first. If there are only a few of these, the address with the most connections loses those that have been silent
/// the longest. So nobody can keep others out with silent connections, not even if he has many addresses and the others share one.
/// </summary>
internal sealed class Connections : IDisposable
{
    private const int Most = 10_000;

    /// <summary>A third of the files that the process may have open is left for everything else.</summary>
    private const int Spare = 3;

    private readonly int most = (int)Math.Min(Most, OpenFiles() - OpenFiles() / Spare);
    private readonly ConcurrentDictionary<Connection, bool> open = [];
    private readonly Lock clearing = new();

    public void Add(Connection connection)
    {
        open[connection] = true;
        if (open.Count > most) MakeRoom();
    }

    public void Remove(Connection connection) => open.TryRemove(connection, out _);

    /// <summary>Ends all connections. Must be called after all ports have stopped accepting new ones.</summary>
    public void Dispose()
    {
        foreach (var connection in open.Keys) connection.Dispose();
    }

    private void MakeRoom()
    {
        lock (clearing)
        {
            if (open.Count <= most) return;
            var room = 1 + most / 8;
            var ended = open.Keys.Where(static connection => connection.Heard == 0).OrderBy(static connection => connection.Opened).Take(room).ToList();
            if (ended.Count < room) ended = [.. Crowd(open.Keys).OrderBy(static connection => connection.Heard).ThenBy(static connection => connection.Opened).Take(room)];
            foreach (var silent in ended)
            {
                Remove(silent);
                silent.Dispose();
            }
            if (ended.Count > 0) Refusal.Tell($"{Crowd(ended).First().From}", "silent connections, because there is no room for more");
        }
    }

    /// <summary>The connections from the address that has the most of them.</summary>
    private static IEnumerable<Connection> Crowd(IEnumerable<Connection> connections) =>
        connections.GroupBy(static connection => connection.From).MaxBy(static group => group.Count()) ?? Enumerable.Empty<Connection>();

    private static long OpenFiles() =>
        !OperatingSystem.IsWindows() && GetLimit(OperatingSystem.IsMacOS() ? 8 : 7, out var limit) == 0 && limit.Now is > 0 and < int.MaxValue ? limit.Now : int.MaxValue;

    [StructLayout(LayoutKind.Sequential)]
    private struct Limit
    {
        public long Now, Highest;
    }

    [DllImport("libc", EntryPoint = "getrlimit")]
    private static extern int GetLimit(int resource, out Limit limit);
}
