using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using Quorvel.Engine;

namespace Quorvel.Server;

/// <summary>Accepts the connections of one port and serves each by itself; whatever goes wrong with one ends only that one.</summary>
internal sealed class Listener : IDisposable
{
    private readonly TcpListener listener;
    private readonly ConcurrentDictionary<Connection, bool> open = [];
    private volatile bool ended;

    public Listener(IPAddress address, int port)
    {
        listener = new TcpListener(address, port);
        // Started again, the server gets its port back at once, while the system still remembers the old connections.
        if (!OperatingSystem.IsWindows()) listener.Server.SetSocketOption(SocketOptionLevel.Socket, SocketOptionName.ReuseAddress, true);
        listener.Start();
    }

    public int Port => ((IPEndPoint)listener.LocalEndpoint).Port;

    public void Start(Func<Connection, Task> serve) => _ = Task.Run(() => Accept(serve));

    public void Dispose()
    {
        ended = true;
        listener.Dispose();
        foreach (var connection in open.Keys) connection.Dispose();
    }

    private async Task Accept(Func<Connection, Task> serve)
    {
        while (!ended)
            try
            {
                _ = Serve(await listener.AcceptTcpClientAsync(), serve);
            }
            catch (Exception failure) when (!ended)
            {
                Log.Error("A connection can't be accepted", failure);
                await Task.Delay(100);
            }
            catch (Exception)
            {
                return;
            }
    }

    private async Task Serve(TcpClient client, Func<Connection, Task> serve)
    {
        Connection connection = null;
        using (client)
            try
            {
                connection = new Connection(client);
                open[connection] = true;
                if (!ended) await serve(connection);
            }
            catch (Exception failure) when (failure is IOException or SocketException or ObjectDisposedException or OperationCanceledException or InvalidDataException)
            {
                // The other side left, fell silent or sent no frame.
            }
            catch (Exception failure)
            {
                if (!ended) Log.Error("A connection failed", failure);
            }
            finally
            {
                if (connection is not null) open.TryRemove(connection, out bool _);
            }
    }
}
