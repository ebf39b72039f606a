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
    public static List<Player> InReach(Player player, List<Player> enemies) =>
        enemies.FindAll(enemy => enemy.ArmyWorth < Hopeless * Crowd.Measure(player)) is { Count: > 0 } near ? near : enemies;

    /// <summary>The player's rivals: the enemies whose armies come closest to the three shares of what his own army is worth.</summary>
    public static List<Player> Of(long worth, IEnumerable<Player> enemies)
    {
        var (left, rivals) = (enemies.ToList(), new List<Player>());
        foreach (var share in shares)
        {
            if (left.MinBy(enemy => Distance(enemy, worth, share)) is not { } rival) break;
            left.Remove(rival);
            rivals.Add(rival);
        }
        return rivals;
    }

    /// <summary>The ids of a brotherhood's computer players who are rivals of the enemy's players. The rivals who are easiest to beat come first.</summary>
    public static List<string> Of(World world, Brotherhood own, Brotherhood enemy)
    {
        var computers = own.Computers.ToList();
        var rivals = enemy.People.SelectMany(player => Of(Measure(world, player), computers).Index());
        return [.. rivals.OrderBy(static rival => rival.Index).Select(static rival => rival.Item.Id).Distinct()];
    }

    /// <summary>Adds the rivals that a brotherhood of computer players lacks, until the brotherhood is full.</summary>
    public static void Recruit(World world, Brotherhood own, Brotherhood enemy)
    {
        if (own.People.Any()) return;
        foreach (var player in enemy.People.ToList())
        {
            var worth = Measure(world, player);
            foreach (var share in shares)
                if (!own.IsFull && !own.Players.Any(member => Distance(member, worth, share) < Math.Log(Alike)))
                    own.Welcome([Crowd.Match(world, player, (long)(share * worth))]);
        }
    }

    /// <summary>All his soldiers count, wherever they are. Otherwise, a war that begins while they are away would have enemies with only a few soldiers.</summary>
    private static long Measure(World world, Player player) => Crowd.Measure(world.RealTimeArenas.Worth(player));

    private static double Distance(Player enemy, long worth, double share) => Math.Abs(Math.Log(Math.Max(1, enemy.ArmyWorth) / (share * worth)));
}
