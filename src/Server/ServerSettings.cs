using System.Net;

namespace Quorvel.Server;

/// <summary>The choices that are made when the server is started.</summary>
public sealed class ServerSettings
{
    /// <summary>The folder that holds everything that the server stores.</summary>
    public required string Folder { get; init; }

    /// <summary>Only this machine reaches the server, unless another address is given.</summary>
    public IPAddress Listen { get; init; } = IPAddress.Loopback;

    /// <summary>The host name that clients are told. Without one, each is told the address that it has reached.</summary>
    public string? PublicHost { get; init; }

    /// <summary>0 means any free port. This also goes for the two ports below.</summary>
    public int GamePort { get; init; }
    public int ChatPort { get; init; }
    public int RealTimePort { get; init; }

    /// <summary>The time in milliseconds since 1970.</summary>
    public Func<long> Clock { get; init; } = () => DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();

    /// <summary>How far this start moves the world's time forward. The time stays moved, and the next start adds to it.</summary>
    public TimeSpan Ahead { get; init; }

    /// <summary>A request that has waited this long is no longer begun: after 12 seconds, its client gives up and sends it again.</summary>
    public TimeSpan Patience { get; init; } = TimeSpan.FromSeconds(10);

    /// <summary>Players are told what is new in this release.</summary>
    public bool TellsNews { get; init; }

    /// <summary>The world's files are copied every hour.</summary>
    public bool MakesCopies { get; init; }

    /// <summary>The world is the player's own: whoever has begun there finds his city again, however late he comes back.</summary>
    public bool ForgetsNobody { get; init; }

    /// <summary>New players find a palace and are past the tutorial: for tests and measurements.</summary>
    public bool ReadyCities { get; init; }
}
