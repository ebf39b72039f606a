using System.Net;

namespace Quorvel.Server;

/// <summary>The choices that are made when the server is started.</summary>
public sealed class ServerSettings
{
    /// <summary>Holds everything that the server stores.</summary>
    public required string Folder { get; init; }

    /// <summary>Only this machine reaches the server, unless another address is given.</summary>
    public IPAddress Listen { get; init; } = IPAddress.Loopback;

    /// <summary>The host's name for clients; without one, they are told the address that they reached.</summary>
    public string? PublicHost { get; init; }

    /// <summary>0 takes a free port, here and below.</summary>
    public int GamePort { get; init; }
    public int ChatPort { get; init; }
    public int RealTimePort { get; init; }

    /// <summary>The time in milliseconds since 1970.</summary>
    public Func<long> Clock { get; init; } = () => DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();

    /// <summary>Moves the world's time on, for good: each start adds to what earlier ones have added.</summary>
    public TimeSpan Ahead { get; init; }

    /// <summary>Nothing is begun for a client that has waited this long: after 12 seconds it gives up, and asks again.</summary>
    public TimeSpan Patience { get; init; } = TimeSpan.FromSeconds(10);

    /// <summary>Players are told what this release brings.</summary>
    public bool TellsNews { get; init; }

    /// <summary>The world's files are copied every hour.</summary>
    public bool MakesCopies { get; init; }

    /// <summary>The world is the player's own: whoever has begun there finds his city again, however late he comes back.</summary>
    public bool ForgetsNobody { get; init; }

    /// <summary>New players find a palace and are past the tutorial: for tests and measurements.</summary>
    public bool ReadyCities { get; init; }
}
