namespace Quorvel.Client;

/// <summary>Starts the analytics log for a player, and gives each of the game's events a name and its four properties.</summary>
public class AnalyticsInf : GameBehaviour
{
    public const string FocusEvent = "APPLICATION_FOCUS";

    public AnalyticsClient analyticsClient;

    /// <summary>The player's id.</summary>
    public string uid;

    /// <summary>Whether the log has been started. Until then, changes of the window's focus aren't logged.</summary>
    public bool inited;

    /// <summary>The key to use if the server sends an empty one.</summary>
    public string defaultKey = "";

    internal AnalyticsClient client => analyticsClient ??= new AnalyticsClient();

    public virtual void init(string key, string uuid, string preferLng, string clientLng, string createDate)
    {
        client.start(string.IsNullOrEmpty(key) ? defaultKey : key);
        client.userID = uid = uuid;
        if (!string.IsNullOrEmpty(preferLng)) setProperty("preferLng", preferLng);
        setProperty("sysLng", clientLng);
        setProperty("createDate", createDate);
        inited = true;
    }

    public virtual void setProperty(string k, string v) => analyticsClient?.setProperty(k, v);

    public virtual void setProperty(string k, int v) => analyticsClient?.setProperty(k, v);

    public virtual void logEvent(string eventCategory, string eventAction, string eventLabel, long value)
    {
        var category = filled(eventCategory);
        client.logEvent(category, Row.Of(("eventCategory", category), ("eventAction", filled(eventAction)), ("eventLabel", filled(eventLabel)), ("value", value)));
    }

    public override void OnFocus(bool hasFocus)
    {
        if (inited) logEvent(FocusEvent, "", "", 0);
    }

    private static string filled(string text) => string.IsNullOrEmpty(text) ? "0" : text;
}
