using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The player's mail, and the reports of his battles. The newest are on top.</summary>
public class CtlMessageUI : GameBehaviour
{
    private const long ReportTime = 3000;

    /// <summary>If a battle ended longer ago than this, the player fought it on an earlier visit.</summary>
    private const long LastVisit = 10 * Minute;

    [Scene] public Text messageTitle, attackReportTitle, defenseReportTitle;
    [Scene("messageList")] public List<CtlMessageItem> messageItemList;
    [Scene("attackReportList")] public List<CtlAttackReportItem> attackReportItemList;
    [Scene("defenseReportList")] public List<CtlDefenseReportItem> defenseReportItemList;
    [Scene] public SceneObject noMessages, noAttackReports, noDefenseReports;
    [Scene("attackReportUI")] public SceneObject attackReportUI;
    [Scene("defenseReportUI")] public SceneObject defenseReportUI;

    [Scene] public CtlMutexElement mailTab, attackTab, defenseTab;

    /// <summary>The server's time at which the lists of reports are filled again.</summary>
    public long nextUpdate;

    /// <summary>The reports that were opened last.</summary>
    public string activeAttackURID, activeDefenseURID;

    public override void OnEnabled()
    {
        u.ctlNoticeUI?.finishNotice("n28");
        // The player may come from the battle screen, where he looked at an attacker but didn't fight. That must not use up his revenge.
        i.returnRevenge();
        fillLists();
        tabOfNews()?.OnPointerDown(null);
        if (u.isComingBack) return;
        foreach (var newest in (ReadOnlySpan<GameBehaviour>)[messageItemList[0], attackReportItemList[0], defenseReportItemList[0]])
            newest.Object.GetInParents<ScrollView>().VerticalPosition = 1;
    }

    /// <summary>Closes the open reports, so that the screen begins with the lists when it is opened again.</summary>
    public override void OnDisabled() => attackReportUI.Active = defenseReportUI.Active = false;

    public override void OnFrame()
    {
        if (i.d.serverTime <= nextUpdate) return;
        nextUpdate = i.d.serverTime + ReportTime;
        fillAttackReportList();
        fillDefenseReportList();
    }

    public virtual void fillLists()
    {
        fillMessageList();
        fillAttackReportList();
        fillDefenseReportList();
    }

    /// <summary>
    /// Sorts the messages by their own times, because some arrive much later: if a war ends while the player is away, the message about it
    /// arrives when he looks at the wars.
    /// </summary>
    public virtual void fillMessageList()
    {
        var messages = i.getAllMessages();
        int[] byAge = [.. Enumerable.Range(0, messages.Count).OrderBy(at => messages[at].Long("timeStamp"))];
        noMessages.Active = Fill(messageItemList, messages, (item, place) =>
        {
            item.index = byAge[place];
            item.manualUpdate();
            return true;
        });
    }

    /// <summary>Fills the list of the player's own attacks. The row of a battle that isn't over yet stays hidden.</summary>
    public virtual void fillAttackReportList() => noAttackReports.Active = Fill(attackReportItemList, i.getAllAttackReports(), (item, index) =>
    {
        if (i.getAttackReportByIndex(index).Long("validTimestamp") > i.d.serverTime) return false;
        item.index = index;
        item.manualUpdate();
        return true;
    });

    public virtual void fillDefenseReportList() => noDefenseReports.Active = Fill(defenseReportItemList, i.getAllDefenseReports(), (item, index) =>
    {
        item.index = index;
        item.manualUpdate();
        return true;
    });

    public virtual void openAttackReportUI() => attackReportUI.Active = true;

    public virtual void openDefenseReportUI() => defenseReportUI.Active = true;

    /// <summary>
    /// The tab that opens first, depending on what is new: attacks by others come first. The player has already been told how his own battles
    /// ended, so their reports come before new mail only if he has just fought. Null keeps the tab that was open last.
    /// </summary>
    private CtlMutexElement tabOfNews() => u.ctlNoticeSystem switch
    {
        { newDefenseReport: true } => defenseTab,
        { newAttackReport: true } system when !system.newMsgReceieved || hasJustFought => attackTab,
        { newMsgReceieved: true } => mailTab,
        _ => null,
    };

    private bool hasJustFought => i.getAllAttackReports() is { Count: > 0 } reports && reports[reports.Count - 1].Long("validTimestamp") > i.d.serverTime - LastVisit;

    /// <summary>Fills the rows with the records, the last record first. Returns true if there is nothing to show.</summary>
    private static bool Fill<T>(List<T> rows, XSONObject records, Func<T, int, bool> bind) where T : GameBehaviour
    {
        var (at, empty) = ((records?.Count ?? 0) - 1, true);
        foreach (var row in rows)
        {
            row.Object.Active = at >= 0 && bind(row, at);
            empty &= !row.Object.Active;
            at--;
        }
        return empty;
    }
}
