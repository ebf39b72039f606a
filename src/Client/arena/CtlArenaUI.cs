using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The arena: its opponents, its ranking, and the player's arena coins.</summary>
public class CtlArenaUI : LiveView
{
    private const int RankPeriod = 30_000;

    [Scene("arenaCoinCount")] public Text arenaCoinCountText;
    [Scene("arenaRankList")] public SceneObject playerList;

    /// <summary>The rows that have been made for the ranking so far. They are reused.</summary>
    public List<CtlRankArenaItem> playerItemList = [];

    /// <summary>Whether the ranking on screen may be out of date. The ranking is filled only while its page is open.</summary>
    public bool needUpdate;

    /// <summary>The server's time at which the ranking is requested again.</summary>
    public long nextUpdate;

    public override void OnEnabled()
    {
        needUpdate = true;
        base.OnEnabled();
        i.analysisEvent("CheckRank", "", "", 1);
    }

    public override void updateUI()
    {
        if (needUpdate && playerList.ActiveInScene && i.rankData is not null)
        {
            fillRankLists();
            needUpdate = false;
        }
        if (nextUpdate < i.d.serverTime)
        {
            i.r.getRank(BSONObject.obj);
            nextUpdate = i.d.serverTime + RankPeriod;
        }
        arenaCoinCountText.Value = u.getNumberText(i.d.db.Long("playerInfo", "arena", "arenaCoin"));
    }

    public virtual void fillRankLists()
    {
        if (i.rankData is not null) fillArenaRank();
    }

    public virtual void fillArenaRank() => playerItemList.Show(playerList, "RankArena", i.rankData["arenaRank"], longest: 100);
}
