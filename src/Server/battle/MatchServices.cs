using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Opponents near the player, and chosen ones.</summary>
internal sealed class MatchServices(World world)
{
    private const string Locks = "lock";
    private const int Offered = 8, Spread = 3;
    private const long Valid = 600_000;

    public void Enter(Services services)
    {
        services.ForPlayers("ServiceRandomMatch", OfferRandom);
        services.ForPlayers("ServiceTargetMatch", OfferTarget);
        services.ForPlayers("ServiceUnlockPlayers", (request, _) => Unlock(request.Player, request.Tree("playerUnlockList")));
        services.ForAnybody("ServiceUploadSingularSample", (_, _) => { });
    }

    /// <summary>
    /// Players near the own honor and palace, weaker ones for who loses often. Not all are the very nearest: there is something to choose. Until they are
    /// freed, nobody else gets them.
    /// </summary>
    private void OfferRandom(Request request, BSONObject reply)
    {
        var player = request.Player;
        Unlock(player, request.Tree("playerUnlockList"));
        var honor = player.Honor + (request.Number("winRate") - 65) * 5;
        var opponents = BSONObject.obj;
        foreach (var other in world.Players.Near(player, honor).Where(other => IsFree(other, player)).Where(static (_, at) => at % Spread == 0).Take(Offered))
        {
            world.Store.Keep(Locks, other.Id, Row.Of(("by", player.Id), ("until", world.Now + Valid)));
            opponents.AddField(other.Id, Opponent.Of(world, other));
        }
        opponents.AddField("validUntil", world.Now + Valid);
        reply.AddField("oppPlayers", opponents);
    }

    private void OfferTarget(Request request, BSONObject reply)
    {
        var target = world.Players.Find(request.Text("targetUUID")) ?? throw new Refusal("verificationFailed");
        // Somebody else may have been faster than the brotherhood's list on the device.
        if (request.Body.HasField("isBroRevenge") && request.Brotherhood(world).Wanted(request.Text("urid")) is null) throw new Refusal("verificationFailed");
        var opponent = Opponent.Of(world, target).With(
            ("isPlayerAttackable", !target.IsProtected), ("targetUUID", target.Id), ("validUntil", world.Now + Valid));
        if (request.Body.HasField("isBroRevenge")) opponent.With(("isBroRevenge", true), ("broURID", request.Text("urid")));
        reply.AddField("targetPlayer", opponent);
        reply.AddField("urid", request.Text("urid"));
    }

    private bool IsFree(Player other, Player player) =>
        world.Store.Find(Locks, other.Id) is not { } held || held["by"].str == player.Id || held["until"].n <= world.Now;

    private void Unlock(Player player, BSONObject ids)
    {
        foreach (var id in ids.list)
            if (id.str is { Length: > 0 } other && world.Store.Find(Locks, other)?["by"].str == player.Id) world.Store.Remove(Locks, other);
    }
}
