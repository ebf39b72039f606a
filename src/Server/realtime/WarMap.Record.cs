/*
 * Keeps a round alive across restarts by turning its whole state into one BSONObject tree and
 * back. A new round gets its places from the Spoils table and starts without seats or marches,
 * which come later through calls such as Enter. Record writes the tree, and the second constructor
 * reads it by the same names, so a field must be added to both or it is lost on reload. Working
 * data such as posts and the seats' Prices stays out, because Reinforce and Prices build it again
 * when needed.
 */
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Begins a new round of the war or restores one from its record, and makes the record that the server stores.</summary>
internal sealed partial class WarMap
{
    /// <summary>
    /// In whole units for each place that pays money instead. Left counts thousandths, so such a
    /// place starts at 120,000 * 1,000 = 120,000,000.
    /// </summary>
    private const long MatchMoney = 120_000;

    /// <summary>
    /// The clock starts at begun, not at the current time. The first move is due at once, but the
    /// first yields only after a full Minute.
    /// </summary>
    public WarMap(World world, string id, string kind, long begun, long until)
    {
        (this.world, Id, Kind, Begun, Until, time, nextMinute, nextMove) = (world, id, kind, begun, until, begun, begun + Minute, begun);
        var spoils = Tables.Listed("Spoils");
        // Each place needs an entry even while nobody holds it, since PassMinute and Weigh look
        // cities up by id and would throw if one were missing.
        foreach (var place in Ground.Places)
        {
            // The pattern takes in both words before && applies, so outside a match gem and honor
            // places keep their own bonus. Only Bonus and Left are swapped; Percent and Points
            // still come from the row.
            var row = spoils[place];
            // A match is too short for gems and honor, so the places that give them pay money instead.
            var isMoney = IsMatch && row.Text("buffType") is "gem" or "honor";
            places[place] = new Place(place)
            {
                Bonus = isMoney ? "money" : row.Text("buffType"), Left = Whole * (isMoney ? MatchMoney : row.Long("resLeft")),
                Percent = row.Long("buffNr"), Points = row.Long("points"),
            };
        }
    }

    /// <summary>
    /// Takes the clock and the due times as they were stored, without looking at the present. The
    /// next Advance then plays out what came due in the meantime.
    /// </summary>
    public WarMap(World world, BSONObject record)
    {
        this.world = world;
        (Id, Kind, Begun, Until) = (record.Text("id"), record.Text("kind"), record.Long("begun"), record.Long("until"));
        (Version, HasEnded, StrongestGarrison) = (record.Long("version"), record.Flag("ended"), record.Long("strongest"));
        (time, nextMinute, nextMove, number, spared) = (record.Long("time"), record.Long("nextMinute"), record.Long("nextMove"), record.Long("number"), (int)record.Long("spared"));
        // Stored directly instead of through Set, which could raise a place's version and call
        // Foresee for a fight that is merely being loaded.
        foreach (var (id, place) in Each(record["places"]))
            places[id] = new Place(id)
            {
                Bonus = place.Text("bonus"), Percent = place.Long("percent"), Left = place.Long("left"), Points = place.Long("points"),
                Holder = place.Text("holder"), Since = place.Long("since"), Memo = place.Text("memo"), Armed = place.Long("armed"),
                Struck = place.Long("struck"), Striker = place.Text("striker"), Hit = place.Long("hit"),
                Fight = place.Text("fight"), Attacker = place.Text("attacker"), FightEnds = place.Long("fightEnds"), Guard = place.Long("guard"), Version = place.Long("version"),
                Troops = [.. Each(place["troops"]).Select(troops => new Garrison(troops.Name, Corps.OfTree(troops.Record)))],
            };
        // Number must survive, because Happen uses it to order marches that end at the same time.
        foreach (var (id, march) in Each(record["marches"]))
            marches[id] = new March(
                id, march.Long("number"), march.Text("owner"), march.Text("source"), march.Text("target"), Corps.OfTree(march["soldiers"]), march.Long("begin"), march.Long("end"))
            {
                Channel = march.Text("channel"), Retreats = march.Flag("retreats"), IsThere = march.Flag("there"), Fallen = march["fallen"], Held = march.Flag("held"), Helped = march.Flag("helped"),
            };
        // Earned holds thousandths that Pay hasn't sent yet: of 2,500 it pays 2 and keeps 500, so
        // losing this would cost players their fractions.
        foreach (var (id, seat) in Each(record["seats"]))
            seats[id] = new Seat(id)
            {
                IsComputer = seat.Flag("computer"), Brotherhood = seat.Text("brotherhood"), Barrack = (int)seat.Long("barrack"), Fallen = Corps.OfTree(seat["fallen"]),
                Attacked = seat.Long("attacked"), Ordered = seat.Long("ordered"), Earned = seat["earned"] ?? BSONObject.obj, Paid = seat["paid"] ?? BSONObject.obj, Missed = seat["missed"] ?? BSONObject.obj,
            };

        static IEnumerable<(string Name, BSONObject Record)> Each(BSONObject? tree) => tree is null ? [] : tree.keys.Select(name => (name, tree.Must(name)));
    }

    /// <summary>
    /// Mutable trees such as Earned are copied, because Pay changes them in place and would
    /// otherwise alter a record already handed out. The "is var" tests always succeed and only name
    /// the value, so their null branches are never taken.
    /// </summary>
    public BSONObject Record() => Row.Of(
        ("id", Id), ("kind", Kind), ("begun", Begun), ("until", Until), ("version", Version), ("ended", HasEnded), ("strongest", StrongestGarrison),
        ("time", time), ("nextMinute", nextMinute), ("nextMove", nextMove), ("number", number), ("spared", spared),
        ("places", Row.Each(places.Keys, id => places[id] is var place ? Row.Of(
            ("bonus", place.Bonus), ("percent", place.Percent), ("left", place.Left), ("points", place.Points),
            ("holder", place.Holder), ("since", place.Since), ("memo", place.Memo), ("armed", place.Armed),
            ("struck", place.Struck), ("striker", place.Striker), ("hit", place.Hit),
            ("fight", place.Fight), ("attacker", place.Attacker), ("fightEnds", place.FightEnds), ("guard", place.Guard), ("version", place.Version),
            ("troops", Row.Each(place.Troops.Select(static troops => troops.Owner), owner => place.Of(owner).Tree()))) : null)),
        ("marches", Row.Each(marches.Keys, id => marches[id] is var march ? Row.Of(
            ("number", march.Number), ("owner", march.Owner), ("source", march.Source), ("target", march.Target), ("soldiers", march.Soldiers.Tree()),
            ("begin", march.Begin), ("end", march.End), ("channel", march.Channel), ("retreats", march.Retreats), ("there", march.IsThere), ("fallen", march.Fallen?.Copy()), ("held", march.Held), ("helped", march.Helped)) : null)),
        ("seats", Row.Each(seats.Keys, id => seats[id] is var seat ? Row.Of(
            ("computer", seat.IsComputer), ("brotherhood", seat.Brotherhood), ("barrack", seat.Barrack), ("fallen", seat.Fallen.Tree()),
            ("attacked", seat.Attacked), ("ordered", seat.Ordered), ("earned", seat.Earned.Copy()), ("paid", seat.Paid.Copy()), ("missed", seat.Missed.Copy())) : null)));
}
