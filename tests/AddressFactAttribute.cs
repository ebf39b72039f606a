using System.Net;
using System.Net.Sockets;

namespace Quorvel.Tests;

/// <summary>A test that needs a second address of this machine. If the system doesn't have it, the test is skipped.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class AddressFactAttribute : FactAttribute
{
    public AddressFactAttribute(string address)
    {
        try
        {
            using var listener = new TcpListener(IPAddress.Parse(address), 0);
            listener.Start();
        }
        catch (SocketException failure)
        {
            Skip = $"This machine can't use the address {address}: {failure.Message}";
        }
    }
}
