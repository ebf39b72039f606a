using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Lists the players who are waiting for an arena to begin. No screen uses this class, because the server lets each player in without a wait. It is
/// kept as part of the public interface.
/// </summary>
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

/// <summary>
/// Would offer another match against the same opponents. The game has no such matches, but the class is kept as part of the public interface.
/// </summary>
public class RTSRematchUI : GameBehaviour;
