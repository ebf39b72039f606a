namespace Quorvel.Client;

/// <summary>Heartbeats may be as large as the whole database: their content isn't copied, and belongs to the queue from the call on.</summary>
public partial class RemoteDatabaseX
{
    public virtual void heartbeat(BSONObject par) => EnqueueOnce(nameof(heartbeat), par);

    public virtual void heartbeatInit(BSONObject par) => EnqueueOnce(nameof(heartbeatInit), par);

    /// <summary>The command waits or is in flight: another of that name would be ignored.</summary>
    internal bool isQueued(string command)
    {
        lock (queueGate) return cmds.Contains(command);
    }
}
