using System.Numerics;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>A newcomer's first day, from the tutorial's first page to the guide's last words. The newcomer presses what the guide shows him.</summary>
[Collection(ClientTrees.Name)]
public sealed class GuideTests : IDisposable
{
    private const long Day = 86_400_000;

    private readonly TemporaryFolder folder = new();
    private readonly TestServer server = new(tutorial: true) { Now = TestTime.Now };
    private readonly List<string> way = [];

    /// <summary>The tasks that the guide's banner has named, in order and without repetitions.</summary>
    private readonly List<string> named = [];

    private TestClient client;
    private Vector3? ground;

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

    /// <summary>Quits the game as a player does, and starts it again some time later.</summary>
    private void Return(long after = 0)
    {
        client.Stage.Finish(Device.Patience);
        client.Dispose();
        server.Now += after;
        Start();
        client.Until(() => client.UI.initFinished && client.UI.sceneLoaded, 60);
    }

    /// <summary>
    /// Does what the guide shows. If it shows nothing, the newcomer presses the obvious button, closes what is open, or presses the banner.
    /// </summary>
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
        if (notices.activeIndex is "n12" or "n14" && notices.shows(notices.activeIndex)) return Answer();
        if (client.Shows("missionUI") && client.Find("missionUI/questList/claimButton").Get<Button>().Interactable) return Press("missionUI/questList/claimButton");
        if (client.Shows("dailyTaskUI/claimReward")) return Press("dailyTaskUI/claimReward");
        // The guide's last words wait until the newcomer has closed what he was looking at.
        var waits = notices.activeIndex == "n24" && client.UI.activePopupUI is not null;
        if (notices.activeIndex != "" && notices.shows(notices.activeIndex) && !waits) return Answer();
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

    /// <summary>Does what the notice asks for.</summary>
    private string Answer()
    {
        var (key, notice) = (notices.activeIndex, notices.activeUI);
        if (key == "n7b" && client.Shows("noticeUI/n7b/sliderObj")) client.Find("noticeUI/n7b/sliderObj").Get<Slider>().Value = 1;
        else Tap(notice.next.ActiveInScene ? notice.next.ScreenPoint() : notice.frame.ScreenPoint());
        return key;
    }

    /// <summary>What the newcomer would press by himself, without a hand pointing at it.</summary>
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
        var item = client.Find(path);
        item.Parent.GetInParents<ScrollView>()?.ScrollTo(item);
        Assert.Null(item.OutOfReach);
        Tap(item.ScreenPoint());
        return path;
    }

    /// <summary>Presses for a moment, as a finger does.</summary>
    private void Tap(Vector2 point)
    {
        if (client.Shows("mainUI/guideUI") && client.Text("mainUI/guideTitle") is var title && !named.Contains(title)) named.Add(title);
        client.Click(point, 0.3);
    }

    /// <summary>Checks that a new building is where the guide pointed.</summary>
    private void CheckGround()
    {
        if (client.Shows("tutorialUI/page3") || notices.activeUI is NoticeOfGround { target: not null }) ground = client.Find("buildingUI/groundSpot").Position;
        if (ground is not { } place || client.UI.buildingUIRoot.Children.FirstOrDefault(static item => item.Get<CtlBuildingAnimation>().buildingInit) is not { } building) return;
        Assert.InRange(Vector3.Distance(place with { Z = 0 }, building.Position with { Z = 0 }), 0, 8);
        ground = null;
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
    public void The_guides_hand_leads_a_newcomer_from_the_first_page_to_the_last_words()
    {
        Begin();
        var start = server.Now.Value;
        PlayUntil(() => db.Int("buildings", "palaceLv") == 1, 20, CheckGround);
        Assert.InRange(server.Now.Value - start, 0, 30_000);
        PlayUntil(() => client.Game.getAllAttackReports().Count > 0, 100, CheckGround);
        Assert.InRange(server.Now.Value - start, 0, 300_000);
        PlayUntil(() => ended, 200, CheckGround);
        // The guide never asks for two new buildings in a row.
        string[] city =
        [
            "Build a bank", "Fight a campaign battle", "Build a treasury", "Unlock your chest", "Build a factory", "Upgrade the barracks to level 2",
            "Build a warehouse", "Upgrade a camp to level 2", "Build an evolution lab", "Upgrade the palace to level 2", "Attack 3 cities",
        ];
        Assert.Equal(city, named.SkipWhile(title => title != city[0]).Take(city.Length));
        // The newcomer has never played an earlier version, so he isn't told what is new in this one.
        player["notice"].SetField("n33bFinished", true);
        client.Game.checkUpgradeNotice();
        Assert.False(client.Shows("upgradeNotice"));
        foreach (var deed in new[] { "n5", "n7b", "n12", "n14", "dailyTaskUI/claimReward", "n20b", "n24", "n30" }) Assert.Contains(deed, way);
        Assert.All(new[] { "task1", "task2", "task3" }, task => Assert.Equal(1, db.Int("tasks", task, "rewarded")));
        Announce();
    }

    [Theory]
    [InlineData(360, 430)]
    [InlineData(655, 200)]
    public void The_words_about_the_new_palace_never_hide_it(int x, int y)
    {
        Begin();
        PlayUntil(() => client.Shows("tutorialUI/page3"), 10);
        client.Click(new Vector2(x, y));
        foreach (var page in new[] { 7, 8 })
        {
            PlayUntil(() => client.Shows("tutorialUI/page" + page), 10);
            client.Advance(0.3);
            Assert.False(client.Find($"tutorialUI/page{page}/words{page}").Get<NoticePointer>().hides(client.UI.palaceObj));
        }
    }

    [Fact]
    public void A_newcomer_who_taps_every_notice_away_still_reaches_the_end()
    {
        Begin();
        PlayUntil(() => ended, 400, () =>
        {
            if (client.Shows("tutorialUI")) return;
            client.Advance(0.3);
            // Taps at the upper edge of the view, where there is nothing to press.
            client.Click(new Vector2(700, 638));
        });
        Announce();
    }

    /// <summary>Each of the four cases restarts the game after every fourth new step, so together they restart it after each step once.</summary>
    [Theory, Trait(ClientTrees.Long, ""), InlineData(0), InlineData(1), InlineData(2), InlineData(3)]
    public void A_restart_loses_no_step_of_the_guide(int turn)
    {
        Begin();
        var known = new HashSet<string>();
        PlayUntil(() => ended, 400, () =>
        {
            if (known.Add(way[^1]) && known.Count % 4 == turn) Return();
        });
        Announce();
    }

    [Fact]
    public void A_reward_that_the_newcomer_left_unclaimed_is_marked_when_he_returns()
    {
        Begin();
        PlayUntil(() => client.Game.isQuestFinished("task1"), 60);
        Return(after: 1000);
        client.Advance(0.1);
        Assert.True(client.Shows("mainUI/taskNoticeObj"));
    }

    [Fact]
    public void After_a_day_away_the_newcomer_is_guided_by_the_banner_instead_of_notices()
    {
        Begin();
        PlayUntil(() => notices.activeIndex == "n4", 20);
        Return(after: Day);
        Announce();
        PlayUntil(() => client.Game.getAvaiableGuideTask() == "task13", 200);
    }

    [Fact]
    public void The_news_about_a_release_is_shown_once()
    {
        server.Server.Notices.News = News.Settings();
        Begin();
        PlayUntil(() => notices.activeIndex == "n4", 20);
        // A newcomer knows no earlier version, so he isn't told what is new in this one, not even days later.
        Return(after: 2 * Day);
        client.Advance(5);
        Assert.Equal(0, client.Game.r.announcementVersion);
        server.Server.Notices.News["announcement"].SetField("announcementVersion", 7);
        Return();
        client.Until(() => client.Shows("announcementUI"), 10);
        Assert.StartsWith("News", client.Text("announcementUI/info"));
        // The server learns at once that the news was shown, so that it doesn't appear again on another device.
        client.Until(() => server.World.Do(() => server.World.Players.Find(client.Game.d.uuid)["playerInfo"]["announcementVersion"]?.n) > 0, 3);
        client.Click("announcementUI/okButton");
        Return();
        client.Advance(5);
        Assert.False(client.Shows("announcementUI"));
    }

    [Fact]
    public void The_guide_lets_the_newcomer_order_only_as_many_soldiers_as_he_can_pay_for()
    {
        Begin();
        PlayUntil(() => client.Shows("noticeUI/n7b/sliderObj"), 60);
        player["timeSand"].SetField("curPoints", 900);
        client.Find("noticeUI/n7b/sliderObj").Get<Slider>().Value = 1;
        client.Until(() => client.Find("barrackTrainUI/trainUI/btnTrain").Get<Button>().Interactable, 10);
    }

    [Fact]
    public void A_press_on_a_notices_words_works_like_one_on_its_target_and_a_double_press_skips_no_notice()
    {
        Begin();
        PlayUntil(() => notices.shows("n1"), 20);
        var ground = notices.activeUI.frame.ScreenPoint();
        client.Click(ground);
        client.Click(ground);
        client.Advance(1);
        Assert.True(notices.shows("n2"), "The second press has hidden the next notice");
        client.Click(notices.activeUI.frame.ScreenPoint());
        client.Advance(1);
        client.Click(notices.activeUI.bubbleText.Object.ScreenPoint());
        client.Advance(0.3);
        Assert.True(notices.shows("n3"), "A press on the words didn't lead to the next notice");
        PlayUntil(() => notices.shows("n5"), 20);
        client.Click(notices.activeUI.bubbleText.Object.ScreenPoint());
        client.Advance(1);
        Assert.True(notices.shows("n6"), "A press on the words didn't press the notice's target");
    }

    [Fact]
    public void The_guide_never_points_at_anything_behind_a_window()
    {
        Begin();
        PlayUntil(() => notices.shows("n1"), 20);
        client.UI.setPopupUI(client.UI.messageUI, "");
        client.Advance(1);
        Assert.False(notices.shows("n1"));

        // A notice that points at nothing is hidden while a window is in the middle of the view.
        notices.startNotice("n24");
        client.Advance(0.3);
        Assert.False(client.Shows("noticeUI/n24/bubble"));
        client.Press(Key.Escape);
        client.Advance(0.3);
        Assert.True(client.Shows("noticeUI/n24/bubble"));
    }

    /// <summary>The view also changes when the player logs in again, for example because the world was restored from a copy.</summary>
    [Fact]
    public void The_guide_points_at_other_ground_when_the_place_that_it_has_chosen_leaves_the_view()
    {
        Begin();
        PlayUntil(() => notices.shows("n1"), 20);
        LookAt(-800);
        // The notice chooses a place each time it appears.
        notices.activeUI.Object.Active = false;
        notices.activeUI.Object.Active = true;
        client.Advance(0.3);
        var (spot, first) = (notices.activeUI.target, notices.activeUI.target.Position);
        LookAt(800);
        Assert.Equal(spot, notices.activeUI.target);
        Assert.InRange(spot.ScreenPoint().X, 0, client.Stage.View.Width);
        Assert.NotEqual(first, spot.Position);

        void LookAt(float x)
        {
            client.UI.cityCamera.Bring(new Vector2(x, 0), new Vector2(x, 0));
            client.Advance(3);
        }
    }

    /// <summary>The guide once found open ground above the upper edge of the view, where no window covers it.</summary>
    [Fact]
    public void The_guide_doesnt_point_at_ground_while_a_window_covers_the_land()
    {
        Begin();
        PlayUntil(() => notices.shows("n1"), 20);
        client.Click("mainUI/quitButton");
        client.Advance(0.3);
        Assert.True(client.Shows("quitUI"));
        Assert.Null(notices.activeUI.target);
        client.Press(Key.Escape);
        client.Advance(0.3);
        Assert.NotNull(notices.activeUI.target);
    }

    [Fact]
    public void The_guide_points_at_an_unclaimed_daily_chest_before_it_points_at_the_close_button()
    {
        Begin();
        PlayUntil(() => notices.shows("n14a"), 120);
        var chest = client.UI.dailyTaskUI.Get<CtlDailyTaskUI>().claimableTask.claimButton;
        client.Advance(0.3);
        Assert.Equal(chest, notices.activeUI.target);
        client.Click(notices.activeUI.frame.ScreenPoint());
        client.Until(() => client.Shows("rewardUI"), 2);
    }

    /// <summary>Soldiers that a newcomer was given can fill his camps before he has trained any himself.</summary>
    [Fact]
    public void A_newcomer_without_space_for_more_soldiers_isnt_asked_to_train_any()
    {
        Begin();
        PlayUntil(() => client.UI.ctlNormal.taskKey == "task2" && client.Game.getMaxPopulation() > 0, 60);
        db["units"]["lightInfantry"].SetField("own", client.Game.getMaxPopulation());
        client.Game.updateCurrentPopulation();
        client.Until(() => client.UI.ctlNormal.proposal == "task3", 10);
    }

    /// <summary>An update may change the order of the tasks. Here, it was different before: bank, factory, warehouse, treasury, palace, lab.</summary>
    [Theory]
    [InlineData(3, "Barrack Camp Bank")]
    [InlineData(6, "Barrack Camp Bank Factory")]
    [InlineData(9, "Barrack Camp Bank Factory Warehouse Treasury")]
    public void A_newcomer_reaches_the_end_even_if_an_update_changes_the_order_of_his_tasks(int reached, string buildings)
    {
        using var ready = new TestServer { Now = server.Now };
        client.Dispose();
        client = new TestClient(server: ready, data: folder.Path);
        Begin();
        foreach (var type in buildings.Split(' '))
        {
            client.Click("mainUI/shopButton");
            client.Click($"shopBuildingUI/{type}/btnBuild");
            client.Click("temp/TempYes");
            client.Advance(6);
        }
        for (var task = 1; task <= reached; task++) db["tasks"]["task" + task].Set(("assigned", 1), ("done", task < reached ? 1 : 0));
        PlayUntil(() => ended, 400);
        Announce();
    }

    /// <summary>A newcomer may take a long time before he presses what the hand points at.</summary>
    [Theory]
    [InlineData("n1")]
    [InlineData("n5")]
    [InlineData("n9")]
    public void A_notice_allocates_no_memory_while_it_waits(string notice)
    {
        Begin();
        PlayUntil(() => notices.activeIndex == notice, 50);
        client.Advance(1);
        var layer = notices.noticeUIs.Append<GameBehaviour>(notices).Where(part => part.Object.ActiveInScene).ToArray();
        Assert.Equal(0, Garbage.Of(() =>
        {
            foreach (var part in layer)
            {
                part.OnFrame();
                part.OnDisplayFrame(0.03f);
            }
        }));
    }

    private void Begin()
    {
        client.PlayAsGuest();
        client.Until(() => client.UI.sceneLoaded, 30);
    }

    /// <summary>Checks that the server's announcements are shown from now on.</summary>
    private void Announce()
    {
        (client.Game.r.announcementVersion, client.Game.r.announcementValid, client.Game.r.announcementMsg) = (7, long.MaxValue, "News");
        client.Until(() => client.Shows("announcementUI"), 5);
        client.Click("announcementUI/okButton");
        client.Advance(1);
        Assert.False(client.Shows("announcementUI"));
    }
}
