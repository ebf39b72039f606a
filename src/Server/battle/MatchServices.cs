using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Finds opponents for a player: weaker, equal and stronger ones, and those on whom he wants to take revenge.</summary>
internal sealed class MatchServices(World world)
{
    private const string Mode = "normal";

    /// <summary>Once the world has this many computer players, searches hardly ever add any. Instead, several players are offered the same opponents.</summary>
    private const int Crowded = 1300;

    internal static bool IsCrowded(World world) => world.Players.ComputerCount >= Crowded;

    /// <summary>
    /// For each of the <see cref="kinds"/>, a search considers up to this many players whose armies are in the upper half of the kind's range, and as many in
    /// the lower half. If the first number yields too few opponents, the search is repeated with the second.
    /// </summary>
    private static readonly int[] seen = [12, 200];

    /// <summary>
    /// The kinds of opponents that a search offers, two of each: what their armies are worth compared with the player's own, in percent. The weakest kind
    /// doesn't come first. Otherwise, a player could always attack the first opponent without thinking.
    /// </summary>
    private static readonly (int From, int To)[] kinds = [(30, 80), (80, 120), (10, 30), (120, 200)];

    private const int OfEach = 2;

    /// <summary>
    /// How many people are checked for empty camps: the player himself and those whose honor is closest to his. If they have hardly any soldiers at home, they
    /// are judged by all their soldiers, wherever these are: an empty camp must not protect anybody's stores.
    /// </summary>
    private const int Neighbors = 13;

    /// <summary>How many opponents of a kind take turns while a player keeps searching.</summary>
    private const int Circle = 3 * OfEach;

    /// <summary>
    /// A player isn't shown people who have much less honor than he has: less than a quarter of it, minus 100. Otherwise, he could send his army away, be shown
    /// newcomers, and call the army back to attack them.
    /// </summary>
    private const int Beneath = 4, NearlyAlike = 100;

    /// <summary>Who was offered to whom, and until when. A restart forgets this.</summary>
    private readonly Dictionary<string, (string By, long Until)> held = [];

    public void Enter(Services services)
    {
        services.ForPlayers("ServiceRandomMatch", OfferRandom);
        services.ForPlayers("ServiceTargetMatch", OfferTarget);
        services.ForPlayers("ServiceUnlockPlayers", (request, _) => Unlock(request.Player, request.Tree("playerUnlockList")));
        services.ForAnybody("ServiceUploadSingularSample", (_, _) => { });
    }

    /// <summary>
    /// Offers opponents of each kind; a player who often loses gets weaker ones. Until the offer ends, nobody else is offered the same opponents, except in a
    /// crowded world.
    /// </summary>
    private void OfferRandom(Request request, BSONObject reply)
    {
        var player = request.Player;
        Unlock(player, request.Tree("playerUnlockList"));
        var (opponents, passed) = (BSONObject.obj, world.Offers.Known(player, Mode));
        var army = Crowd.Measure(player) * (200 + Math.Clamp(request.Number("winRate"), 0, 100) - 65) / 200;
        var people = world.Players.People(player.Honor, Neighbors, army * kinds.Min(static kind => kind.From) / 100);
        var armies = world.Players.Worth(people.ConvertAll(other => world.Players.Of(other.Id)));
        var neighbors = people.ToDictionary(static other => other, other => Crowd.Measure(armies[other.Id]));
        foreach (var kind in kinds)
            foreach (var other in Choose(player, army * kind.From / 100, army * kind.To / 100, neighbors, opponents, passed))
            {
                held[other] = (player.Id, world.Now + Offers.Valid);
                opponents.AddField(other, Opponent.Text(world, other));
            }
        world.Offers.Note(player, Mode, opponents.keys);
        opponents.AddField("validUntil", world.Now + Offers.Valid);
        reply.AddField("oppPlayers", opponents);
    }

    /// <summary>
    /// Chooses opponents of one kind, those nearest in honor first. Opponents whom the player has just passed over aren't left out, but come last, because a
    /// small world may have few others.
    /// </summary>
    /// <param name="neighbors">People with about the player's honor and hardly any soldiers at home, and what their whole armies are worth.</param>
    /// <param name="opponents">The opponents who are on offer already.</param>
    /// <param name="passed">The opponents whom the player was shown lately, numbered from the one shown longest ago.</param>
    private List<string> Choose(Player player, long weakest, long strongest, Dictionary<Armed, long> neighbors, BSONObject opponents, Dictionary<string, int> passed)
    {
        var brothers = world.Brotherhoods.Find(player.Brotherhood)?.Members ?? BSONObject.obj;
        var (free, taken, unknown) = (new List<string>(), new List<string>(), 0);
        foreach (var count in seen)
        {
            var near = world.Players.Armed(weakest, strongest, count).Where(other => !neighbors.ContainsKey(other))
                .Concat(neighbors.Keys.Where(other => neighbors[other] >= weakest && neighbors[other] <= strongest)).Where(MayBeShown)
                .OrderBy(other => passed.GetValueOrDefault(other.Id)).ThenBy(other => Math.Abs(other.Honor - player.Honor))
                .ToLookup(other => IsFree(other.Id, player));
            free = [.. near[true].Select(static other => other.Id)];
            taken = [.. near[false].Where(static other => other.IsComputer).Select(static other => other.Id)];
            unknown = free.Count(other => !passed.ContainsKey(other));
            if (unknown >= OfEach || free.Count >= Circle) return free[..OfEach];
        }
        var isCrowded = IsCrowded(world);
        // The computer player whose offer is the oldest has probably been attacked or passed over by now. People aren't shared: each of them would be attacked again
        // and again.
        if (isCrowded) free.AddRange(taken.OrderBy(other => held.TryGetValue(other, out var lately) ? lately.Until : long.MaxValue).Take(OfEach - free.Count));
        // New computer players take the places that are left. Everybody else of that strength has a shield, or was attacked, offered or passed over lately.
        for (; free.Count < OfEach || !isCrowded && unknown < OfEach && free.Count < Circle; unknown++)
            free.Insert(0, Crowd.Match(world, player, weakest + (strongest - weakest) * (1 + unknown) / 3).Id);
        return free[..OfEach];

        bool MayBeShown(Armed other) => other.Id != player.Id && !opponents.HasField(other.Id) && !brothers.HasField(other.Id)
            && (other.IsComputer || other.Honor + NearlyAlike >= player.Honor / Beneath);
    }

    /// <summary>
    /// Offers a target for revenge: somebody who has attacked the player himself, or who is on his brotherhood's wanted list.
    /// Refuses if the revenge has been taken already.
    /// </summary>
    private void OfferTarget(Request request, BSONObject reply)
    {
        var (player, id, avenges) = (request.Player, request.Text("urid"), request.Body.HasField("isBroRevenge"));
        var target = world.Players.Find(request.Text("targetUUID")) ?? throw new Refusal("verificationFailed");
        // Another member may have taken the revenge already, while the player's device still shows an older list.
        var cause = avenges ? request.Brotherhood(world).Wanted(player, target, id) ?? throw new Refusal("verificationFailed") : player.Attacked(id);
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
