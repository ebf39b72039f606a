using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// Now and then a computer player attacks somebody of his own strength who has no shield. A newcomer sees such an attack in his first hour: the first computer
/// player whom he attacks strikes back, with so few soldiers that the newcomer's city holds. That gives the newcomer a reason for revenge. Members of the
/// player's own brotherhood never attack him.
/// </summary>
internal sealed class Raids(World world)
{
    private const string Kind = "raid", Avenger = "avenger";

    /// <summary>The newcomer's army at home is this many times stronger than the army that strikes back.</summary>
    private const int Stronger = 3;

    public void ComeWhenDue(Player player)
    {
        if (world.Store.Find(Kind, player.Id) is not { } raid)
        {
            Plan(player, Usual);
            return;
        }
        var due = raid.Long("next");
        if (due > world.Now) return;
        var (avenger, army) = (world.Players.Find(raid.Text(Avenger)), player.ArmyWorth);
        var isOpen = !player.IsProtected && player.PalaceLevel >= 2 && army > 0;
        // A computer player who wants to strike back waits until the newcomer has soldiers at home and no shield.
        if (avenger is null || isOpen) Plan(player, Usual);
        else Plan(player, 5 * Minute, avenger.Id);
        if (!isOpen || (avenger ?? Alike(player, army)) is not { } raider || raider.IsInBrotherhoodOf(player)) return;
        var report = Battlefield.Fight(world, raider, Opponent.Of(world, player), "normal", player.Id, BSONObject.obj, avenger is null ? null : Few(avenger, army / Stronger));
        player.Honor += report.Long("defenderHonorInc");
        // If the player was away, the report shows the time of the attack, not the time of his return.
        report.SetField("validTimestamp", due);
        player.Report(report);
    }

    /// <summary>Plans a counterattack if a newcomer has attacked a computer player, and nobody has attacked the newcomer yet.</summary>
    public void Provoke(Player player, Player other)
    {
        if (player.IsNewCity && !player.WasAttacked && other.IsComputer && world.Store.Find(Kind, player.Id).Text(Avenger) == "")
            Plan(player, Random.Shared.NextInt64(10 * Minute, 20 * Minute), other.Id);
    }

    private static long Usual => Random.Shared.NextInt64(8 * Hour, 16 * Hour);

    private void Plan(Player player, long pause, string avenger = "") => world.Store.Keep(Kind, player.Id, Row.Of(("next", world.Now + pause), (Avenger, avenger)));

    private Player? Alike(Player player, long army) =>
        world.Players.SomeComputers().Select(world.Players.Of).OrderBy(other => Math.Abs(other.ArmyWorth - army)).FirstOrDefault(other => !other.IsInBrotherhoodOf(player));

    private static BSONObject Few(Player raider, long worth) =>
        Troops.Counted(Troops.Whole(raider["units"]), Corps.Of(raider["units"]).Part(Math.Min(1, (double)worth / Math.Max(1, raider.ArmyWorth))));
}
