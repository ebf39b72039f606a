using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The guide's notices, shown one at a time. Most of them point at the next thing to press. A tap anywhere hides a notice, but doesn't finish it. A
/// notice is finished when the player does what it leads to, whether he has seen it or not. A notice that only explains something is finished once
/// there has been time to read it. A finished notice never comes back. Most notices appear only on an account's first day.
/// </summary>
public partial class CtlNoticeUI : GameBehaviour
{
    private const long FirstDay = Day;

    /// <summary>Notices up to this number appear only on the first day.</summary>
    private const int LastOfFirstDay = 33;

    /// <summary>Taps hide nothing for this many frames after a notice starts or finishes. Otherwise, the tap that starts a notice would hide it.</summary>
    private const int CaptureFrames = 5;

    [Scene("notices")] public List<NoticePointer> noticeUIs;

    public Dictionary<string, NoticePointer> noticeMap => field ??= noticeUIs.ToDictionary(static notice => notice.Object.Name);

    /// <summary>The key of the notice that was started last, and its panel. The key is empty after any notice has been finished.</summary>
    public string activeIndex = "";
    public NoticePointer activeUI;

    /// <summary>The notices that follow the active one. The first of them whose target can be pressed is shown next.</summary>
    private readonly List<NoticePointer> coming = [];

    /// <summary>Whether a notice was started, or finished, within the last few frames.</summary>
    public bool startCaptured, finishCaptured;

    /// <summary>The building that the guide points at, or null.</summary>
    public SceneObject building => activeUI is NoticeOfBuilding { Object.Active: true } notice ? notice.target : null;

    private XSONObject player => i.d.db["playerInfo"];
    private bool isFirstDay => i.d.serverTime - player.Long("createTime") < FirstDay;

    /// <summary>Shows a notice, unless it is finished. Most notices are no longer shown after the first day.</summary>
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

    /// <summary>Whether a notice is on the screen, and has something to point at.</summary>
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

    /// <summary>Called after a tap. Hides the notice, unless the tap has started or finished one.</summary>
    public virtual IEnumerator checkInput()
    {
        yield return null;
        if (!u.allowInputHook || startCaptured || finishCaptured) yield break;
        foreach (var notice in noticeUIs) notice.Object.Active = false;
    }

    /// <summary>The number in a notice's key, such as 10 in "n10a".</summary>
    private static int numberOf(string noticeIndex) =>
        int.TryParse(string.Concat(noticeIndex.Where(static letter => letter is not ('n' or (>= 'a' and <= 'g') or (>= 'A' and <= 'G')))), out var number) ? number : 0;

    /// <summary>Whether a notice is finished. The first call for a notice creates its field in the player's record.</summary>
    private bool isFinished(string noticeIndex)
    {
        if (!player.HasField("notice")) player.SetField("notice", XSONObject.obj);
        var (notices, key) = (player["notice"], noticeIndex + "Finished");
        if (!notices.HasField(key)) notices.SetField(key, false);
        return notices[key].b;
    }
}
