using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>Played with the mouse, on a local server: a leader builds up his brotherhood's army, and members borrow from it.</summary>
public sealed class BrotherhoodArmyPlayedTests : PlayedGame
{
    private XSONObject own => db["brotherhood"];
    private string lent => $"{db.Text("units", "broArmy", "unitType")} {db.Int("units", "broArmy", "own")}";

    [Fact]
    public void Borrowed_soldiers_outlast_a_restart_and_nobody_gets_soldiers_that_another_member_has_already_borrowed()
    {
        Found();
        var other = Welcome();

        // The brotherhood starts with 20 light infantry. Members may fill a fifth of their camps with borrowed soldiers, which is enough for all 20.
        OpenLoans();
        Take(0.6f, "12/20");
        client.Until(() => player["orders"].Count == 0, 30);
        Assert.Equal(("lightInfantry 12", 8, 1), (lent, own.Int("units", "lightInfantry", "own"), player.Int("dailyTask", "task10", "current")));
        Upload();
        client.Advance(40);
        OpenBarrack();
        client.Click("broBarrackUI/btnFinish");
        Assert.False(client.Shows("broBorrowUI"));

        KillAndStart();
        Assert.Equal(("lightInfantry 12", 8), (lent, own.Int("units", "lightInfantry", "own")));
        Assert.Empty(player["orders"].keys);

        // The borrowed soldiers fall. Then somebody else borrows before the player does.
        db["units"].SetField("broArmy", XSONObject.obj);
        Upload();
        OpenLoans();
        Assert.Equal("success", other.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"borrowUnits\",\"ubid\":\"{game.getUBID()}\",\"unitType\":\"lightInfantry\",\"amount\":5,\"syncKey\":\"first\"")["request"].str);
        Take(1, "8/8");
        client.Until(() => player["orders"].Count == 0, 30);
        Assert.Equal(0, db.Int("units", "broArmy", "own"));
        client.Until(() => client.Text("toaster/toasterText") == game.lng.getText("BorrowLate"), 10);
        client.Until(() => own.Int("units", "lightInfantry", "own") == 3, 60);

        OpenLoans();
        client.Click("broBorrowUI/historyButton");
        client.Advance(0.3);
        var loans = client.Find("broLoansUI/historyList").Children.Where(row => row.Active).Select(row => row.Get<CtlBroBorrowHistoryItem>()).ToList();
        Assert.Equal([(other.Name, "- 5"), (game.d.username, "- 12")], loans.Select(loan => (loan.username.Value, loan.borrowNr.Value)));
    }

    /// <summary>Without the screen's question, the next heartbeat would be half a minute away.</summary>
    [Fact]
    public void The_list_of_loans_shows_at_once_what_a_friend_has_just_borrowed()
    {
        Found();
        var other = Welcome();
        OpenLoans();
        // What the game does by itself when a screen opens has been uploaded by then.
        client.Advance(5);
        Upload();
        other.Ask("ServiceBrotherhoodOperation", $"\"mode\":\"borrowUnits\",\"ubid\":\"{game.getUBID()}\",\"unitType\":\"lightInfantry\",\"amount\":5,\"syncKey\":\"first\"");
        client.Click("broBorrowUI/historyButton");
        client.Advance(0.1);
        Assert.True(client.Shows("broLoansUI/noLoans"));
        client.Until(() => client.Shows("broLoansUI/historyList/username"), 5);
        Assert.Equal(other.Name, client.Text("broLoansUI/historyList/username"));
    }

    /// <summary>The log-in replaces the device's records with the server's, so anything that hadn't reached the server would be lost.</summary>
    [Fact]
    public void What_the_leader_has_ordered_is_still_there_after_a_new_log_in()
    {
        Found();
        Build("ForeignMinistry");
        foreach (var fund in new[] { "money", "material", "timeSand" }) player[fund].Set(("curPoints", 90_000), ("maxPoints", 90_000));
        Upload();
        game.donateToBrotherhood(new XSONObject("""{"resource":{"money":80000,"material":80000,"timeSand":20000,"civilizationRes":0},"scroll":{},"compoundScroll":{},"item":{}}"""));
        client.Until(() => own.Int("lv") >= 2 && game.r.cmds.Count == 0, 60);

        OpenBarrack();
        client.Find("broBarrackUI/lightInfantryRow").GetInChildren<Slider>().Value = 0.1f;
        client.Advance(0.1);
        client.Click("broBarrackUI/btnTrain");
        // After the first press the order is empty, so a second press trains nobody.
        client.Click("broBarrackUI/btnTrain");
        client.Click("broBarrackUI/upgradeTab");
        client.Advance(0.1);
        client.Click("broBarrackUI/upgradeButton");
        client.Until(() => !client.UI.waiting, 30);
        client.UI.setPopupUI(client.UI.broBuffUI, "");
        client.Advance(0.3);
        client.Click("broBuffUI/buff1/upgradeButton");
        Assert.Equal($"28 2 1 {80_000 - own.Int("Barrack", "lv2", "buildMaterial")}", Army());
        var (army, funds) = (Army(), Funds());

        LogInAgain();
        Assert.Equal((army, funds), (Army(), Funds()));

        string Army() => $"{own.Int("units", "lightInfantry", "own")} {own.Int("barrackLv")} {own.Int("memberBuff", "1", "curLv")} {own.Int("material")}";
        string Funds() => $"{own.Int("money")} {own.Int("timeSand")} {own.Int("barrack", "currentPopulation")}";
    }

    private void Found()
    {
        Grow(palace: 2, barrack: 1, soldiers: 10);
        Build("Camp");
        player["material"].Set(("curPoints", 60_000), ("maxPoints", 90_000));
        game.createBrotherhood("Night Watch", "bro1", "FR", "");
        client.Until(() => game.getUBID() != "", 60);
    }

    /// <summary>Adds another member, whose camps have space for borrowed soldiers.</summary>
    private Device Welcome()
    {
        var other = server.Guest();
        server.World.Do(() => server.World.Players.Find(other.Uuid)["playerInfo"].SetField("maxPopulation", 100));
        other.Apply(game.getUBID());
        game.r.acceptMember(Row.Of(("applicantID", other.Uuid)));
        Upload();
        return other;
    }

    private void Take(float share, string said)
    {
        client.Find("broBorrowUI/lightInfantryUI").GetInChildren<Slider>().Value = share;
        Assert.Equal(said, client.Text("broBorrowUI/lightInfantryUI/borrowNr"));
        client.Click("broBorrowUI/borrowBtn");
        Assert.False(client.Shows("broBorrowUI"));
    }

    private void OpenBarrack()
    {
        CloseScreen();
        client.UI.setPopupUI(client.UI.broBarrackUI, "");
        client.Advance(0.5);
    }

    private void OpenLoans()
    {
        OpenBarrack();
        client.Click("broBarrackUI/btnFinish");
        client.Advance(0.5);
    }
}
