using System.Numerics;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>A newcomer's first day, from the first page to the guide's last word, in a world whose time is moved by hand. He presses what the guide shows him.</summary>
[Collection(ClientTrees.Name)]
public sealed class GuideTests : IDisposable
{
    private const long Day = 86_400_000;

    private readonly TemporaryFolder folder = new();
    private readonly TestServer server = new(tutorial: true) { Now = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds() };
    private readonly List<string> way = [];
    private TestClient client;

    public GuideTests() => Start();

    public void Dispose()
    {
        client.Dispose();
        server.Dispose();
        folder.Dispose();
    }

    private XSONObject db => client.Game.d.db;
    private XSONObject player => db["playerInfo"];
    private CtlNoticeUI notices => client.UI.ctlNoticeUI;
    private bool ended => player.Flag("notice", "n24Finished");

    private void Start() => client = new TestClient(server: server, data: folder.Path);

    /// <summary>Ends the game as a player does, and starts it again after some time.</summary>
    private void Return(long after = 0)
    {
        client.Stage.Finish(TimeSpan.FromSeconds(30));
        client.Dispose();
        server.Now += after;
        Start();
        client.Until(() => client.UI.initFinished && client.UI.sceneLoaded, 60);
    }

    /// <summary>Does the one thing that the guide shows. Where it shows nothing, he closes what is open, then presses the banner.</summary>
    private string Step()
    {
        client.Advance(0.3);
        var deed = Choose();
        if (way.Count == 0 || way[^1] != deed) way.Add(deed);
        return deed;
    }

    private string Choose()
    {
        if (client.Shows("tutorialUI"))
        {
            var page = client.UI.tutorialUI.Get<CtlTutorialUI>().tutorialIndex;
            client.Click(client.Shows($"tutorialUI/page{page}/next") ? $"tutorialUI/page{page}/next" : $"tutorialUI/page{page}/press");
            return "page" + page;
        }
        if (client.Shows("rewardUI")) return Press("rewardUI/okButton");
        if (client.Shows("missionUI") && client.Find("missionUI/questList/claimButton").Get<Button>().Interactable) return Press("missionUI/questList/claimButton");
        if (client.Shows("dailyTaskUI/claimReward")) return Press("dailyTaskUI/claimReward");
        if (notices.activeIndex != "" && notices.shows(notices.activeIndex))
        {
            var (key, notice) = (notices.activeIndex, notices.activeUI);
            if (key == "n7b" && client.Shows("noticeUI/n7b/sliderObj")) client.Find("noticeUI/n7b/sliderObj").Get<Slider>().Value = 1;
            else if (notice.next.ActiveInScene) client.Click(notice.next.ScreenPoint());
            else client.Click(notice.circle.ScreenPoint());
            return key;
        }
        if (Own() is { } own) return Press(own);
        if (client.UI.activePopupUI is not null || client.UI.activePopupButtons is not null)
        {
            client.Press(Key.Escape);
            return "closes";
        }
        if (client.Shows("mainUI/guideUI") && client.Game.getAvaiableGuideTask() != "task13") return Press("mainUI/guideUI");
        client.Advance(1);
        return "waits";
    }

    /// <summary>What he would press without a hand that shows it.</summary>
    private string Own()
    {
        var target = client.Game.getQuestInfo(client.Game.getAvaiableGuideTask()).Text("targetObj");
        var wanted = target.EndsWith("Lv") && target != "palaceLv" ? char.ToUpperInvariant(target[0]) + target[1..^2] : "Barrack";
        if (client.Shows("barrackTrainUI")) client.Find("barrackTrainUI/lightInfantryRow/sliderItem").Get<Slider>().Value = 1;
        client.Advance(0.3);
        return new[]
        {
            "temp/TempYes", $"shopBuildingUI/{wanted}/btnBuild", "barrackTrainUI/trainUI/btnTrain", "buildingPopupButtons/buttonTrain",
            "battleUI/tsAttackButton", "battleEntranceUI/matchTile", "buildingUpgradeUI/upgradeButton", "buildingPopupButtons/buttonUpgrade",
        }.FirstOrDefault(path => client.Shows(path) && client.Find(path).GetInChildren<Button>().Interactable);
    }

    private string Press(string path)
    {
        client.Click(path);
        return path;
    }

    private void PlayUntil(Func<bool> reached, int steps, Action after = null)
    {
        for (; !reached(); steps--)
        {
            if (steps == 0) throw new TimeoutException($"The guide led no further: {string.Join(", ", way.TakeLast(30))}; {client.Game.getAvaiableGuideTask()}, material {player.Long("material", "curPoints")}");
            Step();
            after?.Invoke();
        }
    }

    [Fact]
    public void The_hand_leads_from_the_first_page_to_the_guides_end()
    {
        Begin();
        var start = server.Now.Value;
        PlayUntil(() => db.Int("buildings", "palaceLv") == 1, 20);
        Assert.InRange(server.Now.Value - start, 0, 30_000);
        PlayUntil(() => client.Game.getAllAttackReports().Count > 0, 100);
        Assert.InRange(server.Now.Value - start, 0, 300_000);
        PlayUntil(() => ended, 200);
        foreach (var deed in new[] { "n5", "n7b", "missionUI/questList/claimButton", "dailyTaskUI/claimReward", "n20b", "n24" }) Assert.Contains(deed, way);
        Announce();
    }

    [Fact]
    public void Who_taps_every_notice_away_still_finds_the_end()
    {
        Begin();
        PlayUntil(() => ended, 400, () =>
        {
            // At the upper edge nothing answers.
            if (client.Shows("tutorialUI")) return;
            client.Advance(0.3);
            client.Click(new Vector2(700, 638));
        });
        Announce();
    }

    [Fact]
    public void A_restart_at_each_step_loses_none()
    {
        Begin();
        var known = new HashSet<string>();
        PlayUntil(() => ended, 400, () =>
        {
            if (known.Add(way[^1])) Return();
        });
        Announce();
    }

    [Fact]
    public void After_a_days_pause_the_banner_leads_on_alone()
    {
        Begin();
        PlayUntil(() => notices.activeIndex == "n4", 20);
        Return(after: Day);
        Announce();
        PlayUntil(() => client.Game.getAvaiableGuideTask() == "task4", 100);
    }

    private void Begin()
    {
        client.PlayAsGuest();
        client.Until(() => client.UI.sceneLoaded, 30);
    }

    /// <summary>What the server announces is shown from now on.</summary>
    private void Announce()
    {
        (client.Game.r.announcementVersion, client.Game.r.announcementValid, client.Game.r.announcementMsg) = (7, long.MaxValue, "News");
        client.Until(() => client.Shows("announcementUI"), 5);
        client.Click("announcementUI/okButton");
        client.Advance(1);
        Assert.False(client.Shows("announcementUI"));
    }
}
