namespace Quorvel.Client;

/// <summary>
/// Heartbeats, which regularly upload what has changed. They may be as large as the whole database, so their content isn't copied. The caller
/// must not change it after the call.
/// </summary>
public partial class RemoteDatabaseX
{
    public virtual void heartbeat(BSONObject par) => EnqueueOnce(nameof(heartbeat), par);

    public virtual void heartbeatInit(BSONObject par) => EnqueueOnce(nameof(heartbeatInit), par);

    /// <summary>Whether a command of this name is waiting or in flight.</summary>
    internal bool isQueued(string command)
    {
        lock (queueGate) return cmds.Contains(command);
    }
}
