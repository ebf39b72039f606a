using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>What every client is told besides its replies; set by whoever runs the server.</summary>
public sealed class Notices
{
    /// <summary>"globalStatus" (false while the server is closed, with "maintainHours") and perhaps an "announcement"; null to tell clients nothing.</summary>
    public BSONObject? GlobalSettings { get; set; }

    /// <summary>
    /// Settings of the same form that announce this release. Each client gets them with one reply, except when its player has only just begun. While there are
    /// other settings, those take precedence.
    /// </summary>
    public BSONObject? News { get; set; }

    /// <summary>Where to get a newer version, an https address or "store": clients must get it before they can play.</summary>
    public string? UpgradeAddress { get; set; }
}
