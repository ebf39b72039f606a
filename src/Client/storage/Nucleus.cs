using System.Collections.Concurrent;

namespace Quorvel.Client;

/// <summary>Starts queued jobs in their order, at most one per fixed step, so that a burst of them doesn't start at once.</summary>
public static class Nucleus
{
    public const int maxThread = 18;

    public static ConcurrentQueue<Gear> waitingQueue { get; private set; } = new();

    /// <summary>Touched on the main thread only. A finished job keeps its place until the next step.</summary>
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

    /// <summary>Starts as many jobs as there is room for, once nobody is playing anymore.</summary>
    public static void hurry()
    {
        while (!waitingQueue.IsEmpty && runningQueue.Count < maxThread) update();
    }

    /// <summary>No job runs or waits.</summary>
    public static bool isIdle => runningQueue.Count == 0 && waitingQueue.IsEmpty;

    public static bool isRunningQueueEmpty() => runningQueue.Count == 0;
}
