using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// The opponents whom each player may attack: those from his searches, and those on whom he may take revenge. He may attack each of them once.
/// </summary>
internal sealed class Offers
{
    /// <summary>How long a device shows its offers.</summary>
    public const long Valid = 600_000;

    private const string Kind = "offer";

    /// <summary>How much longer an offer is valid on the server: an attack may still be on its way when the device stops showing the offer.</summary>
    private const long OnTheWay = 600_000;

    private const int Newest = 64;

    /// <summary>
    /// How long searches skip a player who was attacked. Otherwise, on a server with few players, friends of equal strength would be offered to each other
    /// again and again.
    /// </summary>
    private const long Rest = 8 * Hour;

    /// <summary>The players who were attacked, and when searches can find each of them again. A restart forgets this.</summary>
    private readonly Dictionary<string, long> resting = [];
    private readonly World world;
    private (string Player, long Turn) latest = ("", -1);

    public Offers(World world)
    {
        this.world = world;
        // An attack that can't be stored never happened.
        world.Store.TakenBack += () =>
        {
            if (latest.Turn == world.Store.Turn) resting.Remove(latest.Player);
        };
    }

    public void LetRest(Player attacked) => (resting[attacked.Id], latest) = (world.Now + Rest, (attacked.Id, world.Store.Turn));

    public bool Rests(string player) => resting.TryGetValue(player, out var until) && until > world.Now;

    /// <summary>Notes what a search has offered. The device keeps its earlier opponents, and they stay valid for as long as the new ones.</summary>
    public void Note(Player player, string mode, params IEnumerable<string> opponents)
    {
        var (known, offered) = (world.Store.Find(Kind, player.Id) ?? BSONObject.obj, opponents.Select(id => mode + id).ToHashSet());
        var open = known.keys.Where(offer => known.Long(offer) > world.Now && !offered.Contains(offer)).Concat(offered).TakeLast(Newest).ToList();
        world.Store.Keep(Kind, player.Id, Row.Each(open, _ => world.Now + Valid + OnTheWay));
    }

    public bool Holds(Player player, string mode, string opponent) => world.Store.Find(Kind, player.Id)?[mode + opponent]?.n > world.Now;

    /// <summary>The ids of the opponents whom searches of this kind have shown the player lately. The one shown longest ago has number 1.</summary>
    public Dictionary<string, int> Known(Player player, string mode) => (world.Store.Find(Kind, player.Id) ?? BSONObject.obj).keys
        .Where(offer => offer.StartsWith(mode, StringComparison.Ordinal)).Index().ToDictionary(offer => offer.Item[mode.Length..], static offer => 1 + offer.Index);

    public static Refusal Refused(Player player) => Refusal.To(player, "attacks on players who weren't offered to him");

    /// <summary>Uses up an offer when the player attacks this opponent. Refuses an attack on somebody who wasn't offered to him.</summary>
    /// <returns>False if somebody else was faster, or if the offer has ended. A machine that has just woken up may still show it.</returns>
    public bool Take(Player player, string mode, Player opponent)
    {
        if (world.Store.Find(Kind, player.Id) is not { } offers || !offers.HasField(mode + opponent.Id)) throw Refused(player);
        // Searches may have offered him to several players. The first attack ends these offers, because his rest lasts longer than they do.
        if (offers.Long(mode + opponent.Id) is var until && until <= world.Now || mode == "normal" && until <= resting.GetValueOrDefault(opponent.Id)) return false;
        offers.RemoveField(mode + opponent.Id);
        world.Store.Keep(Kind, player.Id, offers);
        return true;
    }
}
