using System.Collections.Concurrent;

namespace Quorvel.Client;

/// <summary>Starts queued jobs in order, at most one per fixed step, so that jobs don't all start at the same time.</summary>
public static class Nucleus
{
    public const int maxThread = 18;

    public static ConcurrentQueue<Gear> waitingQueue { get; private set; } = new();

    /// <summary>The jobs that are running. Used only on the main thread. A finished job stays in the list until the next step.</summary>
    public static List<Gear> runningQueue { get; private set; } = [];

    public static void init() => (waitingQueue, runningQueue) = (new(), []);

    /// <summary>Callable from any thread.</summary>
    public static void addGear(Gear gear) => waitingQueue.Enqueue(gear);

    public static void update()
    {
        runningQueue.RemoveAll(gear => gear.gearUp);
        if (runningQueue.Count >= maxThread || !waitingQueue.TryDequeue(out var next)) return;
        runningQueue.Add(next);
        next.run();
    }

    /// <summary>Starts as many jobs as may run at a time. Call this only while the session is ending, when nobody is playing anymore.</summary>
    public static void hurry()
    {
        while (!waitingQueue.IsEmpty && runningQueue.Count < maxThread) update();
    }

    /// <summary>Whether no job is running or waiting.</summary>
    public static bool isIdle => runningQueue.Count == 0 && waitingQueue.IsEmpty;

    public static bool isRunningQueueEmpty() => runningQueue.Count == 0;
}
