namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>New settings may send this build's players to another program.</summary>
    public virtual void redirectCheck(XSONObject newGameSettings)
    {
    }
}
