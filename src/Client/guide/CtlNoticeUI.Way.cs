using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>How one notice leads to the next, and what finishes them.</summary>
public partial class CtlNoticeUI
{
    /// <summary>The interval, in seconds, at which the guide checks whether it has something to say.</summary>
    private const float Period = 2;

    /// <summary>After this many quiet seconds, a notice that the player has tapped away comes back, if nothing else tells him what to do.</summary>
    private const float QuietTime = 5;

    public const string FirstBuilding = "", FirstChest = "chest", FirstTreasure = "treasure", FirstLanding = "landing", FirstMarch = "march";

    /// <summary>
    /// The notices that lead the player to each deed. A deed is a task of the guide, or something that he does for the first time: build
    /// something besides the palace, unlock a chest, empty it, put soldiers on a battle map, or send them on a march.
    /// </summary>
    private static readonly Dictionary<string, string[]> errands = new()
    {
        [FirstBuilding] = ["n1", "n2", "n3", "n3a", "n4"],
        ["task1"] = ["n6", "n6a", "n6b"],
        ["task2"] = ["n6d", "n7", "n7a", "n7b"],
        ["task3"] = ["n8", "n9", "n10", "n10a", "n25", "n26", "n27"],
        ["task4"] = ["n11"],
        ["task5"] = ["n13"],
        ["task6"] = ["n15", "n15a", "n15b"],
        ["task7"] = ["n16", "n16a", "n16b"],
        ["task8"] = ["n17", "n17a", "n17b"],
        ["task9"] = ["n18", "n18a", "n18b"],
        ["task10"] = ["n19", "n19a", "n19b"],
        ["task11"] = ["n20", "n20a", "n20b"],
        ["task12"] = ["n21"],
        [FirstChest] = ["n40", "n40a"],
        [FirstTreasure] = ["n43"],
        [FirstLanding] = ["n41", "n41a"],
        [FirstMarch] = ["n42", "n42a"],
    };

    /// <summary>The notice that follows a deed. It says how to claim the reward or what to do next. After the guide's last task, it says farewell.</summary>
    private static readonly Dictionary<string, string> following = new() { ["task4"] = "n12", ["task5"] = "n14", ["task12"] = "n22", [FirstLanding] = "n42" };

    /// <summary>
    /// Each of these fields says that a notice is finished. The guide's first task waits for notice n3, and the server's announcements wait for n24.
    /// </summary>
    private const string OpensGuide = "n3Finished", OpensNews = "n24Finished";

    private static readonly string[] farewell = ["n22", "n24"];

    /// <summary>The notices that lead the player to the next step. Each comes back until he has taken that step.</summary>
    private static readonly HashSet<string> leading = [.. errands.Values.SelectMany(static notices => notices), .. following.Values, .. farewell];

    /// <summary>Seconds since the last check, and seconds since the player last saw a window or a notice over his city.</summary>
    public float timer, quiet;

    /// <summary>The notice that the present press hides, or null.</summary>
    private NoticePointer tapped;

    /// <summary>
    /// Whether the guide itself explains how to place a building: on its first pages, or in the notice that comes after the one in the shop.
    /// </summary>
    public bool tellsOfPlacing => u.tutorialUI.Active || activeIndex == "n2" && coming.Count > 0;

    public override void OnEnabled()
    {
        timer = 0;
        Stage.Pointer.Pressed += heed;
        Stage.Pointer.Released += watch;
        openWhatWaits();
    }

    public override void OnDisabled()
    {
        Stage.Pointer.Pressed -= heed;
        Stage.Pointer.Released -= watch;
    }

    public override void OnFrame()
    {
        if (!i.enableFrameUpdate) return;
        if (activeIndex != "")
            for (var at = 0; at < coming.Count; at++)
            {
                if (!coming[at].pointsAtSomething) continue;
                startNotice(coming[at].Object.Name);
                break;
            }
        if (activeUI is { bubble.ActiveInScene: false }) countAsSaid();
        timer += Stage.Clock.TrueStep;
        quiet = u.canShowButtons && !u.moveLock && activeUI is not { Object.Active: true, hasPointed: true } ? quiet + Stage.Clock.TrueStep : 0;
        if (timer < Period) return;
        timer = 0;
        openWhatWaits();
        if (quiet >= QuietTime) remind();
    }

    /// <summary>Finishes the notices that lead to a deed, because the player has done it. It doesn't matter whether he has seen them.</summary>
    public void finishErrand(string deed)
    {
        if (!errands.TryGetValue(deed, out var notices)) return;
        foreach (var notice in notices) finishNotice(notice);
        if (following.TryGetValue(deed, out var next)) startNotice(next);
    }

    /// <summary>
    /// Finishes the notices about activating scrolls, because the player has just activated one. If it was his first, the guide explains the countdown.
    /// </summary>
    public void explainLearning()
    {
        var isFirst = !isFinished("n33a");
        foreach (var notice in (ReadOnlySpan<string>)["n31", "n33", "n33e", "n33a"]) finishNotice(notice);
        if (isFirst) startNotice("n33b");
        else finishNotice("n33b");
    }

    /// <summary>
    /// Finishes a notice that only explains something, if there was time to read it. It doesn't matter how it disappeared: by a press
    /// elsewhere, with its window, or because another notice took its place.
    /// </summary>
    private void countAsSaid()
    {
        if (activeIndex != "" && activeUI.isRead && !leading.Contains(activeIndex)) finishNotice(activeIndex);
    }

    /// <summary>Explains a battle map: how soldiers get there or, if the player knows that already, what they can do.</summary>
    public void explainMap()
    {
        startNotice("n42");
        startNotice("n41");
    }

    /// <summary>
    /// After the first day, the notices that open the guide's tasks and the server's announcements are no
    /// longer shown. So this opens both without them.
    /// </summary>
    private void openWhatWaits()
    {
        if (i.d?.db is null || !player.Flag("tutorialFinished") || isFirstDay) return;
        if (!player.HasField("notice")) player.SetField("notice", XSONObject.obj);
        foreach (var field in (ReadOnlySpan<string>)[OpensGuide, OpensNews])
            if (!player.Flag("notice", field)) player["notice"].SetField(field, true);
    }

    /// <summary>
    /// Shows a notice where the guide's banner doesn't tell the player what to do next: before his first building, after the guide's last
    /// task, and for his first chest.
    /// </summary>
    private void remind()
    {
        // The game may have been closed after the first building, but before its notices were finished.
        if (!player.Flag("notice", OpensGuide) && i.d.db.Int("buildings", "buildingCount") > 1) finishErrand(FirstBuilding);
        else if (!player.Flag("notice", OpensGuide)) startNotice(isFinished("n1") ? "n3a" : "n1");
        else if (i.isQuestFinished(Task.Guide[^1]) && !player.Flag("notice", OpensNews)) startNotice(farewell.First(notice => !isFinished(notice)));
        else if (isFirstDay && !u.ctlNormal.isGuided && i.getReadyChest() >= 0 && !isFinished("n43")) startNotice("n43");
        // While the guide has a task for the player, a chest would only delay him. While he waits for the palace, it gives him something to do.
        else if (i.getOccupiedChestCount() > 0 && (!u.ctlNormal.isGuided || u.ctlNormal.isPalaceGrowing)) startNotice("n40");
    }

    /// <summary>
    /// Remembers the notice that this press hides. A notice that appears because of the press stays, and the second half of a double click
    /// hides nothing. A notice with several targets stays, too, when the player presses the one at which it points.
    /// </summary>
    private void heed(PointerEvent pointer) =>
        tapped = pointer.Clicks == 1 && activeUI is { Object.Active: true, waits: false } && !activeUI.goesOnAfter(pointer.Position) ? activeUI : null;

    private void watch(PointerEvent pointer)
    {
        if (tapped is null || tapped != activeUI || i.d?.db is null || !i.enableFrameUpdate || !player.Flag("tutorialFinished")) return;
        // Notices handle presses on their own texts, buttons and sliders.
        if (pointer.Pressed?.IsBelow(Object) == true) return;
        if (tapped.explains(pointer.Position)) Stage.Post(tapped.answer);
        else Run(checkInput());
    }
}
