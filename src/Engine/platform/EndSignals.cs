using System.Runtime.InteropServices;
using Microsoft.Win32;

namespace Quorvel.Engine;

/// <summary>
/// Lets the program end properly on Ctrl+C, when its terminal is closed, and when the system shuts down. Dispose
/// of this after everything else has been closed.
/// </summary>
public sealed class EndSignals : IDisposable
{
    private readonly Action end;
    private readonly ManualResetEventSlim ended = new();
    private readonly PosixSignalRegistration[] signals;

    /// <param name="end">Asks the program to end. It is called on another thread, and may be called more than once.</param>
    public EndSignals(Action end)
    {
        this.end = end;
        signals = Array.ConvertAll([PosixSignal.SIGINT, PosixSignal.SIGTERM, PosixSignal.SIGHUP, PosixSignal.SIGQUIT], signal => PosixSignalRegistration.Create(signal, context =>
        {
            context.Cancel = true;
            End();
        }));
        // When Windows shuts down, it sends no signal to programs that can open windows, only this event.
        if (OperatingSystem.IsWindows()) SystemEvents.SessionEnded += EndWithSession;
    }

    /// <summary>Whether the system has asked the program to end.</summary>
    public bool HaveCome { get; private set; }

    public void Dispose()
    {
        ended.Set();
        foreach (var signal in signals) signal.Dispose();
        if (OperatingSystem.IsWindows()) SystemEvents.SessionEnded -= EndWithSession;
    }

    private void EndWithSession(object sender, SessionEndedEventArgs session) => End();

    private void End()
    {
        HaveCome = true;
        end();
        // Windows ends the program as soon as this method returns, or if it takes too long.
        if (OperatingSystem.IsWindows()) ended.Wait();
    }
}
