using System.Net;

namespace Quorvel.Server;

/// <summary>
/// Work that has to wait: requests for the world, which handles one at a time, and passwords. Each IP address has a queue of its own, and the queues take
/// turns. So an address that sends too many requests delays only its own.
/// </summary>
internal sealed class Turns
{
    private readonly Lock gate = new();
    private readonly Dictionary<IPAddress, Queue<Action>> lines = [];

    /// <summary>The addresses with work, in the order of their turns.</summary>
    private readonly Queue<IPAddress> next = [];

    public void Add(IPAddress from, Action work)
    {
        lock (gate)
        {
            if (!lines.TryGetValue(from, out var line))
            {
                lines[from] = line = [];
                next.Enqueue(from);
            }
            line.Enqueue(work);
        }
    }

    /// <summary>Takes the next piece of work. Must only be called when there is some.</summary>
    public Action Take()
    {
        lock (gate)
        {
            var from = next.Dequeue();
            var work = lines[from].Dequeue();
            if (lines[from].Count > 0) next.Enqueue(from);
            else lines.Remove(from);
            return work;
        }
    }
}
