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

    [Scene("buildingPopupButtons/broHallNoticeObj")] public SceneObject broHallNoticeObj;
    [Scene("broInfoUI/broChatNoticeObj")] public SceneObject broChatNoticeObj;
    [Scene("broInfoUI/broApplicantNoticeObj")] public SceneObject broApplicantNoticeObj;

    [Scene("mainUI/msgButtonNoticeObj")] public Animator mailSign;

    /// <summary>Among the guide's notices: a bit for each kind of news that the player hasn't looked at.</summary>
    private const string Unseen = "unseenNews";

    /// <summary>The notices whose word on that was heard.</summary>
    private XSONObject heard;

    /// <summary>On the ministry, which enters it here.</summary>
    public SceneObject broNoticeObj;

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
        if (IsSeen(newMsgReceieved, msgNoticeObj, msgUI))
        {
            newMsgReceieved = false;
            u.ctlMessageUI.fillMessageList();
        }
        if (IsSeen(newAttackReport, atkNoticeObj, attackReportUI)) newAttackReport = false;
        if (IsSeen(newDefenseReport, defNoticeObj, defReportUI)) newDefenseReport = false;
        if (IsSeen(newInventoryAdded, inventoryNoticeObj, u.inventoryUI))
        {
            newInventoryAdded = false;
            u.ctlInventoryUI.refreshInventory();
        }
        if (!u.initFinished) return;
        showBrotherhoodNews();
        rememberNews();
    }

    /// <summary>What came before the game ended is new when it starts again, on any device.</summary>
    private void rememberNews()
    {
        if (!i.enableFrameUpdate || i.d.db.At("playerInfo", "notice") is not { } notices) return;
        if (heard != notices)
        {
            var unseen = (heard = notices).Int(Unseen);
            newInventoryAdded |= (unseen & 1) != 0;
            newMsgReceieved |= (unseen & 2) != 0;
            newAttackReport |= (unseen & 4) != 0;
            newDefenseReport |= (unseen & 8) != 0;
        }
        var now = (newInventoryAdded ? 1 : 0) | (newMsgReceieved ? 2 : 0) | (newAttackReport ? 4 : 0) | (newDefenseReport ? 8 : 0);
        if (notices.Int(Unseen) != now) notices.SetField(Unseen, now);
    }

    /// <summary>The way leads from the ministry, which is marked as long as the player has seen no brotherhood, to the very tab. Applicants call officers alone, and who has left is called by nobody.</summary>
    private void showBrotherhoodNews()
    {
        if (!u.isPlayerInBrotherhood()) newBroChatReceived = newBroApplicant = false;
        var (said, applied) = (newBroChatReceived, newBroApplicant && i.isOfficer());
        broHallNoticeObj.Active = said || applied;
        if (broNoticeObj is { Destroyed: false }) broNoticeObj.Active = said || applied || i.d.db.Int("playerInfo", "notice", CtlWaiting.Record, "brotherhood") < 0;
        if (IsSeen(said, broChatNoticeObj, u.broChatUI)) newBroChatReceived = false;
        if (IsSeen(applied, broApplicantNoticeObj, u.broApplicantsUI)) newBroApplicant = false;
    }

    public virtual void msgChecked() => newMsgReceieved = false;
    public virtual void atkReportChecked() => newAttackReport = false;
    public virtual void defReportChecked() => newDefenseReport = false;

    /// <summary>The quests have been looked at: nothing else takes their mark away.</summary>
    public virtual void taskChecked() => newTaskDone = false;

    /// <summary>Whoever looks at the screen has no mark: what is new must stand in its list.</summary>
    private static bool IsSeen(bool news, SceneObject mark, SceneObject screen)
    {
        var seen = news && screen.ActiveInScene;
        mark.Active = news && !seen;
        return seen;
    }
}
