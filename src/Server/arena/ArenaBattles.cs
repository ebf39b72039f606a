namespace Quorvel.Server;

/// <summary>Nobody is safe in the arena, and nobody loses more there than his place.</summary>
internal static class ArenaBattles
{
    public static void Enter(Services services, World world) => services.ForBattles("arena", (_, other) => other is not null, battle =>
    {
        if (battle.Stars < 1) return;
        world.Arena.Win(battle.Attacker, battle.Defender.Id);
        battle.Reply.AddField("oppPlayers", world.Arena.Offer(battle.Attacker));
    });
}
