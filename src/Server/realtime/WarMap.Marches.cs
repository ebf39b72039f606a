using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The marches from place to place, and what players order on the map.</summary>
internal sealed partial class WarMap
{
    private const long ToHit = 3 * Second;
    private const int LongestMemo = 100;
    private const double Killed = 0.1;

    /// <summary>How long it takes until a weapon is ready. A match is too short for long waits.</summary>
    private long Arming => (IsMatch ? 3 : 10) * Minute;

    /// <summary>Lands troops at a rally point. They come from the camp and arrive at once.</summary>
    public March Land(Player player, string target, Corps soldiers)
    {
        (seats[player.Id].Prices, seats[player.Id].Ordered) = (null, time);
        Set(places[target].With(player.Id, places[target].Of(player.Id) + soldiers));
        return new March(NewId(), number, player.Id, "camp", target, soldiers, time, time);
    }

    /// <summary>Sends soldiers from a place to a city. If some of the requested soldiers are no longer there, only the others go.</summary>
    public March Send(Player player, string source, string target, Corps soldiers, string channel)
    {
        if (!Ground.IsCity(target) || source == target || places.GetValueOrDefault(source) is not { Fight: "" } from) throw new Refusal("verificationFailed");
        soldiers = soldiers.Within(from.Of(player.Id));
        if (soldiers.IsEmpty) throw new Refusal("verificationFailed");
        seats[player.Id].Ordered = time;
        return SetOut(player.Id, from, target, soldiers, channel);
    }

    /// <summary>
    /// Shortens a march by the given time. If less time than that is left, the soldiers arrive now. Soldiers who have arrived and are waiting for their turn
    /// to fight can't be hurried.
    /// </summary>
    public void Accelerate(Player player, string id, long sooner)
    {
        if (Own(player, id) is not { IsThere: false } march) throw new Refusal("verificationFailed");
        marches[id] = march with { End = Math.Max(time, march.End - sooner) };
    }

    /// <summary>Takes a march off the map, and returns its soldiers.</summary>
    public Corps Recall(Player player, string id)
    {
        var march = Own(player, id);
        marches.Remove(id);
        return march.Soldiers;
    }

    /// <summary>Orders a strike on a city. It is refused if it would hit nobody.</summary>
    public void Strike(Player player, string target)
    {
        var weapon = places.Values.Where(place => place.Bonus == "weapon" && place.Holder == player.Id && place.Armed <= time).MinBy(static place => place.Armed);
        if (weapon is null || !Ground.IsCity(target) || places[target].Troops.All(troops => IsFellow(player.Id, troops.Owner))) throw new Refusal("verificationFailed");
        Set(weapon with { Armed = time + Arming });
        if (places[target].Hit > 0) Hit(places[target]);
        Set(places[target] with { Struck = time, Striker = player.Id, Hit = time + ToHit });
    }

    public void Note(Player player, string id, string memo)
    {
        if (places.GetValueOrDefault(id) is not { } place || place.Holder != player.Id) throw new Refusal("verificationFailed");
        Set(place with { Memo = TypedText.Line(memo, LongestMemo) });
    }

    private string NewId() => $"{Id}-{++number}";

    /// <summary>The player's march, if it hasn't begun to fight.</summary>
    private March Own(Player player, string id) =>
        marches.GetValueOrDefault(id) is { } march && march.Owner == player.Id && places[march.Target].Fight != id ? march : throw new Refusal("verificationFailed");

    private March SetOut(string owner, Place from, string target, Corps soldiers, string channel = "")
    {
        Set(from.With(owner, from.Of(owner) - soldiers));
        return Add(new March(NewId(), number, owner, from.Id, target, soldiers, time, time + Ground.Way(from.Id, target, Bonus(owner, "speed"))) { Channel = channel });
    }

    private March Add(March march) => marches[march.Id] = march;

    private void Arrive(March march)
    {
        var place = places[march.Target];
        marches.Remove(march.Id);
        if (!seats.ContainsKey(march.Owner)) return;
        if (IsOpen(place, march.Owner)) Set(place.With(march.Owner, place.Of(march.Owner) + march.Soldiers));
        else if (march.Retreats) Retreat(march.Owner, march.Soldiers, place.Id);
        else if (place.Fight != "") Add(march with { IsThere = true });
        else if (place.Troops.All(troops => AreFellows(troops.Owner, march.Owner))) Take(place, march.Owner, march.Soldiers);
        else if (OnlyDisturbs(place, march)) Retreat(march.Owner, march.Soldiers, place.Id, march.Source, fallen: new BSONObject(0));
        else Begin(place, march);
    }

    /// <summary>Whether the owner's soldiers can join the troops in the place without a fight.</summary>
    private bool IsOpen(Place place, string owner) => Ground.IsRally(place.Id) || place.Holder != "" && AreFellows(owner, place.Holder);

    /// <param name="fallen">The soldiers whom the defenders have lost in the fight for the place.</param>
    private void Take(Place place, string owner, Corps soldiers, Dictionary<string, Corps>? fallen = null)
    {
        Note(place.Holder, place.Id, "lost");
        Note(owner, place.Id, "won");
        var areFellows = place.Troops.ToLookup(troops => AreFellows(troops.Owner, owner));
        var taken = place with { Holder = owner, Since = time, Memo = "", Armed = place.Bonus == "weapon" ? time + Arming : 0, Troops = [.. areFellows[true]] };
        Set(taken.With(owner, place.Of(owner) + soldiers));
        foreach (var beaten in areFellows[false])
            Retreat(beaten.Owner, beaten.Soldiers, place.Id, fallen: new BSONObject(fallen?.GetValueOrDefault(beaten.Owner).Size ?? 0), held: beaten.Owner == place.Holder, helped: beaten.Owner != place.Holder);
    }

    /// <summary>Sends beaten soldiers back to where they came from, or to the nearest place that is open to them.</summary>
    private void Retreat(string owner, Corps soldiers, string from, string? source = null, BSONObject? fallen = null, bool held = false, bool helped = false)
    {
        if (soldiers.IsEmpty) return;
        var shelter = source is not null && IsOpen(places[source], owner) ? source : Ground.Near(from).First(id => IsOpen(places[id], owner));
        Add(new March(NewId(), number, owner, from, shelter, soldiers, time, time + Ground.Way(from, shelter)) { Retreats = true, Fallen = fallen, Held = held, Helped = helped });
    }

    /// <summary>Sends away soldiers whose owner is no longer in the brotherhood of the city's holder.</summary>
    private void SendAway(Place place)
    {
        if (place.Holder == "") return;
        foreach (var (owner, soldiers) in place.Troops.Where(troops => !IsOpen(place, troops.Owner)))
        {
            Set(places[place.Id].With(owner, default));
            Retreat(owner, soldiers, place.Id);
        }
    }

    /// <summary>
    /// Carries out a strike, which kills a tenth of all soldiers in the place. It spares the other members of the striker's brotherhood, even if they have taken
    /// the place since the strike was ordered: they can't fight back.
    /// </summary>
    private void Hit(Place place)
    {
        foreach (var (owner, soldiers) in place.Troops.Where(troops => !IsFellow(place.Striker, troops.Owner)))
        {
            var killed = new Corps(type => (long)(soldiers[type] * Killed));
            place = place.With(owner, soldiers - killed);
            Bury(owner, killed);
        }
        Set(place with { Hit = 0 });
    }

    /// <summary>The sum of one kind of bonus from all places that the player holds, in percent.</summary>
    private long Bonus(string owner, string kind)
    {
        var sum = 0L;
        foreach (var place in places.Values)
            if (place.Holder == owner && place.Bonus == kind) sum += place.Percent;
        return sum;
    }

    private void Bury(string owner, Corps soldiers)
    {
        if (soldiers.IsEmpty) return;
        if (seats[owner].IsComputer) seats[owner].Fallen += soldiers;
        else if (Missed(owner) is { } missed) missed.SetField("fallen", missed.Long("fallen") + soldiers.Size);
    }

    /// <summary>Notes that a player has won or lost a place. If it changes hands several times, he is only told the last outcome.</summary>
    private void Note(string owner, string place, string outcome)
    {
        if (Missed(owner) is not { } missed) return;
        foreach (var list in (ReadOnlySpan<string>)["won", "lost"])
            missed.SetField(list, Row.List(missed.Must(list).list.Select(static known => known.Text()).Where(known => known != place).Concat(list == outcome ? [place] : [])));
    }

    /// <summary>The record of what a player will be told when he comes back; null if he is watching, or is a computer player.</summary>
    private BSONObject? Missed(string owner)
    {
        if (seats.GetValueOrDefault(owner) is not { IsComputer: false } seat || IsWatched(owner)) return null;
        if (seat.Missed.Count == 0) seat.Missed.With(("since", time), ("won", BSONObject.arr), ("lost", BSONObject.arr), ("fallen", 0));
        return seat.Missed;
    }

    /// <summary>Whether the player sees what happens now. Nobody has seen what is played out later, for example after the machine has slept.</summary>
    private bool IsWatched(string player) => time > world.Now - Minute && world.RealTimeArenas.News.IsWatched(Id, player);
}
