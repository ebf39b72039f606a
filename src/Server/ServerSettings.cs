using System.Net;

namespace Quorvel.Server;

/// <summary>The choices that are made when the server is started.</summary>
public sealed class ServerSettings
{
    /// <summary>The folder that holds everything that the server stores.</summary>
    public required string Folder { get; init; }

    /// <summary>The address to listen on. By default, only programs on this machine can reach the server.</summary>
    public IPAddress Listen { get; init; } = IPAddress.Loopback;

    /// <summary>The host name to which the server sends its clients. Without one, each client stays with the host that it has reached.</summary>
    public string? PublicHost { get; init; }

    /// <summary>0 stands for any free port. The same goes for the next two settings.</summary>
    public int GamePort { get; init; }
    public int ChatPort { get; init; }
    public int RealTimePort { get; init; }

    /// <summary>The time in milliseconds since 1970.</summary>
    public Func<long> Clock { get; init; } = () => DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();

    /// <summary>How far this start moves the world's time forward. The world keeps this lead over the real time, and later starts can only extend it.</summary>
    public TimeSpan Ahead { get; init; }

    /// <summary>How long a request may wait. After that, the server drops it, because its client gives up after 12 seconds and sends it again.</summary>
    public TimeSpan Patience { get; init; } = TimeSpan.FromSeconds(10);

    /// <summary>Whether players are told what is new in this release.</summary>
    public bool TellsNews { get; init; }

    /// <summary>Whether the server makes backup copies of the world while somebody plays.</summary>
    public bool MakesCopies { get; init; }

    /// <summary>
    /// Whether accounts are never removed, not even those of guests who hardly played and stayed away. The game's own server keeps them all, because its world
    /// belongs to the player.
    /// </summary>
    public bool ForgetsNobody { get; init; }

    /// <summary>Whether new players begin with a palace and without the tutorial, for tests and measurements.</summary>
    public bool ReadyCities { get; init; }
}
