namespace Quorvel.Client;

/// <summary>Whom the brotherhood seeks revenge on.</summary>
public class CtlBroWantedUI : GameBehaviour
{
    /// <summary>The list must be filled again.</summary>
    public volatile bool needUpdate;
}
