using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>What the server tells every client, whatever the client has asked for.</summary>
public sealed class Notices
{
    /// <summary>
    /// What clients are told about the server, or null. While the server is closed, "globalStatus" is false, and "maintainHours" says for how long. There can
    /// also be an "announcement".
    /// </summary>
    public BSONObject? GlobalSettings { get; set; }

    /// <summary>
    /// The announcement of this release, in the same form as <see cref="GlobalSettings"/>. It is sent once in each session, but only to players who joined at
    /// least a day before the release came to this server. While there are global settings, clients get those instead.
    /// </summary>
    public BSONObject? News { get; set; }

    /// <summary>
    /// Null, or where to get a newer version: an https address or "store". If this is set, players need the newer version before they can play.
    /// </summary>
    public string? UpgradeAddress { get; set; }
}
