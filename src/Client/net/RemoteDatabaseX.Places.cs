namespace Quorvel.Client;

/// <summary>
/// The addresses of the chat server and the real-time server. Replies name them without encryption, and a damaged reply may name a server
/// that doesn't exist. Therefore a link that can't connect alternates between the newest address and the one before it.
/// </summary>
public partial class RemoteDatabaseX
{
    private readonly Lock places = new();
    private (string Host, int Port) formerMsgServer, formerRtsServer;

    internal void meetMsgServer((string Host, int Port) named)
    {
        lock (places)
            if ((msgServerAddr, msgServerPort) is var known && known != named) (formerMsgServer, msgServerAddr, msgServerPort) = (known, named.Host, named.Port);
    }

    internal void meetRtsServer((string Host, int Port) named)
    {
        lock (places)
            if ((rtsServerAddr, rtsServerPort) is var known && known != named) (formerRtsServer, rtsServerAddr, rtsServerPort) = (known, named.Host, named.Port);
    }

    internal void seekMsgServer()
    {
        lock (places)
            if (!string.IsNullOrEmpty(formerMsgServer.Host)) meetMsgServer(formerMsgServer);
    }

    internal void seekRtsServer()
    {
        lock (places)
            if (!string.IsNullOrEmpty(formerRtsServer.Host)) meetRtsServer(formerRtsServer);
    }
}
