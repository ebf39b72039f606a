using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Quorvel.Desktop;

/// <summary>Makes Ctrl+C, a closed terminal and the system's wish to end the program do what a closed window does.</summary>
internal sealed class EndSignals : IDisposable
{
    private readonly ManualResetEventSlim ended = new();
    private readonly PosixSignalRegistration[] signals;

    public EndSignals() => signals = Array.ConvertAll(
        [PosixSignal.SIGINT, PosixSignal.SIGTERM, PosixSignal.SIGHUP, PosixSignal.SIGQUIT],
        signal => PosixSignalRegistration.Create(signal, End));

    public void Dispose()
    {
        ended.Set();
        foreach (var signal in signals) signal.Dispose();
    }

    private unsafe void End(PosixSignalContext context)
    {
        context.Cancel = true;
        var quit = new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_QUIT };
        SDL_PushEvent(&quit);
        // Windows ends the program as soon as this returns.
        if (OperatingSystem.IsWindows()) ended.Wait(Game.SaveLimit);
    }
}
