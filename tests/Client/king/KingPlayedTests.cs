using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>A young king's first evening, by mouse, with the game killed in the middle of it.</summary>
[Collection(ClientTrees.Name)]
public sealed class KingPlayedTests : IDisposable
{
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

    private XSONObject King => client.Game.d.db["playerInfo"]["king"];
    private XSONObject Stored => server.World.Do(() => server.World.Players.Find(client.Game.d.uuid)["playerInfo"]["king"].ToXSONObject());

    private void Start(TemporaryFolder data) => client = new TestClient(server: server, data: data.Path);

    private void Enter() => client.Until(() => client.UI.initFinished && client.UI.sceneLoaded && client.Game.itemCacheBuilt, 60);

    /// <summary>Ends the game without a word, and comes back after some time.</summary>
    private void Kill(long after)
    {
        client.Stage.Finish(TimeSpan.FromSeconds(30));
        client.Dispose();
        server.Now += after;
        Start(folder);
        Enter();
    }

    private CtlKingAdvantageUI Policies => client.UI.ctlKingAdvantageUI2.ctlPolicyUI;
    private CtlKingAdvantageItem Policy(string id) => Policies.advantageItemList.Find(row => row.itemID == id);

    private void Press(SceneObject item)
    {
        item.Parent.GetInParents<ScrollView>()?.ScrollTo(item);
        client.Advance(0.5);
        Assert.Null(item.OutOfReach);
        client.Click(item.ScreenPoint());
    }

    private void Choose(int slot, string id)
    {
        Press(Policies.slotItemList[slot].Object);
        Press(Policy(id).chooseCoverButton);
    }

    [Fact]
    public void The_first_policy_rises_and_nothing_is_lost_or_doubled()
    {
        Start(folder);
        client.PlayAsGuest();
        Enter();
        client.Game.directUpgardePalaceToLv(2);
        client.Advance(0.3);

        // A policy works as soon as it lies in a slot, and the server hears of it within a second.
        client.Click("mainUI/btnMajesty");
        var income = client.Game.bm.getMoneyProductBuff();
        Choose(0, "cnCiv");
        Choose(0, "usCiv");
        Assert.Equal(income + 0.01f, client.Game.bm.getMoneyProductBuff(), 4);
        client.Until(() => Stored["policy"]["slotData"][0].str == "usCiv", 2);

        // What a first chest holds, and a gem or two for what is missing.
        client.Game.claimRewardInXSONArray(new XSONObject("""
            [{"slotQuality":"White","slotCount":1,"slotID":"cotton","type":"policyItem"},{"slotQuality":"White","slotCount":1,"slotID":"sceptre","type":"sceptre"}]
            """), false);
        client.Game.d.db["playerInfo"].SetField("gem", 50);
        Press(Policy("usCiv").upgradeButton);
        client.Click("kingAdvantageUpgradeUI/mainBuyPanel");
        client.Advance(0.1);
        client.Click("gemUsageUI/buttonUseGem");
        client.Advance(0.1);
        Assert.Equal(48, client.Game.d.db.Int("playerInfo", "gem"));
        client.Click("kingAdvantageUpgradeUI/mainUpgradeButton");
        Assert.Equal((true, 0, 0), (King["policy"].Flag("upgrading"), King.Int("sceptreWhite"), King["policyItems"].list.Sum(stock => (int)stock.GetNumber())));

        Kill(after: 60_000);
        Assert.Equal((true, "usCiv", 48, 0), (King["policy"].Flag("upgrading"), King["policy"].Text("harvestID"), client.Game.d.db.Int("playerInfo", "gem"), King.Int("sceptreWhite")));
        Kill(after: 3_600_000);
        client.Until(() => King.Int("policy", "usCiv", "mainLv") == 2, 3);
        Assert.Equal(income + 0.02f, client.Game.bm.getMoneyProductBuff(), 4);
        Kill(after: 1000);
        client.Advance(3);
        Assert.Equal((2, false), (King.Int("policy", "usCiv", "mainLv"), King["policy"].Flag("upgrading")));

        // Another device finds the same king.
        client.Until(() => Stored["policy"]["usCiv"].Int("mainLv") == 2, 10);
        var (name, password, king) = (client.Game.d.username, client.Game.d.password, King.ToString());
        client.Stage.Finish(TimeSpan.FromSeconds(30));
        client.Dispose();
        Start(second);
        client.LogIn(name, password);
        Enter();
        Assert.Equal(king, King.ToString());
        Assert.Equal(income + 0.02f, client.Game.bm.getMoneyProductBuff(), 4);
    }

    [Fact]
    public void A_quiet_screen_leaves_no_garbage()
    {
        Start(folder);
        client.PlayAsGuest();
        Enter();
        client.Game.directUpgardePalaceToLv(2);
        client.Advance(0.3);
        client.Click("mainUI/btnMajesty");
        client.Advance(1);
        var screen = client.UI.ctlKingAdvantageUI2;
        Assert.Equal(0, Garbage.Of(() =>
        {
            screen.OnFrame();
            screen.ctlPolicyUI.OnFrame();
            foreach (var row in screen.ctlPolicyUI.advantageItemList) row.OnFrame();
        }));
    }
}
