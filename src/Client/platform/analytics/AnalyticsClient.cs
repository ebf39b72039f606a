namespace Quorvel.Client;

/// <summary>
/// Notes on how this run of the game is played, for its makers on their own
/// machines. The notes never leave the device, and aren't stored.
/// </summary>
public class AnalyticsClient
{
    /// <summary>How many events are kept; older ones are dropped.</summary>
    public const int Most = 200;

    private readonly Queue<(string Name, BSONObject Properties)> events = new(Most);

    public string key { get; private set; }

    public string userID { get; set; }

    public Dictionary<string, object> properties { get; } = [];

    /// <summary>The newest events, oldest first.</summary>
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
