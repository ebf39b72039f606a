using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Who enters a round, and how it ends for everybody.</summary>
internal sealed partial class WarMap
{
    public int People => seats.Values.Count(static seat => !seat.IsComputer);

    /// <summary>What the largest army of a computer player is worth.</summary>
    public long Strongest => seats.Values.Where(static seat => seat.IsComputer).Max(seat => Army(seat.Id).Worth(Prices(seat.Id)));

    /// <summary>What the median army on the map is worth. Players see this before they enter.</summary>
    public long UsualArmy
    {
        get
        {
            long[] armies = [.. seats.Keys.Select(owner => Army(owner).Worth(Prices(owner))).Where(static worth => worth > 0).Order()];
            return armies.Length == 0 ? 0 : armies[armies.Length / 2];
        }
    }

    /// <summary>A member of the player's brotherhood who fights on the map, or null. Computer players don't count.</summary>
    public Player? Friend(Player player) =>
        player.Brotherhood == "" ? null : world.Players.Find(seats.Values.FirstOrDefault(seat => !seat.IsComputer && seat.Brotherhood == player.Brotherhood)?.Id);

    public void Enter(Player player)
    {
        // In a match, the computer player with the fewest points gives up his seat.
        if (IsMatch && seats.Values.Where(static seat => seat.IsComputer).MinBy(seat => Points(seat.Id)) is { } computer) Leave(computer.Id);
        seats[player.Id] = new Seat(player.Id) { Brotherhood = player.Brotherhood };
    }

    /// <summary>Notes which brotherhood the player belongs to now. This can change who may stay in a city, and who fights for it.</summary>
    public void Introduce(Player player)
    {
        seats[player.Id].Brotherhood = player.Brotherhood;
        foreach (var place in places.Values.ToList())
            if (place.Fight == "") SendAway(place);
            else if (place.Attacker == player.Id || !place.Of(player.Id).IsEmpty) Foresee(place);
    }

    private long Points(string holder) => places.Values.Where(place => place.Holder == holder).Sum(static place => place.Points);

    private void Leave(string owner)
    {
        seats.Remove(owner);
        foreach (var march in marches.Values.Where(march => march.Owner == owner).ToList()) marches.Remove(march.Id);
        foreach (var place in places.Values.Where(place => place.Holder == owner || !place.Of(owner).IsEmpty || place.Fight != "" && place.Attacker == owner).ToList())
        {
            var isOver = place.Fight != "" && place.Attacker == owner;
            Set(place.With(owner, default) with { Holder = place.Holder == owner ? "" : place.Holder, Fight = isOver ? "" : place.Fight });
            if (isOver) LetIn(place.Id);
        }
    }

    /// <summary>
    /// The players, best first: whoever has more points, then whoever holds more places on the map, then whoever made his latest conquest earlier. Clients rank
    /// them in the same way. Players who hold no places come last, ordered by the strength of their armies.
    /// </summary>
    public List<string> Ranking()
    {
        var held = places.Values.ToLookup(static place => place.Holder);
        return [.. seats.Keys.OrderByDescending(owner => held[owner].Sum(static place => place.Points)).ThenByDescending(owner => held[owner].Count())
            .ThenBy(owner => held[owner].Select(static place => place.Since).DefaultIfEmpty().Max())
            .ThenByDescending(owner => held[owner].Any() ? 0 : Army(owner).Worth(Prices(owner))).ThenBy(static owner => owner, StringComparer.Ordinal)];
    }

    /// <summary>Ends the round. Human players are paid, and their soldiers go home. The map stays visible, without armies.</summary>
    public void End()
    {
        foreach (var seat in seats.Values.Where(static seat => !seat.IsComputer))
        {
            Pay(seat);
            world.Players.Find(seat.Id)?.ComeHome(Army(seat.Id));
        }
        marches.Clear();
        fights.Clear();
        foreach (var place in places.Values.ToList()) Set(place with { Fight = "", Hit = 0, Troops = [] });
        HasEnded = true;
    }

    /// <summary>All soldiers that a player has on the map, including those on the march.</summary>
    public Corps Army(string owner)
    {
        var army = default(Corps);
        foreach (var place in places.Values) army += place.Of(owner);
        foreach (var march in marches.Values)
            if (march.Owner == owner) army += march.Soldiers;
        return army;
    }
}
