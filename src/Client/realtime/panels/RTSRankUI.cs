using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Who is winning: the best of the players who hold places on the battle map. If the player himself holds any, he is listed whatever
/// his rank. The list is shown over the map and updated with it.
/// </summary>
public class RTSRankUI : GameBehaviour
{
    private const long Period = 30_000;

    [Scene("playerList")] public List<RTSRankPlayer> playerItemList;
    [Scene] public SceneObject nobody;

    /// <summary>Whether the rankings of the whole game have just arrived.</summary>
    public bool needUpdate;

    /// <summary>
    /// When to ask the server again for the rankings of the whole game, which other screens show. The rows here are made from the
    /// battle map's own data.
    /// </summary>
    public long nextUpdate;

    private (string Arena, long Version) shown;

    private (string, long) present => (i.activeUAID, i.activeArena.Long("ctl", "version"));

    public override void OnStarted() => nextUpdate = i.d.serverTime - 1;

    public override void OnEnabled() => fillRankLists();

    public override void OnFrame()
    {
        if (needUpdate || shown != present) fillRankLists();
        if (needUpdate) nextUpdate = i.d.serverTime + Period;
        needUpdate = false;
        if (i.d.serverTime <= nextUpdate) return;
        i.r.getRank();
        nextUpdate = i.d.serverTime + Period;
    }

    public virtual void fillRankLists()
    {
        shown = present;
        fillPlayerRank();
    }

    /// <summary>Fills the rows. If the player ranks too low for the list, the last row shows him.</summary>
    public virtual void fillPlayerRank()
    {
        var all = Standing.Of(i.activeArena);
        nobody.Active = all.Count == 0;
        var own = all.FindIndex(one => one.Holder.Text("uuid") == i.d.uuid);
        for (var at = 0; at < playerItemList.Count; at++)
        {
            var row = playerItemList[at];
            row.Object.Active = at < all.Count;
            if (at >= all.Count) continue;
            row.rankIndex = at == playerItemList.Count - 1 ? Math.Max(at, own) : at;
            row.standing = all[row.rankIndex];
            row.updateUI();
        }
    }
}

/// <summary>A player's row in the standings.</summary>
public class RTSRankPlayer : GameBehaviour
{
    /// <summary>The player's rank, from 0.</summary>
    public int rankIndex;

    public Standing standing;

    [Scene("row")] public Panel row;
    [Scene("rankNr")] public Text rankNrText;
    [Scene("nationIcon")] public Image nationIconImage;
    [Scene("playerName")] public Text playerNameText;
    [Scene("broIcon")] public Image broIconImage;
    [Scene("cityOccupied")] public Text cityOccupiedText;
    [Scene("points")] public Text pointsText;

    public virtual void updateUI()
    {
        var holder = standing.Holder;
        row.ShowReady(holder.Text("uuid") == i.d.uuid);
        rankNrText.Value = (rankIndex + 1).ToString();
        nationIconImage.Sprite = u.getSprite(holder.Text("nation"));
        playerNameText.Value = holder.Text("username");
        var brotherhood = holder.At("brotherhood");
        broIconImage.Object.Active = brotherhood is not null;
        if (brotherhood is not null) broIconImage.Sprite = u.getSprite(brotherhood.Text("brotherhoodIcon"));
        cityOccupiedText.Value = standing.Places.ToString();
        pointsText.Value = u.getNumberText(standing.Points);
    }
}
