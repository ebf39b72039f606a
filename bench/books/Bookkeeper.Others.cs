/*
 * Sets up the player's brotherhood and two enemies once, then refills his goods before each round.
 * The constructor ends with MeetOthers, which fills the fields that Prepare and Join rely on. Play
 * calls Prepare before it opens a new ledger with Count, so what is given here belongs to the
 * opening balance and not to a deed.
 */
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>The player's brotherhood and his enemies, and what he has at the beginning of each round.</summary>
sealed partial class Bookkeeper
{
    private const int FewSoldiers = 150, FullMailbox = 50;

    private Device president;
    private Device[] enemies;
    private string oak;

    /// <summary>
    /// Looked up at each use. Held counts its light infantry as "lent soldiers".
    /// </summary>
    private BSONObject Brotherhood => server.World.Store.Find("brotherhoods", oak);

    private void MeetOthers()
    {
        (president, enemies) = (Stranger(), [Stranger(), Stranger()]);
        server.World.Do(() => server.World.Players.Find(president.Uuid).Nation = game.getPlayerNation());
        oak = president.Found("Oak");
        server.Change("brotherhoods", oak, static own => own["units"]["lightInfantry"].SetField("own", 5000));
        president.Ask("ServiceBrotherhoodRandomMatch");
        server.Now += 60_000;
        president.Ask("ServiceBrotherhoodWarStatusCheck");
        // Nobody else may attack the player.
        server.World.Do(() => server.World.Store.Keep("raid", Id, Row.Of(("next", long.MaxValue))));
    }

    /// <summary>Somebody whose own connection always works.</summary>
    private Device Stranger()
    {
        // The guest is created while the server gives out this port as the game's address. The
        // former address must be back before the player connects again.
        var wired = server.Server.Addresses.Game;
        server.Server.Addresses.Game = port;
        var device = server.Guest();
        server.Server.Addresses.Game = wired;
        device.Beat("");
        return device;
    }

    private void Prepare()
    {
        // Only the gap is filled: with 47 unclaimed letters, three more are sent.
        for (var letters = Unclaimed.Count; letters < FullMailbox; letters++) GetLetter();
        HoldCities();
        // He may have left in an earlier round. The next change needs his entry among the members,
        // so Join has to finish first.
        if (game.getUBID() == "") Join();
        // Usually, a new member must wait for the next war, and has only three battles in each.
        server.Change("brotherhoods", oak, own => own["members"][Id].Set(("chanceLeft", 3)).RemoveField("warBlock"));
        server.Change("account", Id, static own => Array.ForEach(["nextTribute", "nextWarBattle"], own.RemoveField));
        server.World.Do(() => server.World.Players.Find(Id).Honor = 5000);
        if (Holdings.Soldiers(db["units"].ToBSONObject()) < FewSoldiers) Recruit();
        // Do holds the same lock while a deed acts.
        lock (Database.gate)
        {
            // With maxPoints 20000, a store starts at 200, 10000 or 20000. A full one makes
            // NoteUnreported list it.
            foreach (var store in Names.Resources) player[store].SetField("curPoints", player.Long(store, "maxPoints") * Any([1, 50, 100]) / 100);
            player.SetField("gem", 5000);
            player["pvpData"].SetField("currentStamina", 100);
            // A sale takes up to 19, so even two of the largest leave 12.
            db["scrolls"]["scroll34"].SetField("lv1Count", 50);
            db["items"]["item1"].SetField("count", 50);
            player["items"].SetField("box1", 5);
            player.SetField("councilTributeUntil", 0);
        }
        // Count reads the server's records, so these changes to the device's copy must arrive
        // there before Prepare returns.
        game.syncLocalDB();
        Settle();
        EnterBattles();
    }

    private void Join()
    {
        game.r.applyBrotherhood(Row.Of(("ubid", oak)));
        // The application has to be answered before the president can accept it.
        client.Until(() => game.r.isIdle, 30);
        president.Accept(Id);
        client.Until(() => game.getUBID() == oak, 60);
    }

    private void Recruit()
    {
        Arm(barrack: 5, soldiers: 600);
        game.updateCurrentPopulation();
        var units = db["units"].ToBSONObject();
        // Written straight into the server's record, so that both copies hold the same army.
        server.World.Do(() => server.World.Players.Find(Id).Replace("units", units));
    }

    /// <summary>Gives an enemy a strong, an equal or a weak army.</summary>
    private void Arm(Device enemy)
    {
        // Works on a copy, which takes effect only when Expose puts it back.
        var units = server.World.Do(() => server.World.Players.Find(enemy.Uuid)["units"].Copy());
        foreach (var (type, unit) in GameTables.Soldiers(5, Any([4000, 400, 100])))
            units[type].Set(("own", unit.Own), ("unitPhase", unit.Phase), ("atk", unit.Atk), ("health", unit.Health));
        Expose(enemy.Uuid, units);
    }

    /// <summary>Ends a player's protection, so that he can be attacked.</summary>
    private void Expose(string id, BSONObject units = null) => server.World.Do(() =>
    {
        var exposed = server.World.Players.Find(id);
        exposed["battles"].SetField("protectUntil", 0);
        exposed.Keep("battles");
        // Without units, the player keeps the army he has.
        if (units is not null) exposed.Replace("units", units);
    });
}
