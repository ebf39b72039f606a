using System.Diagnostics;

namespace Quorvel.Engine;

/// <summary>The machine around the stage, and what must be done before it goes.</summary>
public sealed partial class Stage
{
    private readonly List<QuitWork> quitWork = [];

    public IPlatform Platform { get; set; } = new PlainPlatform();

    public IClipboard Clipboard => Platform.Clipboard;

    public Sound Sound { get; } = new();

    /// <summary>
    /// Has the work done before the program ends, for whoever must save. It starts on the main thread, which goes on meanwhile;
    /// the program waits for the task, but not forever. Disposing of the result cancels it.
    /// </summary>
    public IDisposable BeforeQuit(string name, Func<Task> work)
    {
        var entry = new QuitWork(this, name, work);
        quitWork.Add(entry);
        return entry;
    }

    /// <summary>
    /// Does everything that was registered with <see cref="BeforeQuit"/>, while the stage goes on for those who need it.
    /// False when that took longer than the limit. A failure is logged and stops nothing else.
    /// </summary>
    public bool Finish(TimeSpan limit)
    {
        var done = Task.WhenAll(quitWork.ToArray().Select(static entry => entry.Run()));
        for (var since = Stopwatch.StartNew(); !done.Wait(5) && since.Elapsed < limit;) Advance(0.005);
        return done.IsCompleted;
    }

    private sealed record QuitWork(Stage Stage, string Name, Func<Task> Work) : IDisposable
    {
        public async Task Run()
        {
            try
            {
                await Work();
            }
            catch (Exception exception)
            {
                Log.Error($"{Name} before the end failed", exception);
            }
        }

        public void Dispose() => Stage.quitWork.Remove(this);
    }
}
