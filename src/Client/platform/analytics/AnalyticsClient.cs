namespace Quorvel.Client;

/// <summary>The notes on this run, for the game's makers at their own machine: they don't leave the device, nor are they stored.</summary>
public class AnalyticsClient
{
    /// <summary>How many events are kept. Nothing remains of older ones.</summary>
    public const int Most = 200;

    private readonly Queue<(string Name, BSONObject Properties)> events = new(Most);

    public string key { get; private set; }

    public string userID { get; set; }

    public Dictionary<string, object> properties { get; } = [];

    /// <summary>The newest ones, in their order.</summary>
    public IReadOnlyCollection<(string Name, BSONObject Properties)> newest => events;

    public virtual void start(string startKey) => key = startKey;

    public virtual void setProperty(string name, object value) => properties[name] = value;

    /// <param name="eventProperties">Null for an event without any.</param>
    public virtual void logEvent(string name, BSONObject eventProperties)
    {
        if (events.Count == Most) events.Dequeue();
        events.Enqueue((name, eventProperties));
    }
}
