namespace Quorvel.Client;

/// <summary>
/// The analytics log of this run of the game, which helps developers on their
/// own machines. It never leaves the device, and isn't stored.
/// </summary>
public class AnalyticsClient
{
    /// <summary>How many events are kept; older ones are dropped.</summary>
    public const int Most = 200;

    private readonly Queue<(string Name, BSONObject Properties)> events = new(Most);

    public string key { get; private set; }

    public string userID { get; set; }

    public Dictionary<string, object> properties { get; } = [];

    /// <summary>The events that are kept, from the oldest to the newest.</summary>
    public IReadOnlyCollection<(string Name, BSONObject Properties)> newest => events;

    public virtual void start(string startKey) => key = startKey;

    public virtual void setProperty(string name, object value) => properties[name] = value;

    /// <param name="eventProperties">The event's properties, or null if it has none.</param>
    public virtual void logEvent(string name, BSONObject eventProperties)
    {
        if (events.Count == Most) events.Dequeue();
        events.Enqueue((name, eventProperties));
    }
}
