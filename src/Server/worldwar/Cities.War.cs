using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// The war for the cities. Each city can be attacked during one window each day. When somebody looks at the war, everything that has come due since the last
/// look happens, in order. If a city has had several windows in the meantime, only the last one is played.
/// </summary>
internal sealed partial class Cities
{
    private const string Clock = "war";

    /// <summary>The shortest time between two looks at the war. Each heartbeat of a player's device asks for a look, and many come at the same time.</summary>
    private const long Pause = 1000;

    /// <summary>How long a city lists its last fights: everybody who looks at its next window still finds them.</summary>
    private const long Remembered = 2 * Day;

    private Strangers strangers { get => field ??= new(world); set; }
    private long looked = long.MinValue / 2, nextForgetting;

    public void Advance()
    {
        if (world.Now - looked is >= 0 and < Pause) return;
        looked = world.Now;
        world.Once("cities", Settle);
        ForgetFights();
        var (clock, now) = (world.Store.Find("setting", Clock) ?? Row.Of(("last", world.Now)), world.Now);
        if (strangers.AreOld) strangers = new Strangers(world);
        lost.Clear();
        var due = Due(clock.Long("last"), now);
        if (due.Count == 0) return;
        foreach (var (at, happen) in due.OrderBy(static due => due.At)) happen(at);
        clock.SetField("last", now);
        world.Store.Keep("setting", Clock, clock);
        TellLosses();
    }

    /// <summary>
    /// Once a day, empties the lists of cities where nobody has fought lately. Each player's game loads the records of all cities, and would need hundreds of
    /// megabytes if every city still listed ten fights. Each call empties only a few lists, so that no request has to wait for long.
    /// </summary>
    private void ForgetFights()
    {
        const int AtOnce = 100;
        if (world.Now < nextForgetting) return;
        var calm = world.Store.Ask("SELECT id FROM trees WHERE kind = $0 AND tree ->> '$.battleHistory[#-1].validTimestamp' < $1 LIMIT $2",
            static row => row.GetString(0), Kind, world.Now - Remembered, AtOnce);
        if (calm.Count < AtOnce) nextForgetting = world.Now + Day;
        foreach (var id in calm)
        {
            var city = Find(id);
            city.SetField("battleHistory", BSONObject.arr);
            Keep(id, city);
        }
    }

    private readonly record struct Event(long At, Action<long> Happen);

    private List<Event> Due(long last, long now)
    {
        var (due, sieges, people) = (new List<Event>(), Sieges(), world.CityIndex.CitiesOfPeople());
        foreach (var (id, siege) in sieges) AddSiege(due, CityPlace.All[id], siege, last, now);
        foreach (var place in CityPlace.All.Values) AddStrangers(due, place, sieges.GetValueOrDefault(place.Id)?.Long("opens"), people.Contains(place.Id), last, now);
        return due;
    }

    /// <summary>Adds the fights of armies that have arrived, and the end of their siege's window.</summary>
    private void AddSiege(List<Event> due, CityPlace place, BSONObject siege, long last, long now)
    {
        var opening = siege.Long("opens");
        foreach (var army in siege.Must("armies").list)
            if (army.Long("at") <= now) due.Add(new(army.Long("at"), at => Change(place, opening, siege => siege.FightNext(at))));
        if (opening + place.Window <= now) due.Add(new(opening + place.Window, at => Close(place, opening, at, last, isBesieged: true)));
    }

    /// <summary>Adds the attacks of computer players, and the end of a window without a siege.</summary>
    /// <param name="besieged">When the window of the city's siege began; null if the city isn't besieged.</param>
    /// <param name="isOfPeople">Whether the city's holders include people, not only computer players.</param>
    private void AddStrangers(List<Event> due, CityPlace place, long? besieged, bool isOfPeople, long last, long now)
    {
        // The city's window has moved to a different hour since this siege began, so the siege has to end first.
        if (besieged is { } opened && place.LastOpening(opened) != opened) return;
        var (isContested, closed) = (isOfPeople || besieged is not null, place.LastClosed(now));
        if (closed + place.Window > last && besieged != closed && (place.IsGreat || strangers.Of(place, closed, isContested).Count > 0))
            due.Add(new(closed + place.Window, Closing(place, closed, last)));
        if (!place.IsOpen(now) || !place.IsGreat && !isContested) return;
        var opening = closed + Day;
        foreach (var attacker in strangers.Of(place, opening, isContested))
            if (attacker.At > last && attacker.At <= now) due.Add(new(attacker.At, Arrival(place, opening, attacker, isContested)));
    }

    private Dictionary<string, BSONObject> Sieges() =>
        world.Store.Ids(Siege.Kind).Where(CityPlace.All.ContainsKey).ToDictionary(id => id, id => world.Store.Find(Siege.Kind, id) ?? throw new KeyNotFoundException(id));

    // Only a few of the thousands of cities have anything due. These methods make sure that nothing is allocated for the others.
    private Action<long> Closing(CityPlace place, long opening, long last) => at => Close(place, opening, at, last, isBesieged: false);
    private Action<long> Arrival(CityPlace place, long opening, Strangers.Attacker attacker, bool isContested) => _ => Arrive(place, opening, attacker, isContested);

    private void Arrive(CityPlace place, long opening, Strangers.Attacker attacker, bool isContested)
    {
        var city = Find(place.Id);
        if (isContested)
        {
            if (!IsHeldByFriends(city, attacker.Player.Id)) Change(place, opening, siege => siege.Storm(world.Players.Of(attacker.Player.Id), attacker.Force, attacker.At));
            return;
        }
        if (IsHeldBy(city, attacker.Player.Id)) return;
        city.Must("battleScore").SetField(attacker.Player.Id, Row.Of(("score", (long)(attacker.Destroyed * Garrisons.Value(place.Stars))), ("data", Face(attacker.Player))));
        Keep(place.Id, city);
    }

    private void Change(CityPlace place, long opening, Action<Siege> change)
    {
        var city = Find(place.Id);
        var (siege, record) = Besiege(place, city, opening);
        change(siege);
        Keep(place.Id, city);
        world.Store.Keep(Siege.Kind, place.Id, record);
    }

    /// <summary>Finds the city's siege in the given window, or begins it.</summary>
    private (Siege Siege, BSONObject Record) Besiege(CityPlace place, BSONObject city, long opening)
    {
        if (world.Store.Find(Siege.Kind, place.Id) is { } known && known.Long("opens") == opening) return (new Siege(world, place, city, known), known);
        var record = Siege.New(place, opening);
        var siege = new Siege(world, place, city, record);
        siege.Weaken(city.Must("battleScore").list.Sum(static fighter => fighter.Long("score")) / (double)Garrisons.Value(place.Stars));
        Reinforce(place, siege, city, opening);
        return (siege, record);
    }

    /// <summary>A computer player who holds the city may help its garrison. The soldiers whom he sends are worth less than a third of the garrison.</summary>
    private void Reinforce(CityPlace place, Siege siege, BSONObject city, long opening)
    {
        const double MostSent = 0.2, MostBeside = 0.3;
        var luck = new Luck(place.Id, opening + 1);
        if (city.Must("ownerList3").Count == 0 || luck.Next() < 0.5 || world.Players.Find(city.Must("ownerList3")[0].Text()) is not { IsComputer: true } holder) return;
        var army = Troops.Whole(holder["units"]);
        var part = Math.Min(MostSent, MostBeside * luck.Next() * Garrisons.Value(place.Stars) / Math.Max(1, Troops.Value(army)));
        siege.Help(holder, Row.Each(Names.Units, type => Row.Of(("own", (long)(army.Long(type, "own") * part)))));
    }

    /// <summary>Ends a city's window: the city falls, or its holders have defended it.</summary>
    private void Close(CityPlace place, long opening, long at, long last, bool isBesieged)
    {
        var city = Find(place.Id);
        if (isBesieged || city.Must("ownerList3").list.Any(holder => !strangers.Include(holder.Text())))
        {
            foreach (var attacker in strangers.Of(place, opening, isContested: true))
                if (attacker.At > last) Arrive(place, opening, attacker, isContested: true);
            CloseSiege(place, opening, at);
            return;
        }
        var attackers = strangers.Of(place, opening, isContested: false);
        var conquerors = strangers.Conquerors(place, city, attackers, opening);
        if (conquerors.Count > 0) Take(place, city, conquerors, at);
        else if (attackers.Count > 0) Harden(city);
        else if (city.Must("battleScore").Count == 0) return;
        city.Set(("battleScore", BSONObject.obj), ("battling", BSONObject.arr));
        Keep(place.Id, city);
    }

    private void CloseSiege(CityPlace place, long opening, long at)
    {
        var city = Find(place.Id);
        var (siege, _) = Besiege(place, city, opening);
        while (siege.Next is { } next) siege.FightNext(next);
        siege.SendHelpersHome();
        var scores = city.Must("battleScore");
        var best = scores.keys.OrderByDescending(player => scores.Long(player, "score")).ToList();
        var conquerors = best.Where(player => !IsHeldBy(city, player)).Select(world.Players.Line).OfType<PlayerLine>().Take(place.MostHolders).ToList();
        var falls = siege.IsLost && conquerors.Count > 0;
        PayFighters(place, siege, scores, at, falls, city["garrison"]);
        if (falls)
        {
            Take(place, city, conquerors, at);
            TellConquest(place, conquerors, at);
        }
        else if (siege.WasAttacked) Harden(city);
        city.Set(("battleScore", BSONObject.obj), ("battling", BSONObject.arr));
        foreach (var shown in new[] { "garrison", Siege.Beaten }) city.RemoveField(shown);
        Keep(place.Id, city);
        world.Store.Remove(Siege.Kind, place.Id);
    }
}
