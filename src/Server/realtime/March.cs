using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Soldiers on their way to a place. An accelerated march is a new record of the same march.</summary>
/// <param name="Number">Of two marches that arrive at the same moment, the one that was ordered first comes first.</param>
internal sealed record March(string Id, long Number, string Owner, string Source, string Target, Corps Soldiers, long Begin, long End)
{
    public string Channel { get; init; } = "";

    /// <summary>Beaten, they seek shelter and attack nobody.</summary>
    public bool Retreats { get; init; }

    /// <summary>How many fell in the fight that they lost, as attackers or as holders of the place; null for all others.</summary>
    public BSONObject? Fallen { get; init; }

    /// <summary>The place where they were beaten was their owner's.</summary>
    public bool Held { get; init; }

    /// <summary>They have arrived, and fight or wait for their turn.</summary>
    public bool IsThere { get; init; }
}
