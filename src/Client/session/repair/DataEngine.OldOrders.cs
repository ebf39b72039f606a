namespace Quorvel.Client;

/// <summary>Orders of older versions, which kept each kind in a record of its own. What they cost has already been taken from the player.</summary>
public partial class DataEngine
{
    private const string ArmyOrders = "armyOrders", BroOrders = "broOrders", ArenaEntry = "arenaEntry", Tribute = "tributeOrder", Awards = "missionAwards";

    /// <summary>Marks a gift that has already brought everything except its coins.</summary>
    private const string Booked = "isBooked";

    /// <summary>
    /// These are in the server's copy of the record, too. They are uploaded once more when they are empty,
    /// so that the next log-in doesn't bring them back.
    /// </summary>
    internal static readonly string[] OldOrders = [ArmyOrders, BroOrders];

    private void takeOldOrders()
    {
        if (player.HasField("shieldOrder")) takeOldShield();
        if (player.At(ArmyOrders) is { Count: > 0 } armies) takeOldArmies(armies);
        if (player.At(BroOrders) is { Count: > 0 } ofBrotherhood) takeOldBrotherhoodOrders(ofBrotherhood);
        if (player.HasField(ArenaEntry)) takeOldEntry();
        foreach (var award in player[Awards]?.list ?? []) enterOldOrder(award.Text("syncKey"), nameof(r.uploadMissionPoints), award.deepClone(), XSONObject.obj, d.serverTime);
        if (player.Flag(Tribute)) enterOldOrder(Guid.NewGuid().ToString(), nameof(r.payRespectToCouncil), XSONObject.obj.With(("count", 1)), XSONObject.obj, d.serverTime);
        player.RemoveField(Awards);
        player.RemoveField(Tribute);
        if (player["unfoughtAttack"] is not { } attack) return;
        // All battles that the server has fought are known.
        player.RemoveField("unfoughtAttack");
        returnAttackPrice(attack);
    }

    private void takeOldShield()
    {
        var (hours, at) = (player.Long("shieldOrder"), player.HasField("shieldOrdered") ? player.Long("shieldOrdered") : d.serverTime);
        player.RemoveField("shieldOrder");
        player.RemoveField("shieldOrdered");
        // A shield that was granted lasts longer than what protected the city before.
        if (d.db.Long("battles", "protectUntil") <= at) enterOldOrder(Guid.NewGuid().ToString(), nameof(r.protectStart), XSONObject.obj.With(("addHours", hours)), sandFor(hours), Math.Min(at, d.serverTime));
    }

    /// <summary>
    /// The orders keep their keys: soldiers whose record the server already has are waiting there for an order, or have marched. So nobody
    /// leaves twice, and whoever waits in vain comes home.
    /// </summary>
    private void takeOldArmies(XSONObject armies)
    {
        foreach (var key in armies.keys)
            enterOldOrder(key, armies[key].Text("command"), armies[key]["request"].deepClone(), armies[key]["reduceData"].deepClone(), d.serverTime);
        player.SetField(ArmyOrders, XSONObject.obj);
    }

    private void takeOldBrotherhoodOrders(XSONObject orders)
    {
        foreach (var key in orders.keys)
        {
            var (command, request) = (orders[key].Text("command"), orders[key]["request"].deepClone());
            if (command == nameof(r.donateToBrotherhood)) enterOldOrder(key, command, request.With((Booked, true)), takenFor(request), d.serverTime);
            else
            {
                // The borrowed soldiers used to be there at once. Now they come when the server says yes.
                d.db["units"].SetField("broArmy", XSONObject.obj);
                enterOldOrder(key, command, request, XSONObject.obj, d.serverTime);
            }
        }
        player.SetField(BroOrders, XSONObject.obj);
    }

    /// <summary>The server may have let the player in, and then he pays now. The order counts as given long ago, so it no longer lets anybody in.</summary>
    private void takeOldEntry()
    {
        var entry = player[ArenaEntry];
        player.RemoveField(ArenaEntry);
        if (new ArenaTerms(this, entry.Text("arenaType")) is not { isFree: false, isMet: true } terms) return;
        take(terms.price);
        enterOldOrder(Guid.NewGuid().ToString(), nameof(r.joinRTSArena), XSONObject.obj.With(("uaid", entry.Text("uaid"))), terms.price, at: 0);
    }

    /// <summary>Enters an order that may have been answered already.</summary>
    private void enterOldOrder(string key, string command, XSONObject request, XSONObject taken, long at) =>
        enterOrder(key, command, request, taken, at, new OrderWay { IsRenewed = true });
}
