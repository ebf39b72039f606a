using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The arena's list, best first. A player who beats one of the offered opponents takes his place. A player who stays away is overtaken.</summary>
public sealed class Arena
{
    private const string Offers = "arenaOffer", Winners = "winners";
    private const long Shift = 8 * Hour;
    private const int Pursuers = 10, Passing = 3, Named = 10;

    /// <summary>The places of the offered opponents, as fractions of the player's own place.</summary>
    private static readonly double[] steps = [0.98, 0.94, 0.88, 0.8, 0.7];

    private const double Farthest = 0.6;

    private readonly World world;
    private readonly ArenaOrder order;

    internal Arena(World world)
    {
        this.world = world;
        order = new(world.Store, () => world.Players.Computers());
    }

    /// <summary>The ids of the players at the top of the list.</summary>
    public List<string> Best(int count) => order.Best(count);

    /// <summary>
    /// Chooses opponents above the player on the list, near and far, and offers them to him for the next eight hours.
    /// A new player enters the list in last place.
    /// </summary>
    /// <param name="others">Whether to replace opponents who were offered lately with others who are close to them on the list, if there are any.</param>
    internal BSONObject Offer(Player player, bool others = false)
    {
        if (order.PlaceOf(player.Id) == 0) order.Put(player.Id, order.Count + 1);
        var (place, opponents) = (order.PlaceOf(player.Id), BSONObject.obj);
        foreach (var at in Above(place, others ? OfferedTo(player) : []).Reverse())
            if (world.Players.Find(order[at]) is { } other) opponents.AddField(other.Id, Opponent.Of(world, other).With(("arenaRank", at)));
        var last = world.Store.Find(Offers, player.Id);
        world.Store.Keep(Offers, player.Id, Row.Of(("opponents", Row.List(opponents.keys)), ("before", last?["opponents"] ?? BSONObject.arr), ("seen", world.Now)));
        return Row.Of(("arenaRank", place), ("arenaSize", order.Count), ("validUntil", world.Now + Shift), ("matchData", opponents));
    }

    /// <summary>
    /// Whether the player was offered this opponent. The offer before the newest counts, too, because the newest may still be on its way to the device.
    /// </summary>
    internal bool HasOffered(Player player, Player opponent) => OfferedTo(player).Contains(opponent.Id);

    private HashSet<string> OfferedTo(Player player) =>
        world.Store.Find(Offers, player.Id) is { } offer ? [.. offer.Must("opponents").list.Concat(offer["before"]?.list ?? []).Select(static offered => offered.Text())] : [];

    /// <summary>
    /// Gives the winner the place that the loser holds now, if it is better than his own. Also notes the winner's name for the loser's next message. If the loser
    /// looks at the arena before that, he sees his new place there, and the name is forgotten.
    /// </summary>
    internal void Win(Player player, string opponent)
    {
        if (order.PlaceOf(opponent) is not (> 0 and var place) || place >= order.PlaceOf(player.Id)) return;
        order.Put(player.Id, place);
        if (world.Store.Find(Offers, opponent) is not { } offer) return;
        var winners = (offer[Winners]?.list ?? []).Select(static name => name.Text()).Where(name => name != player.Name).Append(player.Name).TakeLast(Named);
        world.Store.Keep(Offers, opponent, offer.Set((Winners, Row.List(winners))));
    }

    /// <summary>Takes the player off the list. Everybody behind him moves up.</summary>
    internal void Forget(Player player) => order.Remove(player.Id);

    /// <summary>
    /// Lets stronger computer players from just below overtake a player who was away: up to three for every eight hours. He gets a message with their names
    /// and those of the players who have beaten him.
    /// </summary>
    /// <param name="returns">Whether the player has just opened his city. That ends his time away, even if he doesn't look at the arena.</param>
    internal void PassWhenDue(Player player, bool returns)
    {
        if (world.Store.Find(Offers, player.Id) is not { } offer) return;
        var away = world.Now - offer.Long("seen");
        if (away < Shift && !returns) return;
        var winners = offer[Winners]?.list ?? [];
        offer.RemoveField(Winners);
        offer.SetField("seen", world.Now);
        world.Store.Keep(Offers, player.Id, offer);

        var (army, passed) = (player.ArmyWorth, new List<string>());
        for (var shift = away / Shift; shift > 0; shift--)
        {
            var own = order.PlaceOf(player.Id);
            if (own == 0) break;
            var stronger = Enumerable.Range(own + 1, Math.Min(Pursuers, order.Count - own)).Select(at => world.Players.Of(order[at]))
                .Where(other => other.IsComputer && other.ArmyWorth > army).Take(Passing).ToList();
            if (stronger.Count == 0) break;
            foreach (var other in stronger) order.Put(other.Id, own++);
            passed.AddRange(stronger.Select(other => other.Name));
        }
        passed.AddRange(winners.Select(static name => name.Text()));
        if (passed.Count == 0) return;
        player.Send(Row.Of(
            ("msgType", "ArenaPassed"), ("rank", $"{order.PlaceOf(player.Id)}"), ("names", string.Join(", ", passed.TakeLast(Named)) + (passed.Count > Named ? "…" : ""))));
    }

    private IEnumerable<int> Above(int place, HashSet<string> known)
    {
        var above = place;
        for (var step = 0; step < steps.Length; step++)
        {
            above = Math.Min(above - 1, (int)Math.Round(steps[step] * place));
            if (above < 1) yield break;
            // Looks further up the list for somebody who wasn't offered lately, but stops before the next step.
            var next = (int)Math.Round((step + 1 < steps.Length ? steps[step + 1] : Farthest) * place);
            var free = above;
            while (free > next && known.Contains(order[free])) free--;
            if (free > next) above = free;
            yield return above;
        }
    }
}
