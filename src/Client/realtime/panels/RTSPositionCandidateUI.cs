using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The players who could get one of a throne's positions.</summary>
public class RTSPositionCandidateUI : GameBehaviour
{
    [Scene("playerList")] public List<RTSPositionCandidate> playerItemList;

    public override void OnEnabled() => fillList();

    public virtual void updateUI() => OnEnabled();

    /// <summary>Shows nobody, because nobody is elected: the positions go to the best players of a war on the battle map.</summary>
    public virtual void fillList()
    {
        foreach (var player in playerItemList) player.Object.Active = false;
    }
}

public class RTSPositionCandidate : GameBehaviour
{
    public string positionKey;
    public XSONObject sourceData;

    public virtual void updateUI() { }
}
