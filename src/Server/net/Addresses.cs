using System.Net;

namespace Quorvel.Server;

/// <summary>The addresses of the three links, as the server tells them to clients. The ports can be changed to make clients connect through a relay.</summary>
public sealed class Addresses(int game, int chat, int realTime)
{
    public int Game { get; set; } = game;
    public int Chat { get; set; } = chat;
    public int RealTime { get; set; } = realTime;

    public string? Host { get; init; }

    /// <summary>The address of a link, for a client that has reached the server at the given address.</summary>
    public string Of(int port, IPAddress reached) =>
        $"{Host ?? (reached.IsIPv4MappedToIPv6 ? reached.MapToIPv4() : reached).ToString()}@{port}";
}
