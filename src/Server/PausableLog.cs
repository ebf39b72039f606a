using System.Threading.Channels;
using Quorvel.Engine;

namespace Quorvel.Server;

/// <summary>
/// Adds the time to each line of the log, and writes it on a thread of its own. A terminal can be paused: by Ctrl+S or, on Windows, by a click into it. Without
/// this thread, all players would wait until the terminal goes on.
/// </summary>
internal sealed class PausableLog : IDisposable
{
    private const int MostWaiting = 1000;

    private readonly Channel<(bool Error, string Line)> lines =
        Channel.CreateBounded<(bool Error, string Line)>(new BoundedChannelOptions(MostWaiting) { FullMode = BoundedChannelFullMode.DropWrite });

    private readonly Thread writing;

    public PausableLog()
    {
        var write = Log.Sink;
        writing = new Thread(() =>
        {
            foreach (var (error, line) in lines.Reader.ReadAllAsync().ToBlockingEnumerable()) write(error, line);
        }) { IsBackground = true };
        writing.Start();
        Log.Sink = (error, line) => lines.Writer.TryWrite((error, $"{DateTime.UtcNow:u} {line}"));
    }

    /// <summary>Writes the last lines. If the terminal is paused, they are lost, because the program must end.</summary>
    public void Dispose()
    {
        lines.Writer.Complete();
        writing.Join(TimeSpan.FromSeconds(1));
    }
}
