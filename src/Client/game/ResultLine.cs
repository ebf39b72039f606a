using System.Collections.Concurrent;

namespace Quorvel.Client;

/// <summary>
/// Takes results, such as a server's replies, from a queue, one at a time and in order. Each result is handled by a
/// method, its operation, and is finished when the operation has returned. If the operation has called <see cref="Hold"/>,
/// the result is finished only when the operation calls <see cref="Finish"/>. A result that isn't finished after half a
/// minute is given up. A finished result is removed in one step, and the next result follows in the step after that.
/// </summary>
public sealed class ResultLine<T>(string name) where T : class
{
    private const float LongestWork = 30;

    private readonly Lock gate = new();
    private T present;
    private bool finished, held;
    private float seconds;

    /// <summary>Whether a result has been handed over and is still in the queue.</summary>
    public bool Running => present != null;

    /// <summary>Whether the present result is finished or was given up.</summary>
    public bool Finished
    {
        get => finished;
        set
        {
            lock (gate) finished = value && present != null;
        }
    }

    /// <summary>Seconds since the result was handed over.</summary>
    public float Seconds { get => seconds; set => seconds = value; }

    /// <summary>
    /// Call this once in each fixed step, on the main thread. Returns the next result for the caller to hand to its operation, or null.
    /// </summary>
    public T Step(ConcurrentQueue<T> results, float step)
    {
        T next = null;
        if (present == null) next = Begin(results);
        else if (finished) End(results);
        else if (seconds >= LongestWork)
        {
            xDebug.LogError(name + " 处理 出现执行超时，强行结束");
            Finish(present);
        }

        seconds += step;
        return next;
    }

    /// <summary>Called by an operation that goes on working after it has returned.</summary>
    public void Hold(T result)
    {
        lock (gate) held |= ReferenceEquals(result, present);
    }

    /// <summary>Called when the operation has returned. Its result is then finished, unless it is held.</summary>
    public void Return(T result)
    {
        lock (gate) finished |= !held && ReferenceEquals(result, present);
    }

    /// <summary>Callable from any thread. Does nothing for a result that was given up, so the next one isn't finished by mistake.</summary>
    public void Finish(T result)
    {
        lock (gate) finished |= ReferenceEquals(result, present);
    }

    private T Begin(ConcurrentQueue<T> results)
    {
        if (!results.TryPeek(out var next)) return null;
        lock (gate) present = next;
        seconds = 0;
        return next;
    }

    private void End(ConcurrentQueue<T> results)
    {
        lock (gate) (present, finished, held) = (null, false, false);
        results.TryDequeue(out _);
    }
}
