using System.Collections.Concurrent;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>Collects everything that is logged until <see cref="Dispose"/>, which also switches the game's log off again.</summary>
public sealed class LogLines : IDisposable
{
    private readonly Action<bool, string> before = Log.Sink;
    private readonly ConcurrentQueue<(bool Error, string Line)> lines = new();

    public LogLines() => Log.Sink = (error, line) => lines.Enqueue((error, line));

    public IEnumerable<string> Errors => lines.Where(entry => entry.Error).Select(entry => entry.Line);
    public IEnumerable<string> Infos => lines.Where(entry => !entry.Error).Select(entry => entry.Line);

    public void Dispose()
    {
        Log.Sink = before;
        xDebug.allowLog = xDebug.allowRLog = false;
    }
}
