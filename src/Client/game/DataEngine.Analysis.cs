namespace Quorvel.Client;

/// <summary>What players do, told to the game's makers.</summary>
public partial class DataEngine
{
    public AnalysisManager analysisManager;

    /// <summary>Callable from any thread.</summary>
    public virtual void analysisEvent(string eventCategory, string eventAction, string eventLabel, long value)
    {
    }
}
