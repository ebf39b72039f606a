using System.Diagnostics;
using System.Net.Sockets;

namespace Quorvel.Tests;

/// <summary>
/// Starts a server again at its old port. In the meantime, the system may have given the port to another test, so this tries again until the port is free.
/// </summary>
public static class SamePort
{
    public static T Start<T>(Func<T> server)
    {
        for (var since = Stopwatch.StartNew(); ; Thread.Sleep(50))
        {
            try
            {
                return server();
            }
            catch (SocketException failure) when (failure.SocketErrorCode == SocketError.AddressAlreadyInUse && since.Elapsed < Device.Patience)
            {
            }
        }
    }
}
