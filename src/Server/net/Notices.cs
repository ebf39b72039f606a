using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>What every client is told besides its replies; set by whoever runs the server.</summary>
public sealed class Notices
{
    /// <summary>
    /// "globalStatus" (false while the server is closed, with "maintainHours") and perhaps an "announcement"; null tells nothing.
    /// </summary>
    public BSONObject? GlobalSettings { get; set; }

    /// <summary>
    /// The same with an announcement, for one reply to each client whose player didn't begin today; while there are other settings, those take precedence.
    /// </summary>
    public BSONObject? News { get; set; }

    /// <summary>Where to get a newer version, an https address or "store": clients must get it before they can play.</summary>
    public string? UpgradeAddress { get; set; }
}
