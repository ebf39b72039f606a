using System.Net;
using System.Net.Sockets;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A plain connection to a listener on this machine, for trying out the network by hand. Commands don't use it.</summary>
public partial class RemoteDatabaseX
{
    public TcpClient client;
    public NetworkStream stream;

    public virtual void initConnect()
    {
        client = new TcpClient { ReceiveTimeout = 5000, SendTimeout = 5000 };
        client.Connect(IPAddress.Loopback, 3899);
        stream = client.GetStream();
    }

    public virtual void closeConnection()
    {
        client?.Dispose();
        (client, stream) = (null, null);
    }
}

/// <summary>Holds a link that hasn't been started.</summary>
public class RC : Behaviour
{
    public RemoteDatabaseX r;

    public override void OnStarted() => r = new RemoteDatabaseX();
}
