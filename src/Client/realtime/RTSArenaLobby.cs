using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The players who are waiting for an arena to begin, if the server lists them. The game's own server lets everybody in at once.</summary>
public class RTSArenaLobby : GameBehaviour
{
    /// <summary>A record for each waiting player.</summary>
    public XSONObject worldData = XSONObject.arr;

    [Scene("playerList")] public List<RTSArenaLobbyPlayer> playerItemList;

    public virtual void fillList()
    {
        for (var at = 0; at < playerItemList.Count; at++)
        {
            playerItemList[at].Object.Active = at < worldData.Count;
            if (at >= worldData.Count) continue;
            playerItemList[at].sourceData = worldData[at];
            playerItemList[at].updateUI();
        }
    }
}

/// <summary>One of the waiting players.</summary>
public class RTSArenaLobbyPlayer : GameBehaviour
{
    public XSONObject sourceData;

    public virtual void updateUI() => OnEnabled();
}

/// <summary>Offers another match against the same opponents, if the server allows that.</summary>
public class RTSRematchUI : GameBehaviour;
