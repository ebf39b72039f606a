using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Whom each player may attack: those whom a search or a revenge has shown him, each once.</summary>
internal sealed class Offers(World world)
{
    /// <summary>How long a device shows them.</summary>
    public const long Valid = 600_000;

    private const string Kind = "offer";

    /// <summary>An attack may still be on its way when an offer ends.</summary>
    private const long OnTheWay = 600_000;

    private const int Newest = 64;

    /// <summary>No search finds somebody who was attacked lately: otherwise friends of equal strength would keep emptying each other's cities.</summary>
    private const long Rest = 8 * Hour;

    /// <summary>Who was attacked, and until when he is left alone. After a restart nobody is.</summary>
    private readonly Dictionary<string, long> resting = [];

    public void LetRest(Player attacked) => resting[attacked.Id] = world.Now + Rest;

    public bool Rests(string player) => resting.TryGetValue(player, out var until) && until > world.Now;

    /// <summary>A device that searches for more opponents keeps those it has, for as long as the new ones.</summary>
    public void Note(Player player, string mode, params IEnumerable<string> opponents)
    {
        var (known, offered) = (world.Store.Find(Kind, player.Id) ?? BSONObject.obj, opponents.Select(id => mode + id).ToHashSet());
        var open = known.keys.Where(offer => known.Long(offer) > world.Now && !offered.Contains(offer)).Concat(offered).TakeLast(Newest).ToList();
        world.Store.Keep(Kind, player.Id, Row.Each(open, _ => world.Now + Valid + OnTheWay));
    }

    public bool Holds(Player player, string mode, string opponent) => world.Store.Find(Kind, player.Id)?[mode + opponent]?.n > world.Now;

    /// <summary>The players whom such searches have shown him lately, by id, numbered from the one who was shown longest ago.</summary>
    public Dictionary<string, int> Known(Player player, string mode) => (world.Store.Find(Kind, player.Id) ?? BSONObject.obj).keys
        .Where(offer => offer.StartsWith(mode, StringComparison.Ordinal)).Index().ToDictionary(offer => offer.Item[mode.Length..], static offer => 1 + offer.Index);

    public static Refusal Refused(Player player) => Refusal.To(player, "attacks on players who weren't offered to him");

    /// <summary>The player attacks; whoever wasn't offered to him is safe from him.</summary>
    public bool Take(Player player, string mode, Player opponent)
    {
        if (!Holds(player, mode, opponent.Id) || world.Store.Find(Kind, player.Id) is not { } offers) throw Refused(player);
        offers.RemoveField(mode + opponent.Id);
        world.Store.Keep(Kind, player.Id, offers);
        return true;
    }
}
