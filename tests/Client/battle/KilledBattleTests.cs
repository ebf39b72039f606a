/*
 * Breaks the connection around an attack, kills the client and starts a new one on the same data
 * folder. A Wire between client and server can drop replies or cut requests short. The constructor
 * brings a guest with 50 soldiers to the point where an opponent is on offer; each test then sets
 * the Wire, attacks and calls KillAndStart. Afterwards, the reports and costs on the device are
 * compared with Fought, which reads the server's own store.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>
/// The game is killed right after an attack. At the next start, the battle must have been fought and paid for once, or not at all.
/// </summary>
[Collection(ClientTrees.Name)]
public sealed class KilledBattleTests : IDisposable
{
    /// <summary>
    /// The folder outlives the client. What the killed game has saved there is all that the next
    /// one knows of the attack.
    /// </summary>
    private readonly TemporaryFolder folder = new();
    private readonly TestServer server = new();
    private readonly Wire wire;
    private TestClient client;

    public KilledBattleTests()
    {
        var port = server.Port;
        wire = new Wire(port);
        client = new TestClient(server: server, data: folder.Path);
        client.PlayAsGuest();
        // The guest has logged in directly, so his client is sent to the Wire by hand. The
        // server's own address is changed as well, so that it names the Wire from now on.
        client.Game.r.xioServerPort = server.Server.Addresses.Game = wire.Port;
        var db = client.Game.d.db;
        lock (Database.gate)
        {
            db.Arm(1, 50)["buildings"].SetField("barrackLv", 1);
            // The first battle takes no time, so this one must not count as the first.
            db["battles"].SetField("battleCount", 1);
            db["playerInfo"].SetField("maxPopulation", 50);
            client.Game.sync.fullHeartbeat();
        }
        // The server must have the soldiers from the heartbeat before the search and the attack,
        // so the queue has to be empty.
        client.Until(() => client.Game.itemCacheBuilt && client.Game.r.cmds.Count == 0, 60);
        client.Click("mainUI/battleButtonInner");
        client.Click("battleEntranceUI/matchTile");
        client.Until(() => client.Shows("battleUI/tsAttackButton") && client.Game.r.cmds.Count == 0, 60);
    }

    public void Dispose()
    {
        // The client goes first, then the Wire, then the server, so nothing is closed while
        // something that uses it is still running.
        client.Dispose();
        wire.Dispose();
        server.Dispose();
        folder.Dispose();
    }

    /// <summary>
    /// Read through the current client each time, so after a restart it gives the new client's
    /// value.
    /// </summary>
    private long Stamina => client.Game.d.db.Long("playerInfo", "pvpData", "currentStamina");

    [Fact]
    public void A_battle_whose_result_never_arrived_is_reported_at_the_next_start_and_costs_stamina_once()
    {
        var stamina = Stamina;
        var link = client.Game.r;
        // Only the answer to the attack is dropped; other replies pass. The server has therefore
        // fought the battle while the device knows nothing of the result.
        wire.Reply = reply => link.currentCommand == nameof(link.normalBattle) ? [] : [reply];
        client.Click("battleUI/tsAttackButton");
        KillAndStart();
        client.Until(() => client.Game.getAllAttackReports().Count == 1 && client.Game.getAttackReportByIndex(0).Flag("handled"), 60);
        Assert.Equal(stamina - client.Game.getPvPStaminaCost(), Stamina);
        // Exactly one battle on the server, with the same urid as the report on the device, shows
        // that the attack wasn't sent as a second battle.
        Assert.Equal(client.Game.getAttackReportByIndex(0).Text("urid"), Assert.Single(Fought()));
    }

    [Fact]
    public void An_attack_that_never_reached_the_server_is_fought_at_the_next_start()
    {
        var stamina = Stamina;
        // The request is cut off, so the server never has the whole attack. The device has already
        // taken the stamina by then, as the next check shows.
        wire.RequestBytes = 100;
        client.Click("battleUI/tsAttackButton");
        Assert.Equal(stamina - client.Game.getPvPStaminaCost(), Stamina);
        KillAndStart();
        client.Until(() => client.Game.getAllAttackReports().Count == 1 && client.Game.getAttackReportByIndex(0).Flag("handled"), 60);
        // The stamina was paid before the kill. Fighting the battle at the next start must not
        // take it again.
        Assert.Equal((stamina - client.Game.getPvPStaminaCost(), false), (Stamina, client.Game.isAttackUnderWay()));
        Assert.Equal(client.Game.getAttackReportByIndex(0).Text("urid"), Assert.Single(Fought()));
    }

    /// <summary>A player who comes back a day after his attack may have other plans for the soldiers.</summary>
    [Fact]
    public void An_attack_that_never_reached_the_server_isnt_fought_a_day_later()
    {
        var chances = client.Game.getAICampaignChanceLeft();
        client.Game.getCampaignMatch();
        client.Advance(0.1);
        wire.RequestBytes = 100;
        client.Click("battleUI/normalAttackButton");
        KillAndStart(after: 86_400_000);
        client.Until(() => !client.Game.isAttackUnderWay(), 60);
        // The saved attack is given up, not sent late: the server has no report of it.
        Assert.Empty(Fought());
        Assert.Equal(chances, client.Game.getAICampaignChanceLeft());
        // The player isn't told that the attack was refused: he no longer thinks of it.
        for (var moment = 0; moment < 20; moment++, client.Advance(0.5)) Assert.NotEqual(client.Game.lng.getText("verificationFailed"), client.UI.toastMsg.currentToast);
    }

    /// <summary>The brotherhood's record, which the game loads at the next start, already counts the battle. The game must not count it again.</summary>
    [Fact]
    public void A_battle_in_a_brotherhoods_war_uses_up_one_chance()
    {
        client.UI.unsetPopupUI();
        client.Game.createBrotherhood("Night Watch", "bro1", "FR", "");
        client.Until(() => client.Game.isPresident() && client.Game.r.cmds.Count == 0, 30);
        client.Game.r.getRandomBrotherhoodMatch(BSONObject.obj);
        client.Until(client.Game.isBrotherhoodInWar, 180);
        client.Game.broMemberSearchBattle();
        client.Until(() => client.Shows("battleUI/normalAttackButton") && client.Game.r.cmds.Count == 0, 60);
        var link = client.Game.r;
        wire.Reply = reply => link.currentCommand == nameof(link.normalBattle) ? [] : [reply];
        client.Click("battleUI/normalAttackButton");
        KillAndStart();
        client.Until(() => !client.Game.isAttackUnderWay(), 60);
        Assert.Single(Fought());
        Assert.Equal(2, client.Game.d.db.Int("brotherhood", "members", client.Game.d.uuid, "chanceLeft"));
    }

    private IEnumerable<string> Fought()
    {
        var uuid = client.Game.d.uuid;
        // ToArray copies the keys inside World.Do, so the caller doesn't walk through the store's
        // rows outside it.
        return server.World.Do(() => server.World.Store.Find("reports", uuid)["attackReports"].keys.ToArray());
    }

    /// <summary>Gives the game time to save, kills it, and starts it again.</summary>
    /// <param name="after">How many milliseconds pass until the next start.</param>
    private void KillAndStart(long after = 0)
    {
        client.Advance(8);
        client.Dispose();
        // The clock jumps only after the old client is gone, so that one can't notice the later
        // time and react to it.
        if (after > 0) server.Now = server.World.Now + after;
        (wire.Reply, wire.RequestBytes) = (reply => [reply], int.MaxValue);
        client = new TestClient(server: server, data: folder.Path);
        client.Until(() => client.UI.initFinished, 60);
    }
}
