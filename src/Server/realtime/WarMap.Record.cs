using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>A round as it begins, and as the store keeps it.</summary>
internal sealed partial class WarMap
{
    private const long MatchMoney = 120_000;

    public WarMap(World world, string id, string kind, long begun, long until)
    {
        (this.world, Id, Kind, Begun, Until, time, nextMinute, nextMove) = (world, id, kind, begun, until, begun, begun + Minute, begun);
        var spoils = Tables.Listed("Spoils");
        foreach (var place in Ground.Places)
        {
            var row = spoils[place] ?? BSONObject.obj;
            // Half an hour is too short for rare goods.
            var isMoney = isMatch && row["buffType"]?.str is "gem" or "honor";
            places[place] = new Place(place)
            {
                Bonus = isMoney ? "money" : row["buffType"]?.str ?? "", Left = Whole * (isMoney ? MatchMoney : row["resLeft"]?.n ?? 0),
                Percent = row["buffNr"]?.n ?? 0, Points = row["points"]?.n ?? 0,
            };
        }
    }

    public WarMap(World world, BSONObject record)
    {
        this.world = world;
        (Id, Kind, Begun, Until) = (record["id"].str, record["kind"].str, record["begun"].n, record["until"].n);
        (Version, HasEnded) = (record["version"].n, record["ended"].b);
        (time, nextMinute, nextMove, number, spared) = (record["time"].n, record["nextMinute"].n, record["nextMove"].n, record["number"].n, (int)record["spared"].n);
        foreach (var (id, place) in Each(record["places"]))
            places[id] = new Place(id)
            {
                Bonus = place["bonus"].str, Percent = place["percent"].n, Left = place["left"].n, Points = place["points"].n,
                Holder = place["holder"].str, Since = place["since"].n, Memo = place["memo"].str, Armed = place["armed"].n,
                Struck = place["struck"].n, Striker = place["striker"].str, Hit = place["hit"].n,
                Fight = place["fight"].str, Attacker = place["attacker"].str, FightEnds = place["fightEnds"].n, Guard = place["guard"].n, Version = place["version"].n,
                Troops = [.. Each(place["troops"]).Select(troops => new Garrison(troops.Name, Corps.Of(troops.Record)))],
            };
        foreach (var (id, march) in Each(record["marches"]))
            marches[id] = new March(id, march["number"].n, march["owner"].str, march["source"].str, march["target"].str, Corps.Of(march["soldiers"]), march["begin"].n, march["end"].n)
            {
                Channel = march["channel"].str, Retreats = march["retreats"].b, IsThere = march["there"].b,
            };
        foreach (var (id, seat) in Each(record["seats"]))
            seats[id] = new Seat(id)
            {
                IsComputer = seat["computer"].b, Brotherhood = seat["brotherhood"].str, Barrack = (int)seat["barrack"].n, Fallen = Corps.Of(seat["fallen"]),
                Attacked = seat["attacked"].n, Ordered = seat["ordered"].n, Earned = seat["earned"], Missed = seat["missed"],
            };

        static IEnumerable<(string Name, BSONObject Record)> Each(BSONObject tree) => tree.keys.Select(name => (name, tree[name]));
    }

    public BSONObject Record() => Row.Of(
        ("id", Id), ("kind", Kind), ("begun", Begun), ("until", Until), ("version", Version), ("ended", HasEnded),
        ("time", time), ("nextMinute", nextMinute), ("nextMove", nextMove), ("number", number), ("spared", spared),
        ("places", Row.Each(places.Keys, id => places[id] is var place ? Row.Of(
            ("bonus", place.Bonus), ("percent", place.Percent), ("left", place.Left), ("points", place.Points),
            ("holder", place.Holder), ("since", place.Since), ("memo", place.Memo), ("armed", place.Armed),
            ("struck", place.Struck), ("striker", place.Striker), ("hit", place.Hit),
            ("fight", place.Fight), ("attacker", place.Attacker), ("fightEnds", place.FightEnds), ("guard", place.Guard), ("version", place.Version),
            ("troops", Row.Each(place.Troops.Select(static troops => troops.Owner), owner => place.Of(owner).Tree()))) : null)),
        ("marches", Row.Each(marches.Keys, id => marches[id] is var march ? Row.Of(
            ("number", march.Number), ("owner", march.Owner), ("source", march.Source), ("target", march.Target), ("soldiers", march.Soldiers.Tree()),
            ("begin", march.Begin), ("end", march.End), ("channel", march.Channel), ("retreats", march.Retreats), ("there", march.IsThere)) : null)),
        ("seats", Row.Each(seats.Keys, id => seats[id] is var seat ? Row.Of(
            ("computer", seat.IsComputer), ("brotherhood", seat.Brotherhood), ("barrack", seat.Barrack), ("fallen", seat.Fallen.Tree()),
            ("attacked", seat.Attacked), ("ordered", seat.Ordered), ("earned", seat.Earned.Copy()), ("missed", seat.Missed.Copy())) : null)));
}
