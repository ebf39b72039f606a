using System.Net;

namespace Quorvel.Server;

/// <summary>
/// Work that has to wait, because only a few pieces of it may be done at a time. Each IP address has a queue of its own, and the queues take turns. So an
/// address that asks for too much delays only its own.
/// </summary>
/// <param name="atOnce">How many pieces of work may be done at a time.</param>
/// <param name="threads">
/// For slow work, this must be <see cref="TaskCreationOptions.LongRunning"/>: on a machine with a single processor, everything else would otherwise have to
/// wait for the same thread.
/// </param>
internal sealed class Turns(int atOnce, TaskCreationOptions threads = TaskCreationOptions.None)
{
    private readonly Lock gate = new();
    private readonly Dictionary<IPAddress, Queue<Task>> lines = [];

    /// <summary>The addresses with work, in the order of their turns.</summary>
    private readonly Queue<IPAddress> next = [];
    private int busy;

    public Task<T> Do<T>(IPAddress from, Func<T> work)
    {
        var task = new Task<T>(work, TaskCreationOptions.RunContinuationsAsynchronously);
        lock (gate)
        {
            if (!lines.TryGetValue(from, out var line))
            {
                lines[from] = line = [];
                next.Enqueue(from);
            }
            line.Enqueue(task);
            if (busy == atOnce) return task;
            busy++;
        }
        Task.Factory.StartNew(WorkOff, threads);
        return task;
    }

    private void WorkOff()
    {
        while (Take() is { } work) work.RunSynchronously(TaskScheduler.Default);
    }

    private Task? Take()
    {
        lock (gate)
        {
            if (!next.TryDequeue(out var from))
            {
                busy--;
                return null;
            }
            var line = lines[from];
            var work = line.Dequeue();
            if (line.Count > 0) next.Enqueue(from);
            else lines.Remove(from);
            return work;
        }
    }
}
