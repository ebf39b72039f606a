namespace Quorvel.Client;

/// <summary>Who leads the world.</summary>
public class CtlRankUI : GameBehaviour
{
    public bool needUpdate;
}
