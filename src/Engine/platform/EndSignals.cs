using System.Runtime.InteropServices;
using Microsoft.Win32;

namespace Quorvel.Engine;

/// <summary>Lets the program end in good order on Ctrl+C, when its terminal is closed and when the system ends it. Dispose of this when everything is closed.</summary>
public sealed class EndSignals : IDisposable
{
    private readonly Action end;
    private readonly ManualResetEventSlim ended = new();
    private readonly PosixSignalRegistration[] signals;

    /// <param name="end">Begins to end the program. Called on another thread, and perhaps more than once.</param>
    public EndSignals(Action end)
    {
        this.end = end;
        signals = Array.ConvertAll([PosixSignal.SIGINT, PosixSignal.SIGTERM, PosixSignal.SIGHUP, PosixSignal.SIGQUIT], signal => PosixSignalRegistration.Create(signal, context =>
        {
            context.Cancel = true;
            End();
        }));
        // Programs that can open windows get no signal when Windows shuts down.
        if (OperatingSystem.IsWindows()) SystemEvents.SessionEnded += EndWithSession;
    }

    public void Dispose()
    {
        ended.Set();
        foreach (var signal in signals) signal.Dispose();
        if (OperatingSystem.IsWindows()) SystemEvents.SessionEnded -= EndWithSession;
    }

    private void EndWithSession(object sender, SessionEndedEventArgs session) => End();

    private void End()
    {
        end();
        // Windows ends the program as soon as this returns, or when it takes too long.
        if (OperatingSystem.IsWindows()) ended.Wait();
    }
}
