using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Decides the fights between armies: by the battle rules if a person takes part, otherwise by what both sides are worth.</summary>
internal sealed partial class WarMap
{
    private const int MostStronger = 50;

    /// <summary>The share of the defenders and the share of the attackers who fall when equally strong computer players fight.</summary>
    private const double Destroyed = 0.17, Lost = 0.16;

    /// <summary>What part of the soldiers lost in a battle is really dead. The others are only hurt, and fight on.</summary>
    private const double Fallen = 0.7;

    private sealed record Outcome(bool IsWon, Corps Lost, Dictionary<string, Corps> Defence);

    /// <summary>
    /// The expected outcomes of the current fights, keyed by the id of the attacking march. An outcome is right only as long as the troops in the attacked place
    /// don't change. Outcomes aren't stored: after a restart, they are worked out again.
    /// </summary>
    private readonly Dictionary<string, Task<Outcome>> fights = [];

    private void Begin(Place place, March march)
    {
        Add(march with { IsThere = true });
        Set(place with { Fight = march.Id, Attacker = march.Owner, FightEnds = time + Length(place, march) });
    }

    /// <summary>Devices hear of changes once a second, so this is the shortest fight that all of them show.</summary>
    private const long ShortestFight = 2 * Second;

    private long LongestFight => (IsMatch ? 20 : 60) * Second;

    /// <summary>How long a fight lasts. An army worth less than a tenth of the defenders is beaten sooner.</summary>
    private long Length(Place place, March march) =>
        Math.Clamp(10 * LongestFight * march.Soldiers.Worth(Prices(march.Owner)) / Math.Max(1, Worth(place)), ShortestFight, LongestFight);

    /// <summary>
    /// Whether an army that has no chance at all attacks soon after another fight. It then turns back. Otherwise, a few players could send one soldier after another,
    /// and nobody could leave the place or attack it for hours.
    /// </summary>
    private bool OnlyDisturbs(Place place, March march) => place.FightEnds + LongestFight > time && Length(place, march) == ShortestFight;

    /// <summary>
    /// Works out in the background how the fight for a place will end. Must be called when the fight begins, and when the troops in the place or their
    /// brotherhoods change. If only computer players fight, or if the map is catching up on missed events, <see cref="Decide"/> works out the result instead.
    /// </summary>
    private void Foresee(Place place)
    {
        fights.Remove(place.Fight);
        var march = marches[place.Fight];
        if (world.Now - time < Second && !IsAmongComputers(place, march)) fights[march.Id] = Task.Run(Prepare(place, march));
    }

    private void Decide(Place place)
    {
        var march = marches[place.Fight];
        marches.Remove(march.Id);
        fights.Remove(march.Id, out var foreseen);
        place = place with { Fight = "" };
        if (IsOpen(place, march.Owner))
        {
            // Since the fight began, the attacker and the holder have become members of the same brotherhood.
            Set(place.With(march.Owner, place.Of(march.Owner) + march.Soldiers));
            LetIn(place.Id);
            return;
        }
        var outcome = foreseen is not null ? foreseen.Result : Prepare(place, march)();
        foreach (var (owner, soldiers) in place.Troops)
        {
            var lost = outcome.Defence.GetValueOrDefault(owner).Within(soldiers);
            place = place.With(owner, soldiers - lost);
            Bury(owner, lost);
        }
        Bury(march.Owner, outcome.Lost);
        Set(place);
        var left = march.Soldiers - outcome.Lost;
        if (outcome.IsWon) Take(place, march.Owner, left, outcome.Defence);
        else Retreat(march.Owner, left, place.Id, march.Source, new BSONObject(outcome.Lost.Size));
        LetIn(place.Id);
    }

    /// <summary>After a fight, lets out the soldiers who no longer belong in the place, and then lets in the armies that have waited, one after another.</summary>
    private void LetIn(string place)
    {
        SendAway(places[place]);
        foreach (var next in marches.Values.Where(next => next.IsThere && next.Target == place).OrderBy(static next => (next.End, next.Number)).ToList())
            Arrive(next with { IsThere = false });
    }

    private bool IsAmongComputers(Place place, March march) =>
        seats[march.Owner].IsComputer && place.Troops.All(troops => seats[troops.Owner].IsComputer);

    /// <summary>
    /// Reads from the world everything that a fight needs. The returned function can then work out the fight on any thread. The troops in the place defend it
    /// one after another, the holder's first. Those who have joined the attacker's brotherhood during the fight don't defend the place.
    /// </summary>
    private Func<Outcome> Prepare(Place place, March march)
    {
        var isComputer = seats[march.Owner].IsComputer;
        var defence = place.Troops.Where(troops => !AreFellows(troops.Owner, march.Owner)).OrderBy(troops => troops.Owner != place.Holder)
            .Select(troops => (troops.Owner, Fight: isComputer && seats[troops.Owner].IsComputer ? ByWorth(march.Owner, troops) : ByRules(march.Owner, troops))).ToList();
        return () =>
        {
            var (left, lost) = (march.Soldiers, new Dictionary<string, Corps>());
            foreach (var (owner, fight) in defence)
            {
                var (isWon, own, others) = fight(left);
                left -= own;
                lost[owner] = others;
                if (!isWon || left.IsEmpty) return new(false, march.Soldiers - left, lost);
            }
            return new(true, march.Soldiers - left, lost);
        };
    }

    private Func<Corps, (bool IsWon, Corps Own, Corps Others)> ByRules(string attacker, Garrison troops)
    {
        var (field, army) = (Battlefield.Ready(world, world.Players.Of(attacker), "realTime"), Strengthened(attacker));
        var defender = Opponent.Of(world, world.Players.Of(troops.Owner)).Copy();
        defender.SetField("units", Troops.Counted(Strengthened(troops.Owner), troops.Soldiers));
        // Away from home, nobody can hide a part of his army.
        defender.Must("playerInfo").SetField("militaryReduce", 0);
        // A computer player gets the same strategies as his attacker, so that only the armies decide.
        if (seats[troops.Owner].IsComputer) defender.SetField("strategies", Opponent.Of(world, world.Players.Of(attacker)).Must("strategies").Copy());
        return soldiers =>
        {
            var report = field.Fight(defender, troops.Owner, Troops.Counted(army, soldiers));
            return (report.Long("stars") > 0, Corps.OfTree(report["unitsLost"]).Part(Fallen).Within(soldiers), Corps.OfTree(report["defenderUnitsLost"]).Part(Fallen));
        };
    }

    private Func<Corps, (bool IsWon, Corps Own, Corps Others)> ByWorth(string attacker, Garrison troops)
    {
        var (prices, bonus) = (Prices(attacker), 100 + (Stronger(attacker, "atk") + Stronger(attacker, "hp")) / 2);
        var other = Math.Max(1, Worth(troops) * (100 + (Stronger(troops.Owner, "atk") + Stronger(troops.Owner, "hp")) / 2));
        return soldiers =>
        {
            var ratio = (0.9 + 0.2 * Random.Shared.NextDouble()) * soldiers.Worth(prices) * bonus / other;
            return (ratio >= 1, soldiers.Part(Math.Min(1, Lost / ratio)), troops.Soldiers.Part(Math.Min(1, Destroyed * Math.Pow(ratio, 1.9))));
        };
    }

    /// <summary>The same as <see cref="Soldiers"/>, but with the strength that places and titles add.</summary>
    private BSONObject Strengthened(string owner)
    {
        var (soldiers, atk, health) = (Soldiers(owner), Stronger(owner, "atk"), Stronger(owner, "hp"));
        foreach (var unit in soldiers.list) unit.Set(("atk", unit.Long("atk") * (100 + atk) / 100), ("health", unit.Long("health") * (100 + health) / 100));
        return soldiers;
    }

    private long Stronger(string owner, string kind) => Math.Min(MostStronger, Bonus(owner, kind) + world.RealTimeArenas.TitleBonus(owner, kind));
}
