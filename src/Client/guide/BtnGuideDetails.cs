using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The guide's banner. A press on it shows the way to the current task with a notice, or takes the player there at once.</summary>
public class BtnGuideDetails : BtnNoticeSwitch, IPointerDown
{
    private static readonly Dictionary<string, string> notices = new()
    {
        ["task1"] = "n6", ["task2"] = "n7", ["task3"] = "n8", ["task4"] = "n11", ["task5"] = "n13", ["task6"] = "n15",
        ["task7"] = "n16", ["task8"] = "n17", ["task9"] = "n18", ["task10"] = "n19", ["task11"] = "n20", ["task12"] = "n21",
    };

    /// <summary>How many of the first tasks are explained step by step. They are about a camp, soldiers and a battle.</summary>
    private const int StepByStep = 3;

    /// <summary>Whether the banner opens the list of quests, because there is nothing else that it could suggest.</summary>
    public bool isNormalTask;

    public override void OnEnabled() => isNormalTask = false;

    public virtual void OnPointerDown(PointerEvent pointer) => openGuideDetails();

    /// <summary>The notice that leads to a task of the guide, or null.</summary>
    public static string noticeOf(string task)
    {
        if (notices.TryGetValue(task, out var notice)) return notice;
        xDebug.LogError(" 位置taskid " + task);
        return null;
    }

    public virtual void openGuideDetails()
    {
        if (isNormalTask)
        {
            u.setPopupUI(u.missionUI, "");
            return;
        }
        finishNotice("n5");
        // These notices point at the banner itself, so a press on it finishes them.
        if (ctlNoticeUI.activeIndex is "n6c" or "n15c" or "n16c" or "n17c" or "n18c" or "n19c") finishActiveNotice();
        var key = i.getAvaiableGuideTask();
        if (key == "") return;
        // A player who has lost his army must train soldiers before he can go to battle.
        if (key == "task3" && !u.battleButtonInner.Get<BtnBattleOpenUI>().unitCountCheck) key = "task2";
        if (CtlNormal.Ways.Contains(u.ctlNormal.proposal)) u.leadToTask(u.ctlNormal.proposal);
        else if (key == Task.DailyReward || !u.ctlNormal.isGuided || u.ctlNormal.isPalaceGrowing || u.ctlNormal.interlude is not null) u.leadTo(u.ctlNormal.proposal);
        else if (noticeOf(key) is { } notice)
        {
            u.unsetPopupButtons(true);
            // For the first tasks, notices show each step. For later tasks, or on a second press, the player is taken straight to the right place.
            var knowsWay = ctlNoticeUI.activeIndex == notice || Array.IndexOf(Task.Guide, key) >= StepByStep;
            startNotice(notice);
            if (knowsWay || !ctlNoticeUI.shows(notice)) u.leadToTask(i.getQuestInfo(key).Text("targetObj"));
        }
    }
}
