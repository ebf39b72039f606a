/*
 * Follows 20 borrowed soldiers through attacks and defenses and checks that the dead are deducted
 * once, both on the device and on the server. Borrowed reads the device's number and Stored the
 * server's; they can be compared only after Beat, which waits until a heartbeat is answered. The
 * constructor founds a brotherhood and borrows its soldiers. Attack starts a battle against a
 * prepared opponent, and Lost reads the losses from the latest report.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>
/// A player borrows soldiers from his brotherhood and loses a few of them. His device and his account must always agree with the reports.
/// </summary>
[Collection(ClientTrees.Name)]
public sealed class LentSoldiersPlayedTests : IDisposable
{
    private const int Lent = 20;

    /// <summary>
    /// The second folder stands for another device, which has none of the data saved on the first.
    /// </summary>
    private readonly TemporaryFolder folder = new(), second = new();
    private readonly TestServer server = new();
    private TestClient client;

    public LentSoldiersPlayedTests()
    {
        client = new TestClient(server: server, data: folder.Path);
        client.PlayAsGuest();
        lock (Database.gate)
        {
            game.d.db.Arm(1, 1, "lightInfantry")["buildings"].SetField("barrackLv", 1);
            // Without a camp, the player has no space for borrowed soldiers.
            game.d.db["buildings"].SetField("buildingCount", 2);
            game.d.db["buildings"].SetField("2", new XSONObject("""{"type":"Camp","lv":1,"x":170,"y":60,"z":0,"upgrading":false,"upgradeUntil":0,"currentAmount":0}"""));
            // The first battle takes no time. This one has to last a while, so that the game can
            // be closed before it is over.
            game.d.db["battles"].SetField("battleCount", 1);
            game.d.db["playerInfo"].SetField("maxPopulation", 100);
        }
        game.createBrotherhood("Oak", "bro1", "FR", "");
        client.Until(() => game.getBroUnitOwnedByType("lightInfantry") == 20, 30);
        // The camp and the other values were written only on the device. The heartbeat takes them
        // to the server before the loan is requested.
        Beat();
        game.borrowBroUnits("lightInfantry", Lent, Lent);
        Beat();
        // The brotherhood had exactly 20 light infantry, so after the loan it has none left.
        Assert.Equal((Lent, 0), (Borrowed, game.getBroUnitOwnedByType("lightInfantry")));
        Beat();
    }

    public void Dispose()
    {
        client.Dispose();
        server.Dispose();
        folder.Dispose();
        second.Dispose();
    }

    /// <summary>
    /// Goes through the client field, so after a change of device it means the new client's game.
    /// </summary>
    private DataEngine game => client.Game;
    private int Borrowed => game.d.db.Int("units", "broArmy", "own");

    [Fact]
    public void Borrowed_soldiers_who_fall_in_an_attack_are_deducted_only_once_even_if_another_device_handles_the_report()
    {
        Attack();
        client.Until(() => game.getAttackReportByIndex(0) is { } report && report.Flag("handled"), 30);
        var lost = Lost();
        Assert.Equal(Lent - lost, Borrowed);
        Beat();
        Assert.Equal(Lent - lost, Stored());

        // This time, the game is closed before the battle is over, and another device handles the report. The server's clock stands still until the game is
        // closed. Otherwise, the battle could end too early on a busy machine.
        server.Now = server.World.Now;
        Attack();
        // The report is already in the list, but the battle isn't over. No losses may be deducted
        // yet, so the number is still that after the first battle.
        client.Until(() => game.getAllAttackReports().Count == 2, 8);
        Assert.Equal(Lent - lost, Borrowed);
        // Both are read now because game belongs to the client that is disposed next.
        var (name, password) = (game.d.username, game.d.password);
        client.Dispose();
        server.Now = null;
        client = new TestClient(server: server, data: second.Path);
        client.LogIn(name, password);
        client.Until(() => client.UI.initFinished && game.getAllAttackReports() is { Count: 2 } reports && reports[1].Flag("handled"), 60);
        // Both battles count. With 3 dead in the first and 2 in the second, 20 - 5 = 15 must be
        // left on the second device and on the server.
        lost += Lost();
        Assert.Equal(Lent - lost, Borrowed);
        Beat();
        Assert.Equal(Lent - lost, Stored());
    }

    [Fact]
    public void Whoever_has_only_borrowed_soldiers_left_can_still_find_and_attack_an_opponent()
    {
        // The player's own soldier goes, so the borrowed ones alone have to be enough for the
        // search and the attack.
        lock (Database.gate) game.d.db["units"]["lightInfantry"].SetField("own", 0);
        client.Click("mainUI/battleButtonInner");
        client.Click("battleEntranceUI/matchTile");
        client.Until(() => client.Shows("battleUI/tsAttackButton") && game.r.cmds.Count == 0, 30);
        client.Click("battleUI/tsAttackButton");
        client.Until(() => game.getAttackReportByIndex(0) is { } report && report.Flag("handled"), 60);
    }

    [Fact]
    public void Borrowed_soldiers_who_fall_in_a_defense_are_deducted_too()
    {
        var raider = server.Guest();
        server.Arm(raider, """
            "units":{"heavyInfantry":{"own":40,"unitPhase":1,"atk":500,"health":1380,"atkSpeed":100,"atkAccuracy":50}}
            """);
        // The server fights this battle without the defender's client, which learns of it only
        // through the heartbeat below.
        var report = server.Fight(raider, game.d.uuid, "normal");
        var lost = (int)report["defenderBroUnitsLost"][0].n;
        Assert.InRange(lost, 1, Lent);
        Beat();
        // Stars belong to the attacker: with less than one, the defense has held.
        var line = report["stars"].n < 1 ? "NormalDefenseWon" : "NormalDefenseDefeated";
        client.Until(() => client.Text("toaster/toasterText") == game.lng.getText(line).Replace("[1]", raider.Name), 20);
        Beat();
        Assert.Equal((Lent - lost, Lent - lost), (Borrowed, Stored()));
    }

    /// <summary>A message names the attacker, so the player needn't look in his mail. Attacks in the arena are left out: they don't harm his city.</summary>
    [Fact]
    public void Whoever_comes_back_hears_who_has_attacked_his_city()
    {
        Beat();
        var (id, name, password) = (game.d.uuid, game.d.username, game.d.password);
        client.Dispose();
        var raider = server.Guest();
        server.Arm(raider, """
            "units":{"heavyInfantry":{"own":40,"unitPhase":1,"atk":500,"health":1380,"atkSpeed":100,"atkAccuracy":50}}
            """);
        var line = server.Fight(raider, id, "normal")["stars"].n < 1 ? "NormalDefenseWon" : "NormalDefenseDefeated";
        // The arena report is added after the raid and is therefore the newer one. The message
        // must still name the raider, not Anna.
        server.World.Do(() => server.World.Players.Find(id).Report(Row.Of(("urid", "arena"), ("mode", "arena"), ("stars", 3), ("attackerName", "Anna"))));
        client = new TestClient(server: server, data: second.Path);
        client.LogIn(name, password);
        client.Until(() => client.UI.toastMsg.currentToast == game.lng.getText(line).Replace("[1]", raider.Name), 60);
        // A press on the message must open the report of the defense.
        client.Click("toaster/toastPlace");
        client.Until(() => client.Shows("defenseReportUI"), 2);
    }

    /// <summary>Attacks an opponent who can't be beaten and who kills a few of the borrowed soldiers.</summary>
    private void Attack()
    {
        client.Until(() => !client.UI.isMatchBattling() && game.itemCacheBuilt && game.r.cmds.Count == 0, 60);
        var strong = server.Guest();
        // A hit takes about a quarter of a light infantryman's health, so the borrowed soldiers
        // suffer losses but don't fall at the first blow. The enemy's health of 100000 keeps him
        // from being beaten.
        var strength = game.d.db.Int("units", "lightInfantry", "health") / 4;
        server.Arm(strong, "\"units\":{\"heavyInfantry\":{\"own\":40,\"unitPhase\":1,\"health\":100000,\"atkSpeed\":100,\"atkAccuracy\":50,\"atk\":" + strength + "}}");
        var attack = Guid.NewGuid().ToString();
        // The invented arena report names the strong guest as an attacker. It gives the player a
        // reason for revenge, and the request below refers to it by its urid, so the opponent is
        // this guest and not a random one.
        server.World.Do(() => server.World.Players.Find(game.d.uuid).Report(Row.Of(("urid", attack), ("mode", "arena"), ("attackerPlayerInfo", Row.Of(("uuid", strong.Uuid))))));
        game.r.getTargetMatch(Row.Of(("targetUUID", strong.Uuid), ("urid", attack), ("isRevenge", true)));
        client.Until(() => client.Shows("battleUI/tsAttackButton") && game.r.cmds.Count == 0, 60);
        client.Click("battleUI/tsAttackButton");
    }

    private int Lost()
    {
        var report = game.getAllAttackReports().list[^1];
        // The report holds the number from before the battle. With 3 dead, the device must have
        // 17, and 17 + 3 = 20. This holds only once the report is handled.
        Assert.Equal(Borrowed + report["broUnitsLost"][0].Int(), report.Int("attackerUnits", "broArmy", "own"));
        // At least one soldier must have fallen, or the checks of the deduction would prove
        // nothing.
        Assert.InRange(report["broUnitsLost"][0].Int(), 1, Lent);
        return report["broUnitsLost"][0].Int();
    }

    /// <summary>
    /// A player without a row for borrowed soldiers counts as having 0.
    /// </summary>
    private long Stored() => server.World.Do(() => server.World.Players.Find(game.d.uuid)["units"]["broArmy"]["own"]?.n ?? 0);

    private void Beat()
    {
        game.sync.heartbeat();
        // The queue must be empty and the next heartbeat allowed again; only then has this one
        // been dealt with.
        client.Until(() => game.r.cmds.Count == 0 && game.sync.allowHeartbeat, 60);
        client.Advance(0.2);
    }
}
