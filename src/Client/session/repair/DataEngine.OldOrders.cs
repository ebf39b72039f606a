namespace Quorvel.Client;

/// <summary>Orders that waited in forms of their own before there was one for all. What they took is gone from the record already.</summary>
public partial class DataEngine
{
    private const string ArmyOrders = "armyOrders", ArenaEntry = "arenaEntry";

    /// <summary>They stand in the server's record, too, and are told once more when they are empty: the next log-in brings none again.</summary>
    internal static readonly string[] OldOrders = [ArmyOrders];

    private void takeOldOrders()
    {
        if (player.HasField("shieldOrder")) takeOldShield();
        if (player.At(ArmyOrders) is { Count: > 0 } armies) takeOldArmies(armies);
        if (player.HasField(ArenaEntry)) takeOldEntry();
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
        // One that was granted lasts longer than what protected the city before.
        if (d.db.Long("battles", "protectUntil") <= at) enterOldOrder(Guid.NewGuid().ToString(), nameof(r.protectStart), XSONObject.obj.With(("addHours", hours)), sandFor(hours), Math.Min(at, d.serverTime));
    }

    /// <summary>Under their own keys: soldiers whose record the server has already wait there for an order, or have marched. Nobody leaves twice, and who waits in vain comes home.</summary>
    private void takeOldArmies(XSONObject armies)
    {
        foreach (var key in armies.keys)
            enterOldOrder(key, armies[key].Text("command"), armies[key]["request"].deepClone(), armies[key]["reduceData"].deepClone(), d.serverTime);
        player.SetField(ArmyOrders, XSONObject.obj);
    }

    /// <summary>The server may have let the player in, and then he pays now. The order counts as given long ago: it lets nobody in any more.</summary>
    private void takeOldEntry()
    {
        var entry = player[ArenaEntry];
        player.RemoveField(ArenaEntry);
        if (new ArenaTerms(this, entry.Text("arenaType")) is not { isFree: false, isMet: true } terms) return;
        take(terms.price);
        enterOldOrder(Guid.NewGuid().ToString(), nameof(r.joinRTSArena), XSONObject.obj.With(("uaid", entry.Text("uaid"))), terms.price, at: 0);
    }

    /// <summary>It may have been answered before.</summary>
    private void enterOldOrder(string key, string command, XSONObject request, XSONObject taken, long at) =>
        enterOrder(key, command, request, taken, at, new OrderWay { IsRenewed = true });
}
