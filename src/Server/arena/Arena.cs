using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The arena's list, best first: who beats somebody on offer takes his place, and who stays away is passed.</summary>
internal sealed class Arena(World world)
{
    private const string Offers = "arenaOffer";
    private const long Shift = 8 * 3_600_000;
    private const int Pursuers = 10, Passing = 3, Named = 10;

    /// <summary>How far up the offered places lie, as parts of the own one.</summary>
    private static readonly double[] steps = [0.98, 0.94, 0.88, 0.8, 0.7];

    private BSONObject List
    {
        get
        {
            if (world.Store.Find("arena", "") is { } kept) return kept["order"];
            Keep(world.Players.Computers());
            return List;
        }
    }

    /// <summary>The ids of those whom the ranks show. They have a record of their own: to read the whole list takes its time.</summary>
    public IEnumerable<string> Best => (world.Store.Find("arena", "best")?["order"] ?? List).list.Take(Ranks.Shown).Select(entry => entry.str);

    public List<string> Order => [.. List.list.Select(entry => entry.str)];

    /// <summary>Some above the player, nearer and farther ones, until the next shift. He enters the list last.</summary>
    public BSONObject Offer(Player player)
    {
        var order = Order;
        if (!order.Contains(player.Id))
        {
            order.Add(player.Id);
            Keep(order);
        }
        var (place, opponents) = (order.IndexOf(player.Id) + 1, BSONObject.obj);
        foreach (var at in Above(place).Reverse())
            if (world.Players.Find(order[at - 1]) is { } other) opponents.AddField(other.Id, Opponent.Of(world, other).With(("arenaRank", at)));
        var last = world.Store.Find(Offers, player.Id);
        world.Store.Keep(Offers, player.Id, Row.Of(("opponents", Row.List(opponents.keys)), ("before", last?["opponents"] ?? BSONObject.arr), ("seen", last?["seen"].n ?? world.Now)));
        return Row.Of(("arenaRank", place), ("arenaSize", order.Count), ("validUntil", world.Now + Shift), ("matchData", opponents));
    }

    /// <summary>Whether the player was offered him. A newer list may still be on its way to the device.</summary>
    public bool HasOffered(Player player, Player opponent) =>
        world.Store.Find(Offers, player.Id) is { } offer && offer["opponents"].list.Concat(offer["before"]?.list ?? []).Any(offered => offered.str == opponent.Id);

    /// <summary>Counts for the place that the loser holds now.</summary>
    public void Win(Player player, string opponent)
    {
        var order = Order;
        var (own, other) = (order.IndexOf(player.Id), order.IndexOf(opponent));
        if (other < 0 || own <= other) return;
        order.RemoveAt(own);
        order.Insert(other, player.Id);
        Keep(order);
    }

    /// <summary>With each shift that the player was away, stronger ones from just below have passed him. A message names them.</summary>
    public void PassWhenDue(Player player)
    {
        if (world.Store.Find(Offers, player.Id) is not { } offer || world.Now - offer["seen"].n is var away && away < Shift) return;
        offer.SetField("seen", offer["seen"].n + away / Shift * Shift);
        world.Store.Keep(Offers, player.Id, offer);

        var (order, army, passed) = (Order, Troops.Value(Troops.Whole(player["units"])), new List<string>());
        for (var shift = away / Shift; shift > 0; shift--)
        {
            var own = order.IndexOf(player.Id);
            var stronger = order.Skip(own + 1).Take(Pursuers).Select(world.Players.Find)
                .Where(other => other is { IsComputer: true } && Troops.Value(other["units"]) > army).Take(Passing).ToList();
            if (stronger.Count == 0) break;
            foreach (var other in stronger) order.Remove(other.Id);
            order.InsertRange(own, stronger.Select(other => other.Id));
            passed.AddRange(stronger.Select(other => other.Name));
        }
        if (passed.Count == 0) return;
        Keep(order);
        player.Send(Row.Of(
            ("msgType", "ArenaPassed"), ("rank", $"{order.IndexOf(player.Id) + 1}"), ("names", string.Join(", ", passed.TakeLast(Named)) + (passed.Count > Named ? "…" : ""))));
    }

    private static IEnumerable<int> Above(int place)
    {
        var above = place;
        foreach (var step in steps)
        {
            above = Math.Min(above - 1, (int)Math.Round(step * place));
            if (above < 1) yield break;
            yield return above;
        }
    }

    private void Keep(List<string> order)
    {
        world.Store.Keep("arena", "", Row.Of(("order", Row.List(order))));
        world.Store.Keep("arena", "best", Row.Of(("order", Row.List(order.Take(Ranks.Shown)))));
    }
}
