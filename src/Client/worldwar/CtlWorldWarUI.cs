namespace Quorvel.Client;

/// <summary>The war over the world's cities. The game raises the flags, from any thread; the screen takes each back when it has shown the news.</summary>
public class CtlWorldWarUI : GameBehaviour
{
    /// <summary>The session's first answer about the cities has been taken in.</summary>
    public volatile bool initDataReceieved;

    /// <summary>Cities have new records.</summary>
    public volatile bool dyPointerUpdate;

    public volatile bool playerRankDataReceieved, brotherhoodRankDataReceieved;

    /// <summary>When the screen asks for the cities' news again.</summary>
    public long nextUpdateTime;
}
