using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The rankings: players and brotherhoods by honor, the arena, and the war over the cities. Above them is the reward for the player's own place.
/// </summary>
public class CtlRankUI : GameBehaviour
{
    private const int Period = 30_000;

    [Scene] public SceneObject playerList, brotherhoodList, arenaList, wwRankList, ranksWaiting, noBrotherhoods, noConquerors;
    [Scene] public BtnHonorChest honorChest;
    [Scene] public Text honorChestCountdown, honorRankTitle, honorGems;

    /// <summary>The rows that have been created so far.</summary>
    public List<CtlRankPlayerItem> playerItemList = [];
    public List<CtlRankBrotherhoodItem> brotherhoodItemList = [];
    public List<CtlRankArenaItem> arenaItemList = [];
    public List<CtlWWRankBrotherhoodItem> wwRankItemList = [];

    /// <summary>Whether the server has sent new lists.</summary>
    public bool needUpdate;

    /// <summary>The server's time at which the lists are requested again.</summary>
    public long nextUpdate;

    /// <summary>The seconds that the chest's countdown shows.</summary>
    private long shown;

    public override void OnEnabled()
    {
        fillRankLists();
        // If lists that arrived while the screen was closed still counted as new, the first frame would put off the next request.
        needUpdate = false;
        shown = -1;
        i.analysisEvent("CheckRank", "", "", 1);
    }

    public override void OnFrame()
    {
        if (needUpdate)
        {
            fillRankLists();
            needUpdate = false;
            nextUpdate = i.d.serverTime + Period;
        }
        if (nextUpdate < i.d.serverTime)
        {
            i.r.getRank(BSONObject.obj);
            nextUpdate = i.d.serverTime + Period;
        }
        updateChest();
    }

    public virtual void fillRankLists()
    {
        ranksWaiting.Active = i.rankData is null;
        showHonorRank();
        if (i.rankData is null) return;
        fillPlayerRank();
        fillBrotherhoodRank();
        fillArenaRank();
        fillWWRankContainer();
        (noBrotherhoods.Active, noConquerors.Active) = (i.rankData["brotherhoodRank"] is { Count: 0 }, i.wwBrotherhoodRankArray.Count == 0);
    }

    public virtual void fillPlayerRank() => playerItemList.Show(playerList, "RankPlayer", i.rankData["playerRank"]);

    public virtual void fillBrotherhoodRank() => brotherhoodItemList.Show(brotherhoodList, "RankBrotherhood", i.rankData["brotherhoodRank"]);

    public virtual void fillArenaRank() => arenaItemList.Show(arenaList, "RankArena", i.rankData["arenaRank"]);

    /// <summary>Fills the ranking of the war over the cities. Its rows update themselves from then on.</summary>
    public virtual void fillWWRankContainer() => wwRankItemList.Show(wwRankList, i.wwBrotherhoodRankArray);

    private void showHonorRank()
    {
        var rank = i.playerHonorRankReceived ? (int)XSONObject.Decode(i.playerHonorRank) : 0;
        var place = $"{i.lng.getText("Rank")} {(rank > 0 ? rank : "- -")}";
        // The medal next to the place already says that this is about honor.
        (honorRankTitle.Value, honorRankTitle.Instead) = ($"{i.lng.getText("Honor")} {place}", place);
        honorGems.Value = rank > 0 ? u.getNumberText(i.getHonorRankGemNumber(rank)) : "- -";
    }

    /// <summary>The chest's contents depend on the player's place, so it can't be opened until the place is known.</summary>
    private void updateChest()
    {
        var (due, left) = (i.isHonorRewardsReady(), i.getHonorRewardsCountdown());
        var ready = due && i.playerHonorRankReceived;
        honorChest.isChestReadyToOpen = ready;
        honorChest.Object.Allow(ready);
        honorChest.chestAnimator.Get<Image>().Color = ready ? Pressable.Available : Pressable.Unavailable;
        honorChestCountdown.Instead = ready ? i.lng.getText("ChestReady") : null;
        if (due) honorChestCountdown.Value = "";
        // In the last half hour, the countdown shows hundredths, so it changes in each frame.
        else if (left / 1000 != shown || left < 1_800_000) u.showCountdown(honorChestCountdown, left);
        shown = due ? -1 : left / 1000;
    }
}
