using System.Collections.Concurrent;

namespace Quorvel.Tests;

/// <summary>
/// Disposes of the things that all tests share, the newest first. <see cref="Worlds"/> calls <see cref="End"/> right after the last test, because the
/// process may be killed before it exits by itself. Programs that run no tests, such as the benchmarks, dispose of these things when they exit.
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
