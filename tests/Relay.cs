/*
 * Forwards TCP connections from another address to the server on the loopback address, port by
 * port. The constructor starts a listener for each of the three ports, Listen accepts connections
 * until its listener is disposed, and Carry copies the bytes of one connection both ways.
 */
using System.Net;
using System.Net.Sockets;

namespace Quorvel.Tests;

/// <summary>
/// A router in front of a server: it has an address of its own, and forwards the server's three ports without changing their numbers.
/// </summary>
public sealed class Relay : IDisposable
{
    private readonly List<TcpListener> listeners = [];

    public Relay(TestServer server, string address)
    {
        // The address must belong to this machine and have these ports free, or Start throws.
        foreach (var port in new[] { server.Server.Addresses.Game, server.Server.Addresses.Chat, server.Server.Addresses.RealTime })
        {
            var listener = new TcpListener(IPAddress.Parse(address), port);
            listener.Start();
            listeners.Add(listener);
            _ = Listen(listener, port);
        }
    }

    public void Dispose() => listeners.ForEach(listener => listener.Dispose());

    private static async Task Listen(TcpListener listener, int port)
    {
        // Disposing the listener makes the pending accept throw, which is how this endless loop
        // ends.
        try
        {
            while (true) _ = Carry(await listener.AcceptTcpClientAsync(), port);
        }
        catch (Exception exception) when (exception is ObjectDisposedException or SocketException or InvalidOperationException)
        {
        }
    }

    private static async Task Carry(TcpClient near, int port)
    {
        using (near)
        using (var far = new TcpClient())
            try
            {
                await far.ConnectAsync(IPAddress.Loopback, port);
                // WhenAny returns the copy that ends first, and the second await rethrows its
                // failure. Both connections are then closed, so when one side hangs up, the other
                // is cut off too.
                await await Task.WhenAny(near.GetStream().CopyToAsync(far.GetStream()), far.GetStream().CopyToAsync(near.GetStream()));
            }
            catch (Exception exception) when (exception is IOException or SocketException)
            {
            }
    }
}
