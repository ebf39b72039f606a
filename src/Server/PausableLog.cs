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

    private readonly Channel<(bool Error, string Line)> lines;
    private readonly Thread writing;
    private int missing;

    public PausableLog()
    {
        var options = new BoundedChannelOptions(MostWaiting) { FullMode = BoundedChannelFullMode.DropOldest };
        lines = Channel.CreateBounded<(bool Error, string Line)>(options, _ => Interlocked.Increment(ref missing));
        var write = Log.Sink;
        writing = new Thread(() =>
        {
            foreach (var (error, line) in lines.Reader.ReadAllAsync().ToBlockingEnumerable())
            {
                write(error, line);
                // The oldest lines are dropped, so the gap is right after the line at which the terminal was paused.
                if (Interlocked.Exchange(ref missing, 0) is > 0 and var count) write(error, $"The log was paused here, and {count} lines are missing.");
            }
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
