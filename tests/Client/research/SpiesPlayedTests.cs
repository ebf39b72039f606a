using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>Spies are trained and sent by mouse, and report while nobody plays: to whichever device the player comes back on, once.</summary>
[Collection(ClientTrees.Name)]
public sealed class SpiesPlayedTests : IDisposable
{
    private const long March = 4 * 3_600_000;

    private readonly TemporaryFolder folder = new(), second = new();
    private readonly TestServer server = new() { Now = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds() };
    private TestClient client;

    public void Dispose()
    {
        client.Dispose();
        server.Dispose();
        folder.Dispose();
        second.Dispose();
    }

    private XSONObject db => client.Game.d.db;
    private long Gems => db.Long("playerInfo", "gem");
    private string House => db["buildings"].keys.First(id => db["buildings"][id].Text("type") == "BlackSuite");
    private XSONObject[] Reports => [.. client.Game.getAllAttackReports().list.Where(report => report.Text("mode") == "spyMarch")];

    private void Start(TemporaryFolder data)
    {
        client = new TestClient(server: server, data: data.Path);
        if (File.Exists(Path.Combine(data.Path, "auth.db"))) Enter();
    }

    private void Enter() => client.Until(() => client.UI.initFinished && client.UI.sceneLoaded && client.Game.itemCacheBuilt, 60);

    private void Leave()
    {
        client.Click("mainUI/quitButton");
        client.Click("quitUI/okButton");
        client.Until(() => client.Platform.QuitAsked, 30);
        client.Stage.Finish(TimeSpan.FromSeconds(30));
        client.Dispose();
    }

    private void Beat()
    {
        client.Until(() => client.Game.sync.allowHeartbeat, 60);
        client.Game.tellSoon();
        client.Until(() => !client.Game.sync.allowHeartbeat, 60);
        client.Until(() => client.Game.sync.allowHeartbeat && client.Game.r.cmds.Count == 0, 60);
    }

    /// <summary>He has grown, and has a spy house of the first level.</summary>
    private void Settle()
    {
        client.PlayAsGuest();
        Enter();
        db["buildings"].SetField("palaceLv", 3);
        db["buildings"]["1"].SetField("lv", 3);
        foreach (var resource in new[] { "material", "timeSand" }) db["playerInfo"][resource].Set(("curPoints", 200_000), ("maxPoints", 200_000));
        client.Game.sync.setBuilding();
        client.Click("mainUI/shopButton");
        client.Click("shopBuildingUI/BlackSuite/btnBuild");
        client.Click("temp/TempYes");
        client.Until(() => db.Int("buildings", "blackSuiteLv") == 1, 30);
    }

    private void TrainAndSend()
    {
        client.Click("BuildingUICanvas/" + House);
        client.Click("buildingPopupButtons/buttonMarchSpy");
        Assert.False(client.Shows("marchSpyUI"));
        client.Click("buildingPopupButtons/buttonTrainSpy");
        client.Find("trainSpyUI/sliderItem").Get<Slider>().Value = 1;
        client.Advance(0.3);
        client.Click("trainSpyUI/btnTrain");
        client.Click("trainSpyUI/btnTrain");
        Assert.Equal(10, db["buildings"][House].Int("currentAmount"));
        client.Advance(0.3);
        client.Click("trainSpyUI/marchBtn");
        client.Advance(0.3);
        client.Click("marchSpyUI/btnAttack");
        Assert.Equal((true, 10, 0), (db["buildings"][House].Flag("marching"), db["buildings"][House].Int("marchSpy"), db["buildings"][House].Int("currentAmount")));
    }

    [Fact]
    public void They_report_once_whatever_happens_meanwhile()
    {
        Start(folder);
        Settle();
        TrainAndSend();
        var (name, password, gems) = (client.Game.d.username, client.Game.d.password, Gems);

        // Half-way nothing has come yet.
        Leave();
        server.Now += March / 2;
        Start(folder);
        client.Advance(2);
        Assert.Equal((0, gems), (Reports.Length, Gems));
        Leave();
        server.Now += March / 2;
        Start(folder);
        client.Until(() => Reports.Length == 1, 3);
        gems += Reports[0].Long("oppLootGem");
        Assert.Equal(gems, Gems);
        client.Until(() => client.Shows("mainUI/msgButtonNoticeObj"), 3);
        client.Click("mainUI/btnMsg/(Button)");
        Assert.Equal(client.Game.lng.getText("SpyMarchFinished"), client.UI.ctlMessageUI.attackReportItemList[0].msgContentText.Value);
        client.Press(Key.Escape);

        // Killed before the server heard of the loot, the game finds what it had stored.
        client.Dispose();
        Start(folder);
        client.Advance(2);
        Assert.Equal((1, gems), (Reports.Length, Gems));
        TrainAndSend();
        Beat();
        client.Dispose();
        server.Now += March;

        // Another device, with nothing on it, ends the march, and knows of the one before.
        Start(second);
        client.LogIn(name, password);
        Enter();
        client.Until(() => Reports.Length == 2, 3);
        gems += Reports[1].Long("oppLootGem");
        Assert.Equal(gems, Gems);
        Leave();
        Start(folder);
        client.Advance(2);
        Assert.Equal((2, gems, false), (Reports.Length, Gems, db["buildings"][House].Flag("marching")));
    }
}
