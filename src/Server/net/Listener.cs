using System.Net;
using System.Net.Sockets;
using Quorvel.Engine;

namespace Quorvel.Server;

/// <summary>
/// Accepts the connections to one port, and serves all of them at the same time. An error ends only the connection in which it happens.
/// </summary>
internal sealed class Listener : IDisposable
{
    private readonly TcpListener listener;
    private readonly Connections open;
    private readonly Faults faults;
    private volatile bool ended;

    /// <param name="open">The connections of all ports.</param>
    public Listener(IPAddress address, int port, Connections open, Faults faults)
    {
        (this.open, this.faults) = (open, faults);
        listener = new TcpListener(address, port);
        // The system would otherwise accept only IPv6 at this address.
        if (address.Equals(IPAddress.IPv6Any)) listener.Server.DualMode = true;
        listener.Start();
    }

    public int Port => ((IPEndPoint)listener.LocalEndpoint).Port;

    public void Start(Func<Connection, Task> serve) => _ = Task.Run(() => Accept(serve));

    public void Dispose()
    {
        ended = true;
        listener.Dispose();
    }

    private async Task Accept(Func<Connection, Task> serve)
    {
        while (!ended)
            try
            {
                if (Open(await listener.AcceptTcpClientAsync()) is { } connection) _ = Task.Run(() => Serve(connection, serve));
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

    /// <summary>The connection, or null if the other side has left already.</summary>
    private Connection? Open(TcpClient client)
    {
        try
        {
            var connection = new Connection(client);
            open.Add(connection);
            return connection;
        }
        catch (Exception failure) when (failure is IOException or SocketException or ObjectDisposedException or InvalidOperationException)
        {
            client.Dispose();
            return null;
        }
    }

    private async Task Serve(Connection connection, Func<Connection, Task> serve)
    {
        using (connection)
            try
            {
                if (!ended) await serve(connection);
            }
            catch (Exception failure) when (failure is IOException or SocketException or ObjectDisposedException or OperationCanceledException)
            {
                // The other side left or fell silent.
            }
            catch (InvalidDataException failure)
            {
                Refusal.Tell($"{connection.From}", failure.Message);
            }
            catch (Exception failure)
            {
                if (!ended) faults.Tell("A connection failed", failure);
            }
            finally
            {
                open.Remove(connection);
            }
    }
}
