using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Marks on buttons and tabs. Others report here, from any thread, that something new has come; once the player opens it, he has seen it.</summary>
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

    /// <summary>A field among the guide's notices: one bit for each kind of news that the player hasn't looked at.</summary>
    private const string Unseen = "unseenNews";

    /// <summary>The record of notices from which these bits have been taken over.</summary>
    private XSONObject heard;

    /// <summary>The mark on the ministry, which registers it here.</summary>
    public SceneObject broNoticeObj;

    /// <summary>One of the player's battles has ended: the mark on the mail jumps, even if it was there already.</summary>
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

    /// <summary>What came before the game ended is still new when it starts again, on any device.</summary>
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

    /// <summary>
    /// The marks lead from the ministry, which has one as long as the player hasn't seen any brotherhood, to the very tab.
    /// Only officers are called by applicants, and a player who has left is called by nobody.
    /// </summary>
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

    /// <summary>A player who is looking at the screen gets no mark, so what is new must appear in its list.</summary>
    private static bool IsSeen(bool news, SceneObject mark, SceneObject screen)
    {
        var seen = news && screen.ActiveInScene;
        mark.Active = news && !seen;
        return seen;
    }
}
