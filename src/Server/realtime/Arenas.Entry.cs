using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Which rounds a player may enter, and in which he takes part. A round is one war on the battle map.</summary>
internal sealed partial class Arenas
{
    /// <summary>The section of a player's record that says in which rounds he takes part, and how many prizes he has won today.</summary>
    internal const string Wars = "wars";

    private const int MostSeats = 500;

    private static readonly BSONObject settings = GameSettings.All.Must("RTSControl");

    /// <summary>
    /// Lists the rounds that the player has entered, with his soldiers there, and those that he may enter now or soon. Also says who sits on the thrones of
    /// the world and of his nation.
    /// </summary>
    public void List(Player player, BSONObject reply)
    {
        var (entered, open, soon) = (BSONObject.obj, BSONObject.arr, BSONObject.obj);
        foreach (var id in Entered(player))
            if (Find(id) is { HasEnded: false } map)
            {
                entered.AddField(id, 1);
                open.Add(Entry(map).With(("army", Troops.Shown(player, map.Army(player.Id)))).Set(("until", map.Until)));
            }
        var next = Entry($"{Match}-{Last(Match).Number + 1}", "Match", 0);
        foreach (var match in Joinable(player).Where(match => !entered.HasField(match.Id)))
            if (!Fits(player, match)) next.SetField("lastTooEasy", true);
            else if (match.Friend(player) is { } friend) open.Add(Entry(match).With(("friend", friend.Name)));
            else open.Add(Entry(match));
        open.Add(next);
        foreach (var series in new[] { Whole, player.Nation })
        {
            var (map, opens) = Current(series);
            if (map is null) soon.AddField(series, opens);
            else if (!entered.HasField(map.Id)) open.Add(Entry(map));
        }
        reply.With(
            ("playerArenas", entered), ("availableArenas", Row.Of(("arenaList", open), ("countdownArenas", soon))),
            ("thrones", Row.Each([Whole, player.Nation], series => Throne(series))));
    }

    /// <summary>
    /// Gives the player a seat in a round, if he can pay for it. If he asks for a match that is full, has been running for some minutes or is too easy for
    /// him, he gets a seat in another one.
    /// </summary>
    public WarMap Enter(Request request, string id)
    {
        // If the player pressed the button long ago, he may no longer want to enter. So he gets no new seat, only the map of a round in which he has one.
        var (player, isLate, series) = (request.Player, request.IsLate(world), SeriesOf(id));
        var map = Find(id) is { } own && (isLate || !own.HasEnded) && own.Seats.ContainsKey(player.Id) ? own
            : isLate ? null
            : series == Match ? MatchFor(player, id)
            : series == Whole || series == player.Nation ? Current(series).Map
            : null;
        if (map is null) throw new Refusal("verificationFailed");
        // An order has already paid for a new seat. If the player has one in this round, the order is refused, and he gets the price back.
        if (map.Seats.ContainsKey(player.Id)) return request.Order is null || map.IsMatch ? map : throw new Refusal("verificationFailed");
        Pay(request, map.Kind);
        map.Enter(player);
        Keep(map);
        var wars = Record(player);
        wars.Must("arenas").SetField(map.Id, 1);
        player.Keep(Wars);
        return map;
    }

    /// <summary>
    /// Ends the player's rounds whose time is up. For each round that goes on, a message tells him what he has missed there. It is sent as soon as he comes
    /// back to the game or, while he plays, an hour after the first event that he missed.
    /// </summary>
    public void Visit(Player player, bool returns)
    {
        foreach (var id in Entered(player))
            if (Find(id) is { HasEnded: false } map && (returns || map.Seats[player.Id].Missed.Long("since") + 60 * Minute < world.Now)) TellMissed(player, map);
    }

    private void TellMissed(Player player, WarMap map, long shortest = 0)
    {
        if (map.Seats.GetValueOrDefault(player.Id) is not { Missed: { Count: > 0 } missed } seat) return;
        if (missed.Long("since") + shortest <= world.Now) player.Send(Letter(missed));
        seat.Missed = BSONObject.obj;
        Keep(map);
    }

    private static BSONObject Letter(BSONObject missed) => missed.Copy().With(("msgType", "MapNews"));

    private BSONObject Entry(WarMap map)
    {
        var entry = Entry(map.Id, map.Kind, map.IsMatch && HasSeats(map) ? map.People : map.Seats.Count);
        return map.IsMatch ? entry : entry.With(("rivals", map.UsualArmy), ("until", map.Until));
    }

    private static BSONObject Entry(string id, string kind, int count)
    {
        var row = Row.Of(("uaid", id), ("arenaType", kind), ("playerCount", count), ("maxCount", kind == "Match" ? Seats : MostSeats));
        return kind == "Nation" ? row.With(("nationAB", SeriesOf(id))) : row;
    }

    /// <summary>
    /// Makes sure that the player pays for his entry. If the request has an <see cref="Request.Order"/>, the whole price has already been deducted from his
    /// record. Otherwise the device later reports what it took from the stores, but the honor is deducted here.
    /// </summary>
    private void Pay(Request request, string kind)
    {
        var player = request.Player;
        var held = Row.Of(("resource", Row.Each(Names.Resources, store => player["playerInfo"].Long(store, "curPoints"))), ("honor", player.Honor));
        var prices = Till.Prices(player, request.OrderedAt(world), till => new ArenaTerms(till, kind).price.ToBSONObject()).Where(price => Till.Covers(held, price)).ToList();
        if (prices.Count == 0) throw new Refusal("verificationFailed");
        request.Expect(prices);
        if (request.Order is null) player.Honor -= prices[0].Long("honor");
    }

    private List<string> Entered(Player player) => [.. player.SectionOrNull(Wars).Keys("arenas")];

    private static BSONObject Record(Player player)
    {
        if (player.SectionOrNull(Wars) is null) player.Replace(Wars, Row.Of(("arenas", BSONObject.obj), ("day", 0), ("prizes", 0)));
        return player[Wars];
    }
}
