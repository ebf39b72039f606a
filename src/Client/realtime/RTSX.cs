using System.Collections.Concurrent;

namespace Quorvel.Client;

/// <summary>The lasting link to the real-time server.</summary>
public class RTSX
{
    public DataEngine i;

    /// <summary>Replies for the game state; "ServiceName" tells the operation.</summary>
    public ConcurrentQueue<BSONObject> nonBlockingResults = new();

    /// <summary>The server owes an answer to the last heartbeat, for so many seconds now.</summary>
    public bool heartbeatWaiting;
    public float heartbeatWaitingTimer;

    public virtual void init()
    {
    }

    public virtual void closeConnection()
    {
    }

    public bool isConnected;

    /// <summary>Greets the server: it forgets what it has told this device of arenas.</summary>
    public virtual void addInitMsg()
    {
    }

    /// <summary>Once a fixed step.</summary>
    public virtual void update()
    {
    }
}
