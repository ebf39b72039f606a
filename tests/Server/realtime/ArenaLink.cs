using System.Net;
using System.Net.Sockets;
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>The connection that a device keeps open to the real-time server, and the device's copy of the map.</summary>
public sealed class ArenaLink : IDisposable
{
    private readonly TcpClient client = new();
    private readonly TestServer server;
    private readonly Device device;

    public ArenaLink(TestServer server, Device device)
    {
        (this.server, this.device) = (server, device);
        device.Ask("ServiceInitRTSSession", "\"sessionKey\":\"x\"");
        client.Connect(IPAddress.Loopback, server.Server.Addresses.RealTime);
        client.GetStream().ReadTimeout = (int)Device.Patience.TotalMilliseconds;
        Assert.Empty(Say("InitRTSSessionPhase2"));
    }

    /// <summary>The map that the device has fetched, updated with all news since then.</summary>
    public BSONObject Map { get; private set; }

    public long Bytes { get; private set; }

    public BSONObject Fetch(string uaid) =>
        Map = device.Ask("ServiceRTSOperation", $"\"cmd\":\"getRTSArenaStandardData\",\"uaid\":\"{uaid}\"")["activeArenaData"];

    /// <summary>Returns everything that the server has sent since the last request, and updates the device's copy of the map.</summary>
    public List<BSONObject> Hear()
    {
        server.Server.TellNews();
        var news = Say("Heartbeat");
        foreach (var update in news.Where(message => Map is not null && message["uaid"].str == Map["ctl"]["uaid"].str).SelectMany(static message => message["updates"].list)) Change(update);
        return news;
    }

    /// <summary>Sends a request, and returns what came before the answer.</summary>
    private List<BSONObject> Say(string service)
    {
        var stream = client.GetStream();
        stream.Write(Frame.Join(new BSONObject($"{{\"c\":\"valor\",\"v\":\"1\",\"u\":\"{device.Uuid}\"}}"), Frame.Seal(new BSONObject($"{{\"ServiceName\":\"{service}\"}}"), device.Key)));
        var before = new List<BSONObject>();
        while (true)
        {
            var frame = Wire.Read(stream).Result;
            Bytes += frame.Length;
            var message = Frame.Open(Frame.Split(frame.AsSpan(Frame.LengthSize)).Secret, device.Key);
            Assert.True(message["serverTime"].n > 0);
            if (message["ServiceName"].str == service) return before;
            before.Add(message);
        }
    }

    private void Change(BSONObject update)
    {
        var (names, value) = (update["key"].str.Split('.'), update["value"]);
        var parent = names[..^1].Aggregate(Map, static (tree, name) => tree?[name]);
        Assert.True(parent is not null, $"The map has no place for {update.Print()}");
        if (update["cmd"].str == "remove") parent[names[^1]].RemoveField(value.str);
        else parent.SetField(names[^1], value is { IsString: true, str: ['{', ..] text } ? new BSONObject(text.Replace("\\\"", "\"")) : value);
    }

    public void Dispose() => client.Dispose();
}
