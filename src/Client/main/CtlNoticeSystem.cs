using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Shows marks on the buttons and tabs that lead to something new. Other parts of the game set a field here, from any thread, to make a mark
/// appear. It disappears when the player opens the screen that shows what is new.
/// </summary>
public partial class CtlNoticeSystem : GameBehaviour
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
    [Scene("mainUI/chatNoticeObj")] public SceneObject chatNoticeObj;
    [Scene("chatUI/chatTabNoticeObj")] public SceneObject chatTabNoticeObj;
    [Scene("broInfoUI/broApplicantNoticeObj")] public SceneObject broApplicantNoticeObj;

    [Scene("mainUI/msgButtonNoticeObj")] public Animator mailSign;

    /// <summary>
    /// A field in the record of the guide's notices. It has one bit for each kind of news. The bit is set while there is news that the player hasn't
    /// looked at.
    /// </summary>
    private const string Unseen = "unseenNews";

    /// <summary>The record from which the bits were last read.</summary>
    private XSONObject heard;

    /// <summary>The mark on the foreign ministry. The ministry's own class sets this field.</summary>
    public SceneObject broNoticeObj;

    /// <summary>
    /// Call this when a report has come about the player's attack or his spies. The mark on the mail button jumps, even if it was there already.
    /// </summary>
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

    /// <summary>Stores which marks are shown, and shows them again after a restart or on another device.</summary>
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
    /// Shows the marks for the brotherhood's new chat lines and new applicants, on the foreign ministry, its brotherhood button and the tabs. New
    /// lines also mark the chat's button. Only officers see the marks for applicants, and a player who has left the brotherhood sees none. The
    /// ministry also has a mark until the player has looked at brotherhoods for the first time.
    /// </summary>
    private void showBrotherhoodNews()
    {
        if (!u.isPlayerInBrotherhood()) newBroChatReceived = newBroApplicant = false;
        var (said, applied) = (newBroChatReceived, newBroApplicant && i.isOfficer());
        broHallNoticeObj.Active = said || applied;
        if (broNoticeObj is { Destroyed: false }) broNoticeObj.Active = said || applied || i.d.db.Int("playerInfo", "notice", CtlWaiting.Record, "brotherhood") < 0;
        if (IsSeen(said, broChatNoticeObj, u.broChatUI)) broChatChecked();
        chatNoticeObj.Active = chatTabNoticeObj.Active = newBroChatReceived;
        if (IsSeen(applied, broApplicantNoticeObj, u.broApplicantsUI)) newBroApplicant = false;
    }

    public virtual void msgChecked() => newMsgReceieved = false;
    public virtual void atkReportChecked() => newAttackReport = false;
    public virtual void defReportChecked() => newDefenseReport = false;

    /// <summary>Removes the mark for finished quests. Call this when the player has looked at the quests.</summary>
    public virtual void taskChecked() => newTaskDone = false;

    /// <summary>Shows the mark if there is news and its screen isn't open. Returns true if there is news and its screen is open.</summary>
    private static bool IsSeen(bool news, SceneObject mark, SceneObject screen)
    {
        var seen = news && screen.ActiveInScene;
        mark.Active = news && !seen;
        return seen;
    }
}
