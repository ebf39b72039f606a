using System.Collections.Concurrent;

namespace Quorvel.Client;

/// <summary>
/// The link to the game server. Commands wait in a queue and are sent one at a time, each over a connection of its own;
/// results wait for the main thread, which takes them one by one.
/// </summary>
public partial class RemoteDatabaseX
{
    public DataEngine i;

    /// <summary>Has an operation for each command's request and one for its reply.</summary>
    public SocketCallbackHandler socketCallbackHandler;

    /// <summary>The game server's own address, as address@port, and its parts; empty until the first reply.</summary>
    public volatile string xioServerURI = "";
    public volatile string xioServerAddr = "";
    public volatile int xioServerPort;

    /// <summary>The chat server.</summary>
    public volatile string msgServerURI = "";
    public volatile string msgServerAddr = "";
    public volatile int msgServerPort;

    /// <summary>The real-time server.</summary>
    public volatile string rtsServerURI = "";
    public volatile string rtsServerAddr = "";
    public volatile int rtsServerPort;

    /// <summary>Identifies the session in every request after the second.</summary>
    public volatile string sessionID = "";

    /// <summary>The server knows the session key, and its own keys and checksums have arrived.</summary>
    public volatile bool sessionStarted;

    /// <summary>
    /// Replies for the game state; "cmd" names the operation that handles the reply. The
    /// first reply stays in the queue until it has been handled.
    /// </summary>
    public ConcurrentQueue<BSONObject> nonBlockingResults = new();

    /// <summary>Received files, handled in the same way as <see cref="nonBlockingResults"/>.</summary>
    public ConcurrentQueue<ResponseData> nonBlockingBinaryResults = new();

    /// <summary>The reply about a new brotherhood, until the game state takes it.</summary>
    public volatile BSONObject broCreaetResult;

    /// <summary>The reply's text after a registration or log-in, until the game state takes it.</summary>
    public volatile string reginResultStr;

    /// <summary>The reply's text after an account was bound to a name, until the game state takes it.</summary>
    public volatile string bindAccountResultStr;

    /// <summary>Starts the link: makes the session key and queues the handshake.</summary>
    public virtual void init()
    {
        socketCallbackHandler = new SocketCallbackHandler { i = i };
        generateSessionAESKey();
        pelmo();
        handshake();
        buildtrust();
        secureTunnelTest();
    }
}
