namespace Quorvel.Client;

/// <summary>
/// Takes over orders from an older version of the game, which kept each kind of order in a record of its own. An order is a request that the game keeps until
/// the server has answered it. The player has already paid for the old ones, except for those to enter an arena.
/// </summary>
public partial class DataEngine
{
    private const string ArmyOrders = "armyOrders", BroOrders = "broOrders", ArenaEntry = "arenaEntry", Tribute = "tributeOrder", Awards = "missionAwards";

    /// <summary>
    /// Marks a donation to the brotherhood if the older version has already rewarded the player for it: with coins, and with progress in his tasks,
    /// quests and missions.
    /// </summary>
    private const string Booked = "isBooked";

    /// <summary>
    /// The old records that the server has, too. After they have been emptied, they are
    /// uploaded once more, so that the next log-in doesn't restore them.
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
        // The game already knows all battles that the server has fought, so this attack never took place.
        player.RemoveField("unfoughtAttack");
        returnAttackPrice(attack);
    }

    private void takeOldShield()
    {
        var (hours, at) = (player.Long("shieldOrder"), player.HasField("shieldOrdered") ? player.Long("shieldOrdered") : d.serverTime);
        player.RemoveField("shieldOrder");
        player.RemoveField("shieldOrdered");
        // Protection that lasts beyond the time of the order is taken as a sign that the server has granted the shield. In that
        // case, the order is dropped, so that the player doesn't get a second shield.
        if (d.db.Long("battles", "protectUntil") <= at) enterOldOrder(Guid.NewGuid().ToString(), nameof(r.protectStart), XSONObject.obj.With(("addHours", hours)), sandFor(hours), Math.Min(at, d.serverTime));
    }

    /// <summary>
    /// Takes over old orders for armies. They keep their keys, by which the server knows whether the soldiers have already marched. So no
    /// soldiers march twice, and the server keeps none that should have marched.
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
                // Borrowed soldiers used to arrive before the server had answered. Now they arrive when it says yes.
                d.db["units"].SetField("broArmy", XSONObject.obj);
                enterOldOrder(key, command, request, XSONObject.obj, d.serverTime);
            }
        }
        player.SetField(BroOrders, XSONObject.obj);
    }

    /// <summary>
    /// Takes over an old order to enter an arena, and charges for it now. The order is dated long ago, so that the server gives the
    /// player no new seat. It only confirms a seat that he already has. If he has none, it refuses, and he gets the price back.
    /// </summary>
    private void takeOldEntry()
    {
        var entry = player[ArenaEntry];
        player.RemoveField(ArenaEntry);
        if (new ArenaTerms(this, entry.Text("arenaType")) is not { isFree: false, isMet: true } terms) return;
        take(terms.price);
        enterOldOrder(Guid.NewGuid().ToString(), nameof(r.joinRTSArena), XSONObject.obj.With(("uaid", entry.Text("uaid"))), terms.price, at: 0);
    }

    /// <summary>Enters an order that the server may already have answered.</summary>
    private void enterOldOrder(string key, string command, XSONObject request, XSONObject taken, long at) =>
        enterOrder(key, command, request, taken, at, new OrderWay { IsRenewed = true });
}
