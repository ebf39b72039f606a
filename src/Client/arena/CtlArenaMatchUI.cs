using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The opponents whom the player may challenge, the price of a search for others, and the chest that his place earns him.</summary>
public class CtlArenaMatchUI : LiveView
{
    [Scene("rankContent")] public Text rankContentText;
    [Scene("matchCost")] public Text matchCostText;
    [Scene("matchCheck")] public Image matchCheckImage;
    [Scene("chanceTitle")] public Text chanceTitleText;
    [Scene("chanceLeft")] public Text chanceLeftText;
    [Scene("chestCountdown")] public Text chestCountdownText;
    [Scene("chestBtn")] public BtnArenaChest btnArenaChest;
    [Scene("chestCountdown2")] public Text chestCountdownText2;
    [Scene("chestBtn2")] public BtnArenaChest btnArenaChest2;
    [Scene] public SceneObject matchBtn, waitAnimationUI, top1Cover, placeReward;
    [Scene] public ReasonSign matchReason;
    [Scene("targetList")] public List<CtlArenaTarget> targetItemList;

    /// <summary>Whether new opponents have come, and whether the screen is waiting for them.</summary>
    public bool dataReceieved, pullingData;

    private bool helpNoticed;
    private float waited;
    private OnePress press;

    /// <summary>The price of the search that is under way.</summary>
    private long paid;

    public override void OnEnabled()
    {
        if (i.arenaMatchData is null) (rankContentText.Value, pullingData) = ("- -", true);
        // The player at the top has no button for a search. The screen therefore requests opponents each time he opens it, because the reply
        // also says whether he is still at the top. After an attack, the screen waits for new opponents. None come if the attack was refused,
        // so the screen requests them here.
        if ((!i.isOppCacheValid("arena", "") || i.isFirstInArena || pullingData && !i.isAttackUnderWay()) && !i.r.isQueued(nameof(i.r.getArenaMatch)))
            i.r.getArenaMatch(BSONObject.obj);
        base.OnEnabled();
    }

    public override void OnFrame()
    {
        if (dataReceieved)
        {
            refreshTargets();
            pullingData = dataReceieved = false;
        }
        waited = pullingData ? waited + Stage.Clock.TrueStep : 0;
        waitAnimationUI.Active = pullingData && (waited > CtlWaitUI.UnseenSeconds || i.arenaMatchData is null);
        base.OnFrame();
    }

    public override void updateUI()
    {
        var ready = i.isArenaRewardsReady() && i.arenaMatchData is not null;
        foreach (var (chest, countdown) in (ReadOnlySpan<(BtnArenaChest, Text)>)[(btnArenaChest, chestCountdownText), (btnArenaChest2, chestCountdownText2)])
        {
            chest.isChestReadyToOpen = ready;
            chest.Object.Allow(ready);
            chest.chestAnimator.Get<Image>().Color = ready ? Pressable.Available : Pressable.Unavailable;
            u.showCountdown(countdown, i.getArenaRewardsCountdown());
            countdown.Instead = ready ? i.lng.getText("ChestReady") : null;
        }
        var (made, cheap) = i.getArenaAttacks();
        var left = cheap - made;
        chanceTitleText.Instead = left > 0 ? null : i.lng.getText("ArenaAttacksIn");
        if (left > 0) u.showCountdown(chanceLeftText, 0, left.ToString());
        else u.showCountdown(chanceLeftText, i.d.db["playerInfo"]["arena"].Long("nextReset") - i.d.serverTime);
        updateMatchInfo();
    }

    public virtual void updateMatchInfo()
    {
        matchCostText.Value = u.getNumberText(i.getArenaSearchCost());
        var enough = i.isArenaSearchTSEnough();
        matchCheckImage.ShowMet(enough);
        matchBtn.Allow(enough);
        // The player at the top has nobody to search for, and finds his chest in "top1Cover" instead.
        matchBtn.Active = placeReward.Active = !i.isFirstInArena;
        matchReason.SayLack("timeSand", i.isFirstInArena ? 0 : i.getArenaSearchCost());
    }

    /// <summary>Pays for a search for other opponents. While a search is under way, another press does nothing and costs nothing.</summary>
    public virtual void reMatch()
    {
        if (i.r.isQueued(nameof(i.r.getArenaMatch)) || !i.isArenaSearchTSEnough() || !press.Take(i)) return;
        paid = i.getArenaSearchCost();
        i.decTimeSand(paid);
        i.syncLocalDB();
        i.r.getArenaMatch(BSONObject.obj);
        (pullingData, dataReceieved) = (true, false);
    }

    /// <summary>Gives back the price of a search that found no new opponents. Those already on the list stay.</summary>
    public void missOpponents()
    {
        (pullingData, dataReceieved) = (false, false);
        u.toast(i.lng.getText(paid > 0 ? "matchNotFound" : "NobodyFound"), "red");
        i.earn("timeSand", paid);
        paid = 0;
        i.syncLocalDB();
    }

    public virtual void refreshTargets()
    {
        if (i.arenaMatchData is not { } offer) return;
        var opponents = offer.At("matchData")?.keys;
        // Near the top, a search may find only the opponents who are already on the list.
        if (paid > 0 && opponents?.All(id => targetItemList.Exists(row => row.targetUUID == id)) == true) missOpponents();
        paid = 0;
        if (!helpNoticed)
        {
            helpNoticed = true;
            i.hpm.toast(i.lng.getText("HelpArenaRule1"), "HelpArenaRule1", 2);
        }
        top1Cover.Active = i.isFirstInArena;
        rankContentText.Value = u.getNumberText(offer.Long("arenaRank"));
        updateMatchInfo();
        for (var at = 0; at < targetItemList.Count; at++)
        {
            targetItemList[at].targetUUID = at < opponents?.Count ? opponents[at] : "";
            targetItemList[at].updateUI();
        }
    }
}
