/*
 * Drops the events and properties it is given, because its methods are empty and only an override
 * could pass them on.
 */
namespace Quorvel.Client;

/// <summary>Tells the game's makers how it is played.</summary>
public class AnalysisManager : GameBehaviour
{
    public virtual void initAmp(string key, string uuid, string preferLng, string clientLng, string dateKey)
    {
    }

    public virtual void logAmpEvent(string eventCategory, string eventAction, string eventLabel, long value)
    {
    }

    public virtual void setProperty(string k, int v)
    {
    }
}
