using System.Diagnostics;
using System.Net.Sockets;

namespace Quorvel.Tests;

/// <summary>
/// Starts a server again on its old port. The system may have given that port to another test in the meantime, so a failed start is repeated for a while.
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
