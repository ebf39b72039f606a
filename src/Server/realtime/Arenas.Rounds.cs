using System.Globalization;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>When rounds begin, who takes part, and what their best get.</summary>
internal sealed partial class Arenas
{
    /// <summary>What each player has done there.</summary>
    internal const string Wars = "wars";

    private const string Series = "roundSeries", Thrones = "thrones", Whole = "World", Match = "match";
    private const long MatchTime = 30 * Minute, EntryTime = 5 * Minute, LongTime = 3 * Day, Pause = 10 * Minute;
    private const int Seats = 24, ComputersInLong = 30, MostSeats = 500, PrizesADay = 3, FewestSoldiers = 10, MostStronger = 2;

    private static readonly BSONObject titles = GameSettings.All.Must("RTSPositions"), settings = GameSettings.All.Must("RTSControl");

    /// <summary>The arenas that the player has entered, with his soldiers there, all that he may enter, and who sits on the thrones.</summary>
    public void List(Player player, BSONObject reply)
    {
        var (entered, open, soon) = (BSONObject.obj, BSONObject.arr, BSONObject.obj);
        foreach (var id in Entered(player))
            if (Find(id) is { HasEnded: false } map)
            {
                entered.AddField(id, 1);
                open.Add(Entry(map).With(("army", Troops.Shown(Siege.Army(player, map.Army(player.Id).Records()))), ("until", map.Until)));
            }
        var (last, _) = Last(Match);
        if (Find($"{Match}-{last}") is { } begun && !entered.HasField(begun.Id) && Fits(player, begun)) open.Add(Entry(begun));
        open.Add(Entry($"{Match}-{last + 1}", "Match", 0));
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

    /// <summary>Takes a seat, if the player has what it asks for. A match that is full, over or too weak for him leads into the next one.</summary>
    /// <param name="isLate">Nobody waits for it any more: who isn't in stays out.</param>
    public WarMap Enter(Player player, string id, bool isLate = false)
    {
        if (Find(id) is { } own && (isLate || !own.HasEnded) && own.Seats.ContainsKey(player.Id)) return own;
        if (isLate) throw new Refusal("verificationFailed");
        var series = id.LastIndexOf('-') is > 0 and var end ? id[..end] : "";
        var map = series == Match ? Find(id) is { } begun && Fits(player, begun) ? begun : BeginMatch(player)
            : series == Whole || series == player.Nation ? Current(series).Map
            : null;
        if (map is null || !map.Seats.ContainsKey(player.Id) && !CanPay(player, map.Kind)) throw new Refusal("verificationFailed");
        map.Enter(player);
        Keep(map);
        var wars = Record(player);
        wars.Must("arenas").SetField(map.Id, 1);
        player.Keep(Wars);
        return map;
    }

    /// <summary>Ends what is over, and tells a player who comes back what he has missed.</summary>
    public void Visit(Player player, bool returns)
    {
        foreach (var id in Entered(player))
            if (Find(id) is { HasEnded: false } map && map.Seats[player.Id] is { Missed: { Count: > 0 } missed } seat && (returns || missed.Long("since") + 60 * Minute < world.Now))
            {
                player.Send(Letter(missed));
                seat.Missed = BSONObject.obj;
                Keep(map);
            }
    }

    private static BSONObject Letter(BSONObject missed) => missed.Copy().With(("msgType", "MapNews"));

    /// <summary>How much stronger a title makes his soldiers, in percent.</summary>
    public long TitleBonus(string player, string kind)
    {
        var sum = 0L;
        foreach (var throne in thrones.list)
            foreach (var title in throne.keys)
                if (throne.Text(title) == player && titles.Long(title, kind) is var percent) sum += percent > 100 ? 100 - percent : percent;
        return sum;
    }

    private BSONObject Entry(WarMap map) => Entry(map.Id, map.Kind, map.Kind == "Match" && HasSeats(map) ? map.People : map.Seats.Count);

    private static BSONObject Entry(string id, string kind, int count)
    {
        var row = Row.Of(("uaid", id), ("arenaType", kind), ("playerCount", count), ("maxCount", kind == "Match" ? Seats : MostSeats));
        return kind == "Nation" ? row.With(("nationAB", id[..id.LastIndexOf('-')])) : row;
    }

    /// <summary>Friends call each other, end what they are at, and follow.</summary>
    private bool HasSeats(WarMap map) => world.Now < map.Begun + EntryTime && map.People < Seats;

    /// <summary>Its computer players were measured by who began it. Whoever would run over all of them finds others who are his match.</summary>
    private bool Fits(Player player, WarMap match) => HasSeats(match) && Worth(player) <= MostStronger * match.Strongest;

    /// <summary>Who sits on which, by title, for the world and each nation.</summary>
    private BSONObject thrones
    {
        get
        {
            if (world.Store.Find(Thrones, "") is { } kept) return kept;
            var none = BSONObject.obj;
            world.Store.Keep(Thrones, "", none);
            return none;
        }
    }

    private BSONObject Throne(string series)
    {
        var throne = thrones[series];
        return Row.Each(throne.Keys().Where(titles.HasField), title => Face(world.Players.Of(throne.Text(title))));
    }

    private BSONObject Face(Player player)
    {
        var face = Row.Of(("nation", player.Nation), ("username", player.Name), ("palaceLv", player.PalaceLevel));
        return world.Brotherhoods.Badge(player.Brotherhood) is { } badge ? face.With(("brotherhood", badge)) : face;
    }

    private static bool CanPay(Player player, string kind)
    {
        var (info, barrack) = (player["playerInfo"], "barrack" + Math.Clamp(player.SectionOrNull("buildings").Long("barrackLv"), 0, DataEngine.LastBarrack));
        var needed = settings.Must(kind + "NeedResource").b ? settings.Must(barrack + "Req").n : 0;
        return (!settings.Must(kind + "NeedHonor").b || player.Honor >= settings.Must(barrack + "Honor").n)
            && info.Long("money", "curPoints") >= needed && info.Long("material", "curPoints") >= needed && info.Long("civilizationRes", "curPoints") >= needed / 10;
    }

    private List<string> Entered(Player player) => [.. player.SectionOrNull(Wars).Keys("arenas")];

    private static BSONObject Record(Player player)
    {
        if (player.SectionOrNull(Wars) is null) player.Replace(Wars, Row.Of(("arenas", BSONObject.obj), ("day", 0), ("prizes", 0)));
        return player[Wars];
    }

    /// <summary>The number of the last round of its kind that has begun, or is about to, and when that is.</summary>
    private (long Number, long From) Last(string series) =>
        world.Store.Find(Series, series) is { } last ? (last.Long("number"), last.Long("from")) : series == Match ? (0, 0) : Plan(series, 1, world.Now);

    private (long Number, long From) Plan(string series, long number, long from)
    {
        world.Store.Keep(Series, series, Row.Of(("number", number), ("from", from)));
        return (number, from);
    }

    /// <summary>The running round of the world or a nation, or when the next one opens. Rounds that nobody saw have never been.</summary>
    private (WarMap? Map, long Opens) Current(string series)
    {
        while (true)
        {
            var (number, from) = Last(series);
            if (from > world.Now) return (null, from);
            var id = $"{series}-{number}";
            if (Find(id) is { } map)
            {
                if (!map.HasEnded) return (map, 0);
                Plan(series, number + 1, map.Until + Pause);
            }
            else if (world.Now >= from + LongTime)
            {
                var unseen = (world.Now - from) / (LongTime + Pause);
                Plan(series, number + Math.Max(1, unseen), from + Math.Max(1, unseen) * (LongTime + Pause));
                Crown(series, BSONObject.obj);
            }
            else Begin(id, series == Whole ? Whole : "Nation", from, from + LongTime, [.. People(series).Select(static player => (player, 0, Corps.Of(player["units"])))]);
        }
    }

    private WarMap Begin(string id, string kind, long from, long until, IReadOnlyList<(Player, int, Corps)> computers)
    {
        Clear();
        var map = new WarMap(world, id, kind, from, until);
        map.Settle(computers);
        Keep(map);
        return map;
    }

    /// <summary>Rounds that are long over go.</summary>
    private void Clear()
    {
        foreach (var id in world.Store.Ids(Kind))
            if (world.Store.Find(Kind, id).Long("until") + 60 * Minute < world.Now && Find(id) is { HasEnded: true })
            {
                world.Store.Remove(Kind, id);
                read.Remove(id);
            }
    }

    /// <summary>Computer players of all strengths. A nation that has too few gets more.</summary>
    private IEnumerable<Player> People(string series)
    {
        var known = world.Players.Computers(series == Whole ? null : series).ConvertAll(world.Players.Of);
        var random = new Random();
        while (known.Count < ComputersInLong) known.Add(Crowd.Newcomer(world, series, known.Count * Crowd.Size / ComputersInLong, random));
        return Enumerable.Range(0, ComputersInLong).Select(at => known[at * known.Count / ComputersInLong]);
    }

    /// <summary>Against computer players near the first player's honor, whose armies are measured by his.</summary>
    private WarMap BeginMatch(Player player)
    {
        if (!player.HasTimeToPlay()) throw Refusal.To(player, "more matches than he could play");
        var (number, _) = Plan(Match, Last(Match).Number + 1, world.Now);
        var barrack = (int)Math.Max(1, player.SectionOrNull("buildings").Long("barrackLv"));
        var worth = Worth(player);
        var people = world.Players.Computers().ConvertAll(world.Players.Of).OrderBy(other => Math.Abs(other.Honor - player.Honor)).Take(3 * Seats).ToArray();
        Random.Shared.Shuffle(people);
        return Begin($"{Match}-{number}", "Match", world.Now, world.Now + MatchTime,
            [.. people.Take(Seats).Select((other, at) => (other, barrack, Soldiers(barrack, worth * (0.3 + 0.9 * at / (Seats - 1)))))]);
    }

    /// <summary>
    /// What his army is worth. Whoever parks his soldiers on another map or in a city of the world finds no weaker opponents, nor does who comes from a match
    /// whose end has sent them home just now.
    /// </summary>
    private long Worth(Player player)
    {
        var away = Entered(player).Select(Find).OfType<WarMap>().Aggregate(world.Cities.Army(player.Id), (sum, map) => sum + map.Army(player.Id)) + player.OnTheWay;
        return player.ArmyWorth + away.Worth(Troops.Prices(player["units"]));
    }

    /// <summary>An army of all types that the barrack brings, of that worth, but ten soldiers at least.</summary>
    private static Corps Soldiers(int barrack, double worth)
    {
        var units = Troops.Make(barrack, 10_000);
        var corps = Corps.Of(units).Part(worth / Troops.Value(units));
        var first = Array.FindIndex(Names.Units, type => units.Long(type, "own") > 0);
        return corps + new Corps(type => type == first ? FewestSoldiers - corps.Size : 0);
    }

    private void End(WarMap map)
    {
        var (ranking, isMatch, prizes) = (map.Ranking(), map.Kind == "Match", Tables.Listed("Prizes"));
        map.End();
        foreach (var (at, id) in ranking.Index())
        {
            if (world.Players.Find(id) is not { IsComputer: false } player) continue;
            var wars = Record(player);
            wars.Must("arenas").RemoveField(map.Id);
            var (today, prize) = (map.Until / Day, prizes.Long($"{at + 1}", isMatch ? "match" : "long"));
            if (wars.Long("day") != today) wars.Set(("day", today), ("prizes", 0));
            // Whoever was away learns why no more of them come home.
            if (map.Seats[id].Missed is { Count: > 0 } missed) player.Send(Letter(missed), map.Until);
            var mail = Row.Of(("msgType", "RoundEnded"), ("rank", (at + 1).ToString(CultureInfo.InvariantCulture)));
            if (isMatch && map.Seats[id].Paid is { Count: > 0 } paid) mail.AddField("paid", paid.Copy());
            if (!isMatch && at < titles.Count) mail.AddField("throne", titles.keys[at]);
            if (isMatch && prize > 0 && wars.Long("prizes") >= PrizesADay) mail.AddField("prizesWon", 1);
            else if (prize > 0) mail.AddField("rewards", Row.Of(("gem", prize)));
            if (isMatch && prize > 0) wars.SetField("prizes", wars.Long("prizes") + 1);
            player.Keep(Wars);
            player.Send(mail, map.Until);
        }
        if (isMatch) return;
        var best = BSONObject.obj;
        foreach (var (title, id) in titles.keys.Zip(ranking)) best.AddField(title, id);
        Crown(map.Id[..map.Id.LastIndexOf('-')], best);
    }

    private void Crown(string series, BSONObject best)
    {
        thrones.SetField(series, best);
        world.Store.Keep(Thrones, "", thrones);
    }
}
