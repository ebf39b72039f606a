using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// Finds a weaker, an equal and a stronger enemy for each player in a war. If a brotherhood of computer players has no such members, it gets new ones.
/// </summary>
internal static class Rivals
{
    /// <summary>How much the armies of a player's three rivals should be worth, as multiples of his own army's worth.</summary>
    private static readonly double[] shares = [0.25, 1, 1.5];

    /// <summary>
    /// An army still matches a share if it is up to this many times too strong or too weak. If a brotherhood of computer players has no match for a share,
    /// a computer player with such an army joins it before the war begins.
    /// </summary>
    private const double Alike = 1.5;

    /// <summary>An enemy whose army is worth at least this many times the player's own is offered to him only if there are no weaker ones.</summary>
    private const int Hopeless = 4;

    /// <summary>Returns the enemies whom the player may hope to beat. If all enemies are too strong for him, returns all of them.</summary>
    public static List<Player> InReach(Player player, List<Player> enemies)
    {
        var own = AtHand(player);
        return enemies.FindAll(enemy => enemy.ArmyWorth < Hopeless * own) is { Count: > 0 } near ? near : enemies;
    }

    /// <summary>The enemies whose armies come closest to the three shares of what the player can fight with now.</summary>
    public static List<Player> Of(Player player, IEnumerable<Player> enemies) => Of(AtHand(player), enemies);

    /// <summary>
    /// What each player's army is worth for a war that begins now, by his id. Soldiers who are away count, too. Otherwise, he could send them off first, and
    /// would then meet enemies with only a few soldiers. But only as many count as his camps can hold. On battle maps he may have many more, and could never
    /// beat enemies who are as strong as all of them together.
    /// </summary>
    public static Dictionary<string, long> Measure(World world, List<Player> players)
    {
        var armies = world.Players.Armies(players);
        return players.ToDictionary(static player => player.Id, player =>
        {
            var (army, room) = (armies[player.Id], player["playerInfo"].Long("maxPopulation"));
            var held = Math.Min(1, room / (double)Math.Max(1, army.Places));
            return Math.Max(AtHand(player), (long)(held * army.Worth(Troops.Prices(player["units"]))));
        });
    }

    /// <summary>The ids of a brotherhood's computer players who are rivals of the enemy's players. The rivals who are easiest to beat come first.</summary>
    /// <param name="armies">What the armies of the enemy's players are worth, by their ids.</param>
    public static List<string> Of(Brotherhood own, Brotherhood enemy, Dictionary<string, long> armies)
    {
        var computers = own.Computers.ToList();
        var rivals = enemy.Active.SelectMany(player => Of(armies[player.Id], computers).Index());
        return [.. rivals.OrderBy(static rival => rival.Index).Select(static rival => rival.Item.Id).Distinct()];
    }

    /// <summary>Adds the rivals that a brotherhood of computer players lacks, until the brotherhood is full.</summary>
    /// <param name="armies">What the armies of the enemy's players are worth, by their ids.</param>
    public static void Recruit(World world, Brotherhood own, Brotherhood enemy, Dictionary<string, long> armies)
    {
        if (own.People.Any()) return;
        foreach (var player in enemy.Active.ToList())
            foreach (var worth in shares.Select(share => share * armies[player.Id]))
                if (!own.IsFull && !own.Players.Any(member => Distance(member, worth) < Math.Log(Alike)))
                    own.Welcome([Crowd.Match(world, player, (long)worth)]);
    }

    /// <summary>What the player can fight with now: his soldiers at home, and those whom his brotherhood has lent him.</summary>
    private static long AtHand(Player player) =>
        Crowd.Measure(player.ArmyWorth + (Troops.Lent(player["units"]) is { } lent ? lent.Long("price") * lent.Long("own") : 0));

    private static List<Player> Of(long army, IEnumerable<Player> enemies)
    {
        var (left, rivals) = (enemies.ToList(), new List<Player>());
        foreach (var share in shares)
        {
            if (left.MinBy(enemy => Distance(enemy, share * army)) is not { } rival) break;
            left.Remove(rival);
            rivals.Add(rival);
        }
        return rivals;
    }

    private static double Distance(Player enemy, double worth) => Math.Abs(Math.Log(Math.Max(1, enemy.ArmyWorth) / worth));
}
