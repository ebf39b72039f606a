using System.Net;
using System.Net.Sockets;

namespace Quorvel.Client;

/// <summary>The choice between IPv4 and IPv6. Never call these methods on the main thread: looking up a host's addresses may take long.</summary>
public partial class RemoteDatabaseX
{
    /// <summary>Whether the link currently uses IPv6 instead of IPv4.</summary>
    public volatile bool ipv6Only;

    public volatile bool serverAllowIPV6 = true;

    /// <summary>
    /// Returns whether to connect over IPv6. This is the case if the host has only IPv6 addresses. If the game forces IPv6 and the server allows it, a single
    /// such address is enough.
    /// </summary>
    public virtual bool isIPV6OnlyByHost(string hostName)
    {
        if (i.ipv6Force && !serverAllowIPV6)
        {
            xDebug.LogRError("服务器禁止使用IPV6，设置ipv6Only为 false");
            return false;
        }

        try
        {
            xDebug.LogRError(" 待检测 ipv6 hostname " + hostName);
            var addresses = Dns.GetHostAddresses(hostName);
            foreach (var address in addresses)
            {
                xDebug.LogRError(hostName + " IP  " + address);
                xDebug.LogRError(IsIPV6(address) ? "IPV6 地址启用" : "IPV4 地址启用");
            }

            if (i.ipv6Force && Array.Exists(addresses, IsIPV6))
            {
                xDebug.LogRError("强制打开IPV6模式 ");
                return true;
            }

            var only = addresses.Length > 0 && Array.TrueForAll(addresses, IsIPV6);
            xDebug.LogRError(only ? "IPV6 only 网络" : "IPV4 V6 混合 网络");
            return only;
        }
        catch (Exception exception)
        {
            xDebug.LogRError("ip 类型检测失败 " + exception);
            return false;
        }
    }

    /// <summary>
    /// Connects over IPv6 or IPv4, as given. Many players have only one of them, so if the host can't be reached, the other one is tried at once. A host that
    /// refuses the connection has been reached.
    /// </summary>
    internal async Task<TcpClient> Reach(string host, int port, bool overIPV6, CancellationToken end = default)
    {
        // A numeric address belongs to only one of the two.
        if (IPAddress.TryParse(host, out var address)) return await Connect(host, port, IsIPV6(address), end);
        try
        {
            return await Connect(host, port, overIPV6, end);
        }
        catch (SocketException failure) when (serverAllowIPV6 && failure.SocketErrorCode != SocketError.ConnectionRefused)
        {
            try
            {
                return await Connect(host, port, !overIPV6, end);
            }
            catch (SocketException other) when (other.SocketErrorCode != SocketError.ConnectionRefused)
            {
            }
            throw;
        }
    }

    protected virtual async Task<TcpClient> Connect(string host, int port, bool overIPV6, CancellationToken end)
    {
        var client = new TcpClient(overIPV6 ? AddressFamily.InterNetworkV6 : AddressFamily.InterNetwork) { NoDelay = true };
        try
        {
            await client.ConnectAsync(host, port, end);
            return client;
        }
        catch
        {
            client.Dispose();
            throw;
        }
    }

    /// <summary>The host's first address of the family in use, or null.</summary>
    public virtual string getIPAddr(string hostURI)
    {
        xDebug.LogRError(" +++++ hostURI " + hostURI);
        var addresses = Dns.GetHostAddresses(hostURI);
        foreach (var address in addresses) xDebug.LogRError(hostURI + " DNS IP " + address);
        return Array.Find(addresses, address => IsIPV6(address) == ipv6Only)?.ToString();
    }

    internal static bool IsOverIPV6(TcpClient client) => client.Client.AddressFamily == AddressFamily.InterNetworkV6;

    private static bool IsIPV6(IPAddress address) => address.AddressFamily == AddressFamily.InterNetworkV6;
}
