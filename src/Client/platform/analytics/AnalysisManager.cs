/*
 * Hands the game's analytics calls to the AnalyticsInf in the scene, which creates its log on
 * first use. Call initAmp before setProperty: until initAmp or a first event has created that log,
 * AnalyticsInf drops properties without a message.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Passes the game's analytics events and properties to <see cref="AnalyticsInf"/>.</summary>
public class AnalysisManager : GameBehaviour
{
    [Scene("Root")] public AnalyticsInf amp;

    public virtual void initAnalysis()
    {
    }

    /// <summary>
    /// If key is null or empty, AnalyticsInf uses its defaultKey. dateKey isn't a key: it is stored
    /// as the property "createDate".
    /// </summary>
    public virtual void initAmp(string key, string uuid, string preferLng, string clientLng, string dateKey)
    {
        xDebug.Log("initAmp");
        amp.init(key, uuid, preferLng, clientLng, dateKey);
        xDebug.Log("initAmp finished");
    }

    public virtual void logAmpEvent(string eventCategory, string eventAction, string eventLabel, long value)
    {
        xDebug.Log("logAmpEvent " + eventCategory);
        amp.logEvent(eventCategory, eventAction, eventLabel, value);
        xDebug.Log("logAmpEvent finished");
    }

    public virtual void logGoogleEvent(string eventCategory, string eventAction, string eventLabel, long value)
    {
    }

    /// <summary>Logs an event that has only a name.</summary>
    public virtual void logEvent(string str1) => amp.client.logEvent(str1, null);

    public virtual void setProperty(string k, int v) => amp.setProperty(k, v);

    public virtual void setProperty(string k, string v) => amp.setProperty(k, v);

    public virtual void Main()
    {
    }
}
