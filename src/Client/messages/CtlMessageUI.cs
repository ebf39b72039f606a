using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The player's mail, and the reports of his battles. The newest stand on top.</summary>
public class CtlMessageUI : GameBehaviour
{
    private const long ReportTime = 3000;

    /// <summary>Older battles belong to the player's last visit.</summary>
    private const long LastVisit = 10 * Minute;

    [Scene] public Text messageTitle, attackReportTitle, defenseReportTitle;
    [Scene("messageList")] public List<CtlMessageItem> messageItemList;
    [Scene("attackReportList")] public List<CtlAttackReportItem> attackReportItemList;
    [Scene("defenseReportList")] public List<CtlDefenseReportItem> defenseReportItemList;
    [Scene] public SceneObject noMessages, noAttackReports, noDefenseReports;
    [Scene("attackReportUI")] public SceneObject attackReportUI;
    [Scene("defenseReportUI")] public SceneObject defenseReportUI;

    [Scene] public CtlMutexElement mailTab, attackTab, defenseTab;

    /// <summary>When the reports are next looked through.</summary>
    public long nextUpdate;

    /// <summary>The reports that were opened last.</summary>
    public string activeAttackURID, activeDefenseURID;

    public override void OnEnabled()
    {
        u.ctlNoticeUI?.finishNotice("n28");
        // Not every way from the battle screen to this one leads over its own button.
        i.returnRevenge();
        fillLists();
        tabOfNews()?.OnPointerDown(null);
        if (u.isComingBack) return;
        foreach (var newest in (ReadOnlySpan<GameBehaviour>)[messageItemList[0], attackReportItemList[0], defenseReportItemList[0]])
            newest.Object.GetInParents<ScrollView>().VerticalPosition = 1;
    }

    /// <summary>When it is opened again, it begins with the lists.</summary>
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

    /// <summary>Some messages come long after they were written: those about wars that ended while the player was away come when he looks at the wars.</summary>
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

    /// <summary>The place of a battle that isn't over yet stays free.</summary>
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
    /// What the mark on the mail's button stands for, beginning with what others did to the player. He has been told about his own battles, so only one that he
    /// has just fought comes before letters. Null keeps the tab that was open last.
    /// </summary>
    private CtlMutexElement tabOfNews() => u.ctlNoticeSystem switch
    {
        { newDefenseReport: true } => defenseTab,
        { newAttackReport: true } system when !system.newMsgReceieved || hasJustFought => attackTab,
        { newMsgReceieved: true } => mailTab,
        _ => null,
    };

    private bool hasJustFought => i.getAllAttackReports() is { Count: > 0 } reports && reports[reports.Count - 1].Long("validTimestamp") > i.d.serverTime - LastVisit;

    /// <summary>Binds the rows to the records, the last one first. True when there is nothing to show.</summary>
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
