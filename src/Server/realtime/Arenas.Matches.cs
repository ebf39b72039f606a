using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The quick war: one player begins it against computer players about as strong as he is, and other players can join.</summary>
internal sealed partial class Arenas
{
    private const long MatchTime = 30 * Minute, EntryTime = 5 * Minute;
    private const int Seats = 24, FewestSoldiers = 10, MostStronger = 2;

    /// <summary>Begins a match against computer players who have about as much honor as the player. How strong their armies are depends on his own army.</summary>
    private WarMap BeginMatch(Player player)
    {
        if (!player.HasTimeToPlay()) throw Refusal.To(player, "more matches than he could play");
        var (number, _) = Plan(Match, Last(Match).Number + 1, world.Now);
        var barrack = (int)Math.Max(1, player.SectionOrNull("buildings").Long("barrackLv"));
        var worth = world.Players.Worth(player);
        var people = world.Players.Computers().ConvertAll(world.Players.Of).OrderBy(other => Math.Abs(other.Honor - player.Honor)).Take(3 * Seats).ToArray();
        Random.Shared.Shuffle(people);
        return Begin($"{Match}-{number}", "Match", world.Now, world.Now + MatchTime,
            [.. people.Take(Seats).Select((other, at) => (other, barrack, Soldiers(barrack, worth * (0.3 + 0.9 * at / (Seats - 1)))))]);
    }

    /// <summary>
    /// The matches that others can still enter, as far as the player's list shows them: those that members of his brotherhood are in, and the latest one, which a
    /// stranger may have begun after them.
    /// </summary>
    private IEnumerable<WarMap> Joinable(Player player) =>
        (world.Brotherhoods.Find(player.Brotherhood)?.People.SelectMany(Entered) ?? []).Append($"{Match}-{Last(Match).Number}").Distinct()
            .Where(id => SeriesOf(id) == Match && IsYoung(id)).Select(Find).OfType<WarMap>().Where(HasSeats);

    /// <summary>Whether a match has begun lately. Older ones aren't even opened, because that would play out what has happened there.</summary>
    private bool IsYoung(string id) => world.Store.Find(Kind, id).Long("begun") > world.Now - EntryTime;

    /// <summary>
    /// The match that the player has chosen, which begins now if he is the first. If he can't join it, he gets another one whose computer players aren't much
    /// stronger than he is. So when hundreds choose the same match, they fill one after another, and nobody ends up alone.
    /// </summary>
    private WarMap MatchFor(Player player, string chosen)
    {
        if (Find(chosen) is not { } match) return BeginMatch(player);
        if (Fits(player, match)) return match;
        var strongest = MostStronger * Crowd.Measure(world.Players.Worth(player));
        for (var number = Last(Match).Number; IsYoung($"{Match}-{number}"); number--)
            if (Find($"{Match}-{number}") is { } other && !other.Seats.ContainsKey(player.Id) && Fits(player, other) && other.Strongest <= strongest) return other;
        return BeginMatch(player);
    }

    /// <summary>
    /// Whether the player can join the match. Its computer players are about as strong as the player who began it. Somebody much stronger gets a match of his
    /// own, against stronger computer players.
    /// </summary>
    private bool Fits(Player player, WarMap match) => HasSeats(match) && world.Players.Worth(player) <= MostStronger * match.Strongest;

    /// <summary>Whether others can still enter. They have a few minutes for it, so that friends can call each other and finish what they are doing.</summary>
    private bool HasSeats(WarMap map) => world.Now < map.Begun + EntryTime && map.People < Seats;

    /// <summary>The player's soldiers on all battle maps.</summary>
    public Corps Army(Player player) => Entered(player).Select(Find).OfType<WarMap>().Aggregate(default(Corps), (sum, map) => sum + map.Army(player.Id));

    /// <summary>An army of all unit types that barracks of the given level unlock. It has the given worth, but at least ten soldiers.</summary>
    private static Corps Soldiers(int barrack, double worth)
    {
        var units = Troops.Make(barrack, 10_000);
        var corps = Corps.Of(units).Part(worth / Troops.Value(units));
        var first = Array.FindIndex(Names.Units, type => units.Long(type, "own") > 0);
        return corps + new Corps(type => type == first ? FewestSoldiers - corps.Size : 0);
    }
}
