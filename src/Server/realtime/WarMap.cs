using System.Data.Common;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Server;

/// <summary>
/// One round of the real-time war. Armies rest in places and march between them, and the player whose places have the most points at the end wins. When
/// somebody looks at the map, everything that has come due since the last look happens, in order.
/// </summary>
internal sealed partial class WarMap
{
    /// <summary>
    /// How far back the cities' yields and the computer players' moves are played out when somebody looks at the map again. Those that were due earlier are
    /// skipped. Marches and fights are never skipped.
    /// </summary>
    private const long MadeUp = 6 * Hour;

    private readonly World world;
    private readonly Dictionary<string, Place> places = [];
    private readonly Dictionary<string, March> marches = [];
    private readonly Dictionary<string, Seat> seats = [];

    /// <summary>The map's own clock. While missed events are played out, it shows the time at which the current one happened.</summary>
    private long time;

    private long nextMinute, nextMove, number;

    public string Id { get; }

    /// <summary>"Match", "World" or "Nation", as clients know it.</summary>
    public string Kind { get; }

    public bool IsMatch => Kind == "Match";

    public long Begun { get; }
    public long Until { get; }
    public bool HasEnded { get; private set; }

    public long Version { get; private set; }

    /// <summary>The worth of all soldiers in the city that is the hardest to take.</summary>
    public long StrongestGarrison { get; private set; }

    public IReadOnlyDictionary<string, Place> Places => places;
    public IReadOnlyDictionary<string, March> Marches => marches;
    public IReadOnlyDictionary<string, Seat> Seats => seats;

    /// <summary>When the next thing happens on the map by itself.</summary>
    public long Due
    {
        get
        {
            if (HasEnded) return long.MaxValue;
            var due = Math.Min(Math.Min(nextMinute, nextMove), Until);
            foreach (var march in marches.Values)
                if (!march.IsThere) due = Math.Min(due, march.End);
            foreach (var place in places.Values) due = Math.Min(due, place.Due);
            return due;
        }
    }

    /// <summary>Lets everything that is due happen, in order. Returns false if there was nothing.</summary>
    public bool Advance()
    {
        var now = Math.Min(world.Now, Until);
        (nextMinute, nextMove) = (Math.Max(nextMinute, now - MadeUp), Math.Max(nextMove, now - MadeUp));
        var passed = false;
        while (Due is var due && due <= now && due < Until)
        {
            (time, passed) = (Math.Max(time, due), true);
            try
            {
                Happen();
            }
            catch (Exception failure) when (failure is not DbException)
            {
                Log.Error($"On the map {Id} something can't be carried out, and is dropped", failure);
                Drop();
            }
        }
        time = Math.Max(time, now);
        return passed;
    }

    /// <summary>Gives the map a new version, which covers all changes since the last one.</summary>
    public void CountVersion()
    {
        Weigh();
        Version++;
    }

    private void Happen()
    {
        if (marches.Values.Where(march => !march.IsThere && march.End <= time).MinBy(static march => (march.End, march.Number)) is { } arriving) Arrive(arriving);
        else if (places.Values.FirstOrDefault(place => place.Due <= time) is { } place)
        {
            if (place.Hit > 0 && place.Hit <= time) Hit(place);
            else Decide(place);
        }
        else if (nextMinute <= time) PassMinute();
        else Move();
    }

    /// <summary>Drops everything that is due now, because part of it has failed and would fail again each time.</summary>
    private void Drop()
    {
        foreach (var march in marches.Values.Where(march => !march.IsThere && march.End <= time).ToList()) marches.Remove(march.Id);
        foreach (var place in places.Values.Where(place => place.Due <= time).ToList())
        {
            marches.Remove(place.Fight);
            Set(place with { Fight = "", Hit = 0 });
        }
        (nextMinute, nextMove) = (Math.Max(nextMinute, time + Minute), Math.Max(nextMove, time + Minute));
    }

    private void Set(Place place)
    {
        var before = places.GetValueOrDefault(place.Id);
        places[place.Id] = place.Version > Version ? place : place with { Version = Version + 1 };
        if (place.Fight != "" && (place.Fight != before?.Fight || place.Troops != before.Troops)) Foresee(place);
    }

    /// <summary>Returns the place's record in a version that no device has received yet, so that its goods and troops can be changed directly.</summary>
    private Place Unseen(Place place)
    {
        Set(place);
        return places[place.Id];
    }

    /// <summary>Whether both are the same player, or members of the same brotherhood.</summary>
    private bool AreFellows(string one, string other) =>
        one == other || seats.GetValueOrDefault(one)?.Brotherhood is { Length: > 0 } brotherhood && seats.GetValueOrDefault(other)?.Brotherhood == brotherhood;

    /// <summary>Notes how hard each city is to take. This depends on what the soldiers there are worth.</summary>
    private void Weigh()
    {
        var worth = Ground.Cities.Select(id => Worth(places[id])).ToList();
        StrongestGarrison = worth.Max();
        foreach (var (id, value) in Ground.Cities.Zip(worth))
            if (Defence.GradeOf(value, StrongestGarrison) is var guard && guard != places[id].Guard) Set(places[id] with { Guard = guard });
    }

    private long Worth(Place place)
    {
        var worth = 0L;
        foreach (var garrison in place.Troops) worth += Worth(garrison);
        return worth;
    }

    private long Worth(Garrison garrison) => garrison.Soldiers.Worth(Prices(garrison.Owner));

    private long[] Prices(string owner) => seats[owner].Prices ??= Troops.Prices(seats[owner].Barrack > 0 ? Soldiers(owner) : world.Players.Find(owner)?["units"]);

    /// <summary>The owner's types of soldiers with their strength. The numbers of soldiers in these records aren't those on the map.</summary>
    private BSONObject Soldiers(string owner) =>
        seats[owner] is { Barrack: > 0 and var level } ? Troops.Make(level, 0) : Troops.Whole(world.Players.Find(owner)?.SectionOrNull("units"));
}
