namespace Quorvel.Client;

/// <summary>Orders that waited in forms of their own before there was one for all. What they took is gone from the record already.</summary>
public partial class DataEngine
{
    private void takeOldOrders()
    {
        if (player.HasField("shieldOrder")) takeOldShield();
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

    /// <summary>It may have been answered before.</summary>
    private void enterOldOrder(string key, string command, XSONObject request, XSONObject taken, long at) =>
        enterOrder(key, command, request, taken, at, new OrderWay { IsRenewed = true });
}
