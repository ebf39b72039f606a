using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Soldiers on their way to a place. When a march is accelerated, a copy with an earlier end replaces it.</summary>
/// <param name="Number">Rises with each order. If two marches arrive at the same moment, the one with the lower number comes first.</param>
internal sealed record March(string Id, long Number, string Owner, string Source, string Target, Corps Soldiers, long Begin, long End)
{
    public string Channel { get; init; } = "";

    /// <summary>Whether the soldiers have been beaten. Then they seek shelter and attack nobody.</summary>
    public bool Retreats { get; init; }

    /// <summary>How many soldiers the owner lost in the fight in which he was beaten. Null otherwise.</summary>
    public BSONObject? Fallen { get; init; }

    /// <summary>Whether the place where the soldiers were beaten belonged to their owner.</summary>
    public bool Held { get; init; }

    /// <summary>Whether the soldiers were beaten while they defended somebody else's place.</summary>
    public bool Helped { get; init; }

    /// <summary>Whether the soldiers have arrived and are fighting or waiting for their turn.</summary>
    public bool IsThere { get; init; }
}
