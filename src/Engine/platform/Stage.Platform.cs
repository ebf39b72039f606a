using System.Diagnostics;

namespace Quorvel.Engine;

/// <summary>The machine that the stage runs on, and the work that must be done before the program ends.</summary>
public sealed partial class Stage
{
    private static readonly TimeSpan LongestShown = TimeSpan.FromSeconds(1);

    private readonly List<QuitWork> quitWork = [];

    public IPlatform Platform { get; set; } = new PlainPlatform();

    public IClipboard Clipboard => Platform.Clipboard;

    public Sound Sound { get; } = new();

    /// <summary>
    /// Registers work that must be done before the program ends, such as saving. It is started on the main thread. The program waits for the
    /// task, but not forever, and the stage goes on running meanwhile. Disposing of the result removes the work again.
    /// </summary>
    public IDisposable BeforeQuit(string name, Func<Task> work)
    {
        var entry = new QuitWork(this, name, work);
        quitWork.Add(entry);
        return entry;
    }

    /// <summary>
    /// Does all work that was registered with <see cref="BeforeQuit"/>. The stage goes on running meanwhile, because the work may need it.
    /// Returns false if the work took longer than the limit. If a part of it fails, the failure is logged and the rest is still done.
    /// </summary>
    /// <param name="hide">
    /// Hides the window. Called when the work is done or, if that takes longer than a second, while it goes on, with the time that the rest may take.
    /// </param>
    public bool Finish(TimeSpan limit, Action<TimeSpan>? hide = null)
    {
        var done = Task.WhenAll(quitWork.ToArray().Select(static entry => entry.Run()));
        var (since, last) = (Stopwatch.StartNew(), TimeSpan.Zero);
        while (!done.Wait(5) && since.Elapsed < limit)
        {
            var now = since.Elapsed;
            Advance((now - last).TotalSeconds);
            last = now;
            if (now < LongestShown) continue;
            hide?.Invoke(limit - since.Elapsed);
            hide = null;
        }
        hide?.Invoke(TimeSpan.Zero);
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
