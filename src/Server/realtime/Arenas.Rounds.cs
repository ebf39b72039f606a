using System.Globalization;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>When rounds begin and end, and what players win in them.</summary>
internal sealed partial class Arenas
{
    /// <summary>
    /// The names of two series of rounds. Each nation has a series, too, named after the nation's code. The id of a round begins with the name of its series.
    /// </summary>
    private const string Whole = "World", Match = "match";

    private const string Series = "roundSeries";
    private const long LongTime = 3 * Day, Pause = 10 * Minute;
    private const int ComputersInLong = 30, PrizesADay = 3;

    /// <summary>The number of the latest round of a series, and when it began or will begin.</summary>
    private (long Number, long From) Last(string series) =>
        world.Store.Find(Series, series) is { } last ? (last.Long("number"), last.Long("from")) : series == Match ? (0, 0) : Plan(series, 1, world.Now);

    private (long Number, long From) Plan(string series, long number, long from)
    {
        world.Store.Keep(Series, series, Row.Of(("number", number), ("from", from)));
        return (number, from);
    }

    /// <summary>
    /// The round that is running in the series. If there is none, Map is null, and Opens is the time at which the next one begins. Rounds that began
    /// and ended while nobody looked are skipped.
    /// </summary>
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

    /// <summary>Removes rounds that ended more than an hour ago.</summary>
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

    private void End(WarMap map)
    {
        var (ranking, armed) = (map.Ranking(), map.Seats.Keys.Where(id => !map.Army(id).IsEmpty).ToHashSet());
        map.End();
        foreach (var (at, id) in ranking.Index())
            if (world.Players.Find(id) is { IsComputer: false } player) Reward(player, map, at + 1, ranking, armed.Contains(id));
        if (map.IsMatch)
        {
            // The chat cheers the winner only if the match has just ended.
            if (map.Until > world.Now - 5 * Minute && world.Players.Find(ranking[0]) is { IsComputer: false } winner) world.SmallTalk.Cheer(winner);
            return;
        }
        var best = BSONObject.obj;
        foreach (var (title, id) in titles.keys.Zip(ranking)) best.AddField(title, id);
        Crown(SeriesOf(map.Id), best);
    }

    /// <summary>Tells the player how a round has ended, and gives him his prize.</summary>
    private void Reward(Player player, WarMap map, int rank, List<string> ranking, bool hasSurvivors)
    {
        var wars = Record(player);
        wars.Must("arenas").RemoveField(map.Id);
        var (today, prize) = (map.Until / Day, Tables.Listed("Prizes").Long($"{rank}", map.IsMatch ? "match" : "long"));
        if (wars.Long("day") != today) wars.Set(("day", today), ("prizes", 0));
        // A player who was away learns how many soldiers he has lost. Otherwise he would wonder why so few come home.
        if (map.Seats[player.Id].Missed is { Count: > 0 } missed) player.Send(Letter(missed), map.Until);
        var mail = Row.Of(("msgType", "RoundEnded"), ("rank", rank.ToString(CultureInfo.InvariantCulture)),
            ("standings", new BSONObject([.. Beside(rank, map.IsMatch ? "match" : "long").Select(place => Standing(map, place, ranking[place - 1]))])));
        if (hasSurvivors) mail.AddField("survivors", 1);
        if (map.IsMatch && map.Seats[player.Id].Paid is { Count: > 0 } paid) mail.AddField("paid", paid.Copy());
        if (!map.IsMatch && rank <= titles.Count) mail.AddField("throne", titles.keys[rank - 1]);
        if (map.IsMatch && prize > 0 && wars.Long("prizes") >= PrizesADay) mail.AddField("prizesWon", 1);
        else if (prize > 0) mail.AddField("rewards", Row.Of(("gem", prize)));
        if (map.IsMatch && prize > 0) wars.SetField("prizes", wars.Long("prizes") + 1);
        player.Keep(Wars);
        player.Send(mail, map.Until);
    }

    /// <summary>
    /// The three places that a player's letter shows him: his own and the two above it, or the top three if he is among them. If none of these places wins
    /// a prize, the letter shows his own place, the one above it, and the lowest place that does win a prize.
    /// </summary>
    private static int[] Beside(int rank, string kind)
    {
        var last = Math.Max(rank, 3);
        return [Math.Min(Tables.Listed("Prizes").list.Count(row => row.Long(kind) > 0), last - 2), last - 1, last];
    }

    private BSONObject Standing(WarMap map, int place, string id)
    {
        var held = map.Places.Values.Where(held => held.Holder == id).ToList();
        return Face(world.Players.Of(id)).With(("uuid", id), ("place", place), ("cities", held.Count), ("points", held.Sum(static held => held.Points)));
    }

    private static string SeriesOf(string id) => id.LastIndexOf('-') is > 0 and var end ? id[..end] : "";
}
