using System.Collections.Concurrent;

namespace Quorvel.Tests;

/// <summary>
/// Disposes of the things that all tests share, the newest first, as soon as the last test has ended. Waiting for the process to exit isn't enough,
/// because it may be killed first.
/// </summary>
public static class Afterwards
{
    private static readonly ConcurrentStack<IDisposable> shared = new();

    static Afterwards() => AppDomain.CurrentDomain.ProcessExit += (_, _) => End();

    public static T Ending<T>(T thing) where T : IDisposable
    {
        shared.Push(thing);
        return thing;
    }

    public static void End()
    {
        while (shared.TryPop(out var thing)) thing.Dispose();
    }
}
