using System.Collections.Concurrent;

namespace Quorvel.Tests;

/// <summary>Ends what all tests share, the newest first: a test run's process is killed before it could do so at its exit.</summary>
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
