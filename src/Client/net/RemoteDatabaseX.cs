using System.Collections.Concurrent;

namespace Quorvel.Client;

/// <summary>
/// The link to the game server. Commands wait in a queue and are sent one at a time, each over a connection of its own.
/// Their results wait in another queue until the main thread handles them, also one at a time.
/// </summary>
public partial class RemoteDatabaseX
{
    public DataEngine i;

    public SocketCallbackHandler socketCallbackHandler;

    /// <summary>The game server's address, written "host@port", and its two parts. Empty until the first reply.</summary>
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

    /// <summary>The id that the game server gives this session in its first reply. All later requests contain it.</summary>
    public volatile string sessionID = "";

    /// <summary>Whether the server knows the session key and has sent its own keys and checksums.</summary>
    public volatile bool sessionStarted;

    /// <summary>
    /// Replies for the game state. A reply's field "cmd" names the method of <see cref="DataEngine"/> that handles it. A reply
    /// leaves the queue only after it has been handled.
    /// </summary>
    public ConcurrentQueue<BSONObject> nonBlockingResults = new();

    /// <summary>Received files, handled in the same way as <see cref="nonBlockingResults"/>.</summary>
    public ConcurrentQueue<ResponseData> nonBlockingBinaryResults = new();

    /// <summary>The reply about a new brotherhood, until the game state has handled it.</summary>
    public volatile BSONObject broCreaetResult;

    /// <summary>The text of the reply to a registration or log-in, until the game state has handled it.</summary>
    public volatile string reginResultStr;

    /// <summary>The text of the reply after a guest chose a name and password, until the game state has handled it.</summary>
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
