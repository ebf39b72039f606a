namespace Quorvel.Client;

/// <summary>
/// Where the lasting links lead. Replies say so in the open, and one that was damaged on its way may name a server that doesn't exist: then that one
/// and the one named before are tried alternately.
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
