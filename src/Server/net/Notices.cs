using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>What the server tells every client, whatever the client has asked for.</summary>
public sealed class Notices
{
    /// <summary>"globalStatus" (false while the server is closed, with "maintainHours") and perhaps an "announcement"; null to tell clients nothing.</summary>
    public BSONObject? GlobalSettings { get; set; }

    /// <summary>
    /// Settings of the same form that announce this release. Each session gets them with one reply, if its player began at least a day before the release
    /// came to this server. While there are <see cref="GlobalSettings"/>, clients get those instead.
    /// </summary>
    public BSONObject? News { get; set; }

    /// <summary>
    /// Null, or where to get a newer version: an https address or "store". If this is set, players need the newer version before they can play.
    /// </summary>
    public string? UpgradeAddress { get; set; }
}
