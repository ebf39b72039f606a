namespace Quorvel.Server;

/// <summary>The arena's opponents and battles. No shield protects anybody in the arena, and all that a player can lose there is his rank.</summary>
internal sealed class ArenaServices(World world)
{
    public void Enter(Services services)
    {
        services.ForPlayers("ServiceArenaMatch", (request, reply) => reply.AddField("oppPlayers", world.Arena.Offer(request.Player, others: true)));
        // The server has already fought the battle that the device reports, and stored the result. So the reply contains only the current opponents.
        services.ForPlayers("ServiceUploadArenaBattleFinale", (request, reply) => reply.AddField("oppPlayers", world.Arena.Offer(request.Player)));
        services.ForBattles("arena", (player, other) => other is not null && (world.Arena.HasOffered(player, other) ? true : throw Offers.Refused(player)), battle =>
        {
            if (battle.Stars < 1) return;
            world.Arena.Win(battle.Attacker, battle.Defender.Id);
            battle.Reply.AddField("oppPlayers", world.Arena.Offer(battle.Attacker));
        });
    }
}
