namespace Quorvel.Client;

/// <summary>Tells the game's makers how it is played.</summary>
public class AnalysisManager : GameBehaviour
{
    public virtual void setProperty(string k, int v)
    {
    }
}
