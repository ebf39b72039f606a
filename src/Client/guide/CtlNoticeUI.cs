using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The guide's notices, one at a time: each points at the next thing to press. A tap anywhere hides the notice but doesn't finish it. What finishes it is the
/// deed to which it leads, whether the notice was seen or not; then it never comes again. All this is limited to an account's first day.
/// </summary>
public partial class CtlNoticeUI : GameBehaviour
{
    private const long FirstDay = Day;

    /// <summary>Notices with a higher number come at any time.</summary>
    private const int LastOfFirstDay = 33;

    /// <summary>The tap that starts or finishes a notice doesn't hide the next one: after this many frames it is over.</summary>
    private const int CaptureFrames = 5;

    [Scene("notices")] public List<NoticePointer> noticeUIs;

    public Dictionary<string, NoticePointer> noticeMap => field ??= noticeUIs.ToDictionary(static notice => notice.Object.Name);

    /// <summary>The key of the notice that was shown last, until any notice is finished; and its panel.</summary>
    public string activeIndex = "";
    public NoticePointer activeUI;

    /// <summary>The notices that follow, step by step: the first one whose thing can be pressed takes over.</summary>
    private readonly List<NoticePointer> coming = [];

    /// <summary>A notice has been started, or finished, just now.</summary>
    public bool startCaptured, finishCaptured;

    /// <summary>The building that the guide points at, or null.</summary>
    public SceneObject building => activeUI is NoticeOfBuilding { Object.Active: true } notice ? notice.target : null;

    private XSONObject player => i.d.db["playerInfo"];
    private bool isFirstDay => i.d.serverTime - player.Long("createTime") < FirstDay;

    /// <summary>Shows a notice unless it is finished or too late.</summary>
    public virtual void startNotice(string noticeIndex)
    {
        if (!player.Flag("tutorialFinished")) return;
        if (numberOf(noticeIndex) <= LastOfFirstDay && !isFirstDay)
        {
            xDebug.Log("超过教程时间限制，不显示notice");
            return;
        }
        if (!noticeMap.TryGetValue(noticeIndex, out var notice) || isFinished(noticeIndex)) return;
        if (notice != activeUI) countAsSaid();
        (activeIndex, activeUI, startCaptured) = (noticeIndex, notice, true);
        coming.Clear();
        for (var next = notice.then; next != "" && !isFinished(next); next = coming[^1].then) coming.Add(noticeMap[next]);
        notice.Object.Active = true;
        foreach (var other in noticeUIs)
            if (other != notice) other.Object.Active = false;
        i.analysisEvent("Notice" + noticeIndex, "Start", noticeIndex, 0);
        Run(expireStartCaptured());
    }

    public virtual void finishNotice(string noticeIndex)
    {
        if (!player.Flag("tutorialFinished") || isFinished(noticeIndex)) return;
        xDebug.Log("notice index " + noticeIndex);
        player["notice"].SetField(noticeIndex + "Finished", true);
        if (!noticeMap.TryGetValue(noticeIndex, out var notice))
        {
            xDebug.LogError(" notice " + noticeIndex + " 无对应的 ui");
            return;
        }
        notice.Object.Active = false;
        (activeIndex, finishCaptured) = ("", true);
        i.analysisEvent("Notice" + noticeIndex, "Finish", noticeIndex, 0);
        Run(expireFinishCaptured());
    }

    public virtual void finishAndStartNotice(string finishIndex, string startIndex)
    {
        if (string.IsNullOrEmpty(finishIndex) || string.IsNullOrEmpty(startIndex))
        {
            xDebug.LogError("finishIndex " + finishIndex + " startIndex " + startIndex);
            return;
        }
        finishNotice(finishIndex);
        startNotice(startIndex);
    }

    public virtual void finishActiveNotice()
    {
        if (activeIndex != "") finishNotice(activeIndex);
    }

    /// <summary>Whether the player can still see that notice, and what it points at.</summary>
    public bool shows(string noticeIndex) => activeIndex == noticeIndex && activeUI.Object.Active && activeUI.pointsAtSomething;

    public virtual void jumpToMissionUI() => u.setPopupUI(u.missionUI, "");

    public virtual void jumpToInventoryUI() => u.setPopupUI(u.inventoryUI, "");

    public virtual IEnumerator expireStartCaptured()
    {
        for (var frame = 0; frame < CaptureFrames; frame++) yield return null;
        startCaptured = false;
    }

    public virtual IEnumerator expireFinishCaptured()
    {
        for (var frame = 0; frame < CaptureFrames; frame++) yield return null;
        finishCaptured = false;
    }

    /// <summary>Hides the present notice, unless the tap has just brought it.</summary>
    public virtual IEnumerator checkInput()
    {
        yield return null;
        if (!u.allowInputHook || startCaptured || finishCaptured) yield break;
        foreach (var notice in noticeUIs) notice.Object.Active = false;
    }

    /// <summary>"n10a" is number 10.</summary>
    private static int numberOf(string noticeIndex) =>
        int.TryParse(string.Concat(noticeIndex.Where(static letter => letter is not ('n' or (>= 'a' and <= 'g') or (>= 'A' and <= 'G')))), out var number) ? number : 0;

    /// <summary>The first question about a notice creates its record.</summary>
    private bool isFinished(string noticeIndex)
    {
        if (!player.HasField("notice")) player.SetField("notice", XSONObject.obj);
        var (notices, key) = (player["notice"], noticeIndex + "Finished");
        if (!notices.HasField(key)) notices.SetField(key, false);
        return notices[key].b;
    }
}
