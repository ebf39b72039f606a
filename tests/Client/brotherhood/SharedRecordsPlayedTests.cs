using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>
/// Each device has copies of two of the server's records: the brotherhood's and the council's. When a president gives a command, his device
/// changes its copies before the server has agreed. If the server refuses, he is told so, and both copies soon match the server's again.
/// </summary>
public sealed class SharedRecordsPlayedTests : PlayedGame
{
    /// <summary>What the president does. Each key is the name of the command that is sent.</summary>
    public static readonly Dictionary<string, Action<DataEngine>> Deeds = new()
    {
        ["brotherhoodTrain"] = game =>
        {
            var cost = XSONObject.obj;
            game.getBroTrainCost(XSONObject.obj.With(("lightInfantryAmount", 3)), cost);
            game.broTrain(cost);
        },
        ["brotherhoodBarrackUpgrade"] = game => game.upgradeBroBarrack(),
        ["brotherhoodUpgradeBuff"] = game => game.broUpgradeBuff("1"),
        ["brotherhoodActivateScroll"] = game => game.useBroScroll("scroll18"),
        ["brotherhoodSellItem"] = game => game.sellBroInventoryItem("item", "item1", 1, 2),
        ["brotherhoodAnnounce"] = game =>
        {
            var form = game.u.root.GetInChildren<CtlBroAnnounceUI>();
            form.announcementText = "Hold the walls";
            form.doAnnounce();
        },
        ["donateCivToCouncil"] = game =>
        {
            var form = game.u.root.GetInChildren<CtlCouncilDonateCiv>();
            form.donationInfo = XSONObject.obj.With(("civilizationRes", 5));
            form.doDonation();
        },
        ["councilActivatePolicy"] = game =>
        {
            var policy = game.u.councilUI.Get<CtlCouncilUI>().proclamationItemList[3];
            policy.index = 4;
            policy.activePolicy();
        },
    };

    public enum Fault { Refusal, FullDisk, FullDiskAndRestart }

    [Theory, InlineData(Fault.Refusal), InlineData(Fault.FullDisk), InlineData(Fault.FullDiskAndRestart)]
    public void What_the_server_has_refused_or_couldnt_store_doesnt_stay_on_the_device(Fault fault)
    {
        player["material"].Set(("curPoints", 60_000), ("maxPoints", 90_000));
        game.createBrotherhood("Night Watch", "bro1", "FR", "");
        client.Until(() => game.getUBID() != "", 60);
        Change("brotherhoods", game.getUBID(), static own =>
        {
            own.Set(("lv", 9), ("money", 90_000), ("material", 90_000), ("timeSand", 90_000), ("civilizationRes", 90));
            own["scrolls"].SetField("scroll18", new BSONObject("""{"lv1Count":20,"power":0}"""));
            foreach (var (id, name) in new[] { ("item1", "Feather"), ("item2", "YewWood") }) own["items"].SetField(id, new BSONObject($$"""{"itemName":"{{name}}","count":50,"getCount":0}"""));
        });
        Change("council", "", council =>
        {
            council["current"]["brotherhoods"][0].SetField("ubid", game.getUBID());
            council["current"].SetField("civPoints", 9000);
            council["current"]["policies"]["policy4"].Set(("funcEnd", 0), ("status", 0));
        });
        // The server refuses the commands because the player is no longer president. His device hasn't been told.
        if (fault == Fault.Refusal) Change("brotherhoods", game.getUBID(), own => own["members"][game.d.uuid].SetField("president", 0), isTold: false);
        else LetStore(false);
        foreach (var (command, deed) in Deeds)
        {
            var before = Shown();
            deed(game);
            Assert.True(before != Shown(), command);
        }
        client.Until(() => client.Shows("toaster") && client.Text("toaster/toasterText") == game.lng.getText(fault == Fault.Refusal ? "DeedTooLate" : "serviceUnavailable"), 30);
        client.Until(() => game.r.cmds.Count == 0, 60);
        if (fault == Fault.FullDisk) LetStore(true);
        if (fault == Fault.FullDiskAndRestart) server.Restart();
        Upload();
        Upload();
        var shown = Shown();
        Change("brotherhoods", game.getUBID(), static _ => { });
        Change("council", "", static _ => { });
        Assert.Equal(Shown(), shown);
    }

    /// <param name="anything">If false, the server can't store anything, not even a refusal, as on a disk that is completely full.</param>
    private void LetStore(bool anything) => server.World.Do(() => server.World.Store.Run($"PRAGMA query_only = {!anything}"));

    /// <summary>This device's copies of both records.</summary>
    private string Shown()
    {
        var (own, council) = (db["brotherhood"].ToBSONObject(), db["councils"].ToBSONObject());
        own.RemoveField("version");
        council.RemoveField("version");
        return $"{own}\n{council}";
    }

    private void Change(string kind, string id, Action<BSONObject> change, bool isTold = true)
    {
        server.Change(kind, id, record =>
        {
            change(record);
            if (isTold) record.SetField("version", record["version"].n + 1);
        });
        if (isTold) Upload();
    }
}
