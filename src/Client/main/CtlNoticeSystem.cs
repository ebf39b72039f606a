using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Marks on buttons and tabs. Others tell here, from any thread, that something new has come; who opens it has seen it.</summary>
public class CtlNoticeSystem : GameBehaviour
{
    public volatile bool newBroChatReceived, newNationChatReceived, newWorldChatReceived;
    public volatile bool newTaskDone, newAttackReport, newDefenseReport, newMsgReceieved, newBroApplicant, newInventoryAdded;
    public volatile bool newMissionStarted, isChestReadyToOpen, newChestAdded;

    [Scene("mainUI/chestButton")] public CtlKingChestBtn ctlKingChestBtn;
    [Scene("mainUI/taskNoticeObj")] public SceneObject taskNoticeObj;
    [Scene("mainUI/msgButtonNoticeObj")] public SceneObject msgButtonNoticeObj;
    [Scene("mainUI/inventoryNoticeObj")] public SceneObject inventoryNoticeObj;
    [Scene("messageUI/msgNoticeObj")] public SceneObject msgNoticeObj;
    [Scene("messageUI/atkNoticeObj")] public SceneObject atkNoticeObj;
    [Scene("messageUI/defNoticeObj")] public SceneObject defNoticeObj;
    [Scene("messageUI/mailPage")] public SceneObject msgUI;
    [Scene("messageUI/attackPage")] public SceneObject attackReportUI;
    [Scene("messageUI/defensePage")] public SceneObject defReportUI;

    [Scene("mainUI/msgButtonNoticeObj")] public Animator mailSign;

    /// <summary>A battle of the player's has ended: the mail's mark jumps, even if one stood there already.</summary>
    public virtual void tellAttackReport()
    {
        newAttackReport = true;
        mailSign.Play("Gained");
    }

    public override void OnFrame()
    {
        (ctlKingChestBtn.isChestReadyToOpen, ctlKingChestBtn.newChestAdded) = (isChestReadyToOpen, newChestAdded);
        taskNoticeObj.Active = newTaskDone;
        msgButtonNoticeObj.Active = newMsgReceieved || newAttackReport || newDefenseReport;
        if (IsSeen(newMsgReceieved, msgNoticeObj, msgUI)) newMsgReceieved = false;
        if (IsSeen(newAttackReport, atkNoticeObj, attackReportUI)) newAttackReport = false;
        if (IsSeen(newDefenseReport, defNoticeObj, defReportUI)) newDefenseReport = false;
        if (IsSeen(newInventoryAdded, inventoryNoticeObj, u.inventoryUI)) newInventoryAdded = false;
    }

    public virtual void msgChecked() => newMsgReceieved = false;
    public virtual void atkReportChecked() => newAttackReport = false;
    public virtual void defReportChecked() => newDefenseReport = false;

    /// <summary>The quests have been looked at: nothing else takes their mark away.</summary>
    public virtual void taskChecked() => newTaskDone = false;

    private static bool IsSeen(bool news, SceneObject mark, SceneObject screen)
    {
        var seen = news && screen.ActiveInScene;
        mark.Active = news && !seen;
        return seen;
    }
}
