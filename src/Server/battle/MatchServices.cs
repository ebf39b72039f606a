using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Opponents near the player, and chosen ones.</summary>
internal sealed class MatchServices(World world)
{
    private const int Alike = 2;

    /// <summary>Nobody is offered who has so much more honor than looked for: newcomers who begin together would meet armies that none of them can beat.</summary>
    private const long Above = 100;

    /// <summary>A world with so many computer players has no more of them come: there, several players are offered the same opponents.</summary>
    private const int Crowded = 1000;

    /// <summary>No more are looked at for one search, nearest first.</summary>
    private const int Seen = 200;

    /// <summary>Who has more honor than his army can defend still finds somebody to beat: opponents of so much of it, in percent.</summary>
    private static readonly int[] shares = [70, 45, 100, 25];

    /// <summary>Who was offered to whom, and until when. After a restart all are free.</summary>
    private readonly Dictionary<string, (string By, long Until)> held = [];

    public void Enter(Services services)
    {
        services.ForPlayers("ServiceRandomMatch", OfferRandom);
        services.ForPlayers("ServiceTargetMatch", OfferTarget);
        services.ForPlayers("ServiceUnlockPlayers", (request, _) => Unlock(request.Player, request.Tree("playerUnlockList")));
        services.ForAnybody("ServiceUploadSingularSample", (_, _) => { });
    }

    /// <summary>Two players of each strength, all of them weaker for who loses often. Until they are freed, others get them only in a crowded world.</summary>
    private void OfferRandom(Request request, BSONObject reply)
    {
        var player = request.Player;
        Unlock(player, request.Tree("playerUnlockList"));
        var opponents = BSONObject.obj;
        foreach (var other in Choose(player, player.Honor + (Math.Clamp(request.Number("winRate"), 0, 100) - 65) * 5))
        {
            if (IsFree(other, player)) held[other] = (player.Id, world.Now + Offers.Valid);
            opponents.AddField(other, Opponent.Text(world, other));
        }
        world.Offers.Note(player, "normal", opponents.keys);
        opponents.AddField("validUntil", world.Now + Offers.Valid);
        reply.AddField("oppPlayers", opponents);
    }

    private List<string> Choose(Player player, long honor)
    {
        var chosen = new List<string>();
        foreach (var share in shares) chosen.AddRange(Choose(player, honor * share / 100, [.. chosen]));
        return chosen;
    }

    /// <param name="others">Who is offered already.</param>
    private List<string> Choose(Player player, long honor, HashSet<string> others)
    {
        var brothers = world.Brotherhoods.Find(player.Brotherhood)?.Members ?? BSONObject.obj;
        var (chosen, taken) = (new List<string>(), new List<string>());
        foreach (var other in world.Players.IdsNear(player, honor, honor + Above).Where(other => !others.Contains(other) && !brothers.HasField(other)).Take(Seen))
        {
            (IsFree(other, player) ? chosen : taken).Add(other);
            if (chosen.Count == Alike) return chosen;
        }
        if (world.Players.ComputerCount >= Crowded) chosen.AddRange(taken.Take(Alike - chosen.Count));
        // Everybody else about as strong is shielded, recovers from a battle, or was offered to somebody.
        while (chosen.Count < Alike)
            chosen.Add(Crowd.Newcomer(world, GeographyTables.Nations[Random.Shared.Next(GeographyTables.Nations.Count)], Crowd.Strength(honor) + chosen.Count, Random.Shared).Id);
        return chosen;
    }

    /// <summary>For revenge, until it was taken: on who has attacked the player himself, or stands on his brotherhood's list.</summary>
    private void OfferTarget(Request request, BSONObject reply)
    {
        var (player, id, avenges) = (request.Player, request.Text("urid"), request.Body.HasField("isBroRevenge"));
        var target = world.Players.Find(request.Text("targetUUID")) ?? throw new Refusal("verificationFailed");
        // Somebody else may have been faster than the brotherhood's list on the device.
        var cause = avenges ? request.Brotherhood(world).Wanted(id) ?? throw new Refusal("verificationFailed") : player.Attacked(id);
        var mode = avenges ? "broRevenge" : "target";
        if (cause?["attackerPlayerInfo"]?["uuid"]?.str != target.Id || cause["canRevenge"] is { b: false } && !world.Offers.Holds(player, mode, target.Id))
            throw Refusal.To(player, "revenge on players who did him no harm");

        var opponent = Opponent.Of(world, target).With(
            ("isPlayerAttackable", !target.IsProtected), ("targetUUID", target.Id), ("validUntil", world.Now + Offers.Valid));
        if (avenges) opponent.With(("isBroRevenge", true), ("broURID", id));
        reply.AddField("targetPlayer", opponent);
        reply.AddField("urid", id);
        if (target.IsProtected) return;
        world.Offers.Note(player, mode, target.Id);
    }

    private bool IsFree(string other, Player player) =>
        !world.Offers.Rests(other) && (!held.TryGetValue(other, out var lately) || lately.By == player.Id || lately.Until <= world.Now);

    private void Unlock(Player player, BSONObject ids)
    {
        foreach (var id in ids.list)
            if (id.str is { } other && held.TryGetValue(other, out var lately) && lately.By == player.Id) held.Remove(other);
    }
}
