using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Now and then a computer player attacks somebody of his own strength who has no shield.</summary>
internal sealed class Raids(World world)
{
    private const string Kind = "raid";

    public void ComeWhenDue(Player player)
    {
        if (world.Store.Find(Kind, player.Id) is not { } raid)
        {
            Plan(player);
            return;
        }
        var due = raid.Long("next");
        if (due > world.Now) return;
        Plan(player);
        var army = player.ArmyWorth;
        if (player.IsProtected || player.PalaceLevel < 2 || army == 0) return;
        if (world.Players.SomeComputers().Select(world.Players.Of).MinBy(other => Math.Abs(other.ArmyWorth - army)) is not { } raider) return;
        var report = Battlefield.Fight(world, raider, Opponent.Of(world, player), "normal", player.Id, BSONObject.obj);
        player.Honor += report.Long("defenderHonorInc");
        // Whoever comes home reads when he was attacked, not when he looked.
        report.SetField("validTimestamp", due);
        player.Report(report);
    }

    private void Plan(Player player) => world.Store.Keep(Kind, player.Id, Row.Of(("next", world.Now + Random.Shared.NextInt64(8 * Hour, 16 * Hour))));
}
