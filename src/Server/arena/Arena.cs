using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The arena's list, best first: who beats somebody above takes his place.</summary>
internal sealed class Arena(World world)
{
    private const int Offered = 5;

    private BSONObject List
    {
        get
        {
            if (world.Store.Find("arena", "") is { } kept) return kept["order"];
            var order = Row.List(world.Players.Computers());
            world.Store.Keep("arena", "", Row.Of(("order", order)));
            return order;
        }
    }

    public List<string> Order => [.. List.list.Select(entry => entry.str)];

    /// <summary>The five just above the player, who enters the list last.</summary>
    public BSONObject Offer(Player player)
    {
        var order = Order;
        var place = order.IndexOf(player.Id);
        if (place < 0)
        {
            place = order.Count;
            order.Add(player.Id);
            Keep(order);
        }
        var opponents = BSONObject.obj;
        foreach (var at in Enumerable.Range(Math.Max(0, place - Offered), Math.Min(place, Offered)))
            if (world.Players.Find(order[at]) is { } other) opponents.AddField(other.Id, Opponent.Of(world, other).With(("arenaRank", at + 1)));
        return Row.Of(("arenaRank", place + 1), ("arenaSize", order.Count), ("validUntil", world.Now + 600_000), ("matchData", opponents));
    }

    /// <summary>Counts against somebody whom the player could have been offered.</summary>
    public void Win(Player player, string opponent)
    {
        var order = Order;
        var (own, other) = (order.IndexOf(player.Id), order.IndexOf(opponent));
        if (other < 0 || own <= other || own - other > Offered) return;
        order.RemoveAt(own);
        order.Insert(other, player.Id);
        Keep(order);
    }

    private void Keep(IEnumerable<string> order) => world.Store.Keep("arena", "", Row.Of(("order", Row.List(order))));
}
