using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The quest that the main display suggests. A press leads the player to the place where he can do this quest.</summary>
public class BtnQuestHint : GameBehaviour, IPointerDown
{
    public virtual void OnPointerDown(PointerEvent pointer) => u.leadTo(u.ctlNormal.questKey);
}

/// <summary>The quests that are open, with those that can be claimed at the top. Other tabs show the missions and their ranks.</summary>
public partial class CtlMissionUI : GameBehaviour
{
    private const long ListTime = 10_000;

    [Scene] public SceneObject questList, claimAllButton, noQuests;

    /// <summary>The rows of the list. A row that is no longer needed is kept for later.</summary>
    public List<CtlQuestItem> questItemList = [];

    /// <summary>The keys of the quests that are shown.</summary>
    public List<string> questArray;

    /// <summary>When the list is next updated.</summary>
    public long nextUpdate;

    [Scene] public CtlMutexContainer tabs, pages;
    [Scene] public SceneObject questTab, questPage;

    private void showQuests()
    {
        tabs.setActiveChild(questTab);
        pages.setActiveChild(questPage);
    }

    public override void OnEnabled()
    {
        i.finishTask("task4");
        // A player who has finished the guide's tasks knows the way here, so no notice has to show it to him.
        if (i.isQuestFinished(Task.Guide[^1])) u.ctlNoticeUI?.finishNotice("n22");
        u.ctlNoticeSystem?.taskChecked();
        questArray = null;
        fillQuestList();
        // The mark on the main display promises quests that can be claimed. So these are shown first, whatever tab was open last.
        if (questArray.Count > 0 && i.isQuestFinished(questArray[0]))
        {
            showQuests();
            questItemList[0].Object.GetInParents<ScrollView>().ScrollTo(questItemList[0].Object);
        }
        updateMissionUI();
        fillRankPlayerList();
        fillRankBrotherhoodList();
        fillRankNationList();
        showRunningRanks();
        i.r.getMissionRanks();
    }

    /// <summary>
    /// If the rewards don't fit into the player's store yet, he may want to claim them later. So closing the list brings back the mark on the
    /// main display.
    /// </summary>
    public override void OnDisabled()
    {
        if (i?.d?.db is not null && !i.hasRoomForQuests) u.ctlNoticeSystem.newTaskDone = true;
    }

    public override void OnFrame()
    {
        if (i.d.serverTime > nextUpdate)
        {
            i.r.getMissionRanks();
            fillQuestList();
        }
        if (i.d.serverTime > nextMissionLook) updateMissionUI();
    }

    public virtual void fillQuestList()
    {
        nextUpdate = i.d.serverTime + ListTime;
        var quests = i.getAvaiableQuests();
        // While the list is open, no row may move away from under the pointer. So new quests are added at the end.
        questArray = questArray is null ? quests : [.. questArray.Intersect(quests), .. quests.Except(questArray)];
        questItemList.Show(questList, "QuestRow", questArray.Count, (row, at) =>
        {
            row.index = questArray[at];
            row.manualUpdate();
        });
        noQuests.Active = questArray.Count == 0;
        claimAllButton.Active = questArray.Count(i.isQuestFinished) > 1;
        // A quest that is finished while the player is looking at the list needs no mark on the main display.
        if (questPage.ActiveInScene) u.ctlNoticeSystem?.taskChecked();
    }

    public virtual void claimAll() => u.askRoom([("timeSand", i.tk.getClaimableTimeSand())], "ClaimAnyway", () =>
    {
        i.tk.getAllRewards();
        i.syncLocalDB();
        u.flyGoods(claimAllButton, "timeSand", "gem");
    });
}
