namespace Quorvel.Server;

/// <summary>The arena's opponents, and its battles: nobody is safe in the arena, and nobody loses more there than his place.</summary>
internal sealed class ArenaServices(World world)
{
    public void Enter(Services services)
    {
        services.ForPlayers("ServiceArenaMatch", (request, reply) => reply.AddField("oppPlayers", world.Arena.Offer(request.Player, others: true)));
        // The battles are fought and booked here: a device that reports one only gets the list.
        services.ForPlayers("ServiceUploadArenaBattleFinale", (request, reply) => reply.AddField("oppPlayers", world.Arena.Offer(request.Player)));
        services.ForBattles("arena", (player, other) => other is not null && (world.Arena.HasOffered(player, other) ? true : throw Offers.Refused(player)), battle =>
        {
            if (battle.Stars < 1) return;
            world.Arena.Win(battle.Attacker, battle.Defender.Id);
            battle.Reply.AddField("oppPlayers", world.Arena.Offer(battle.Attacker));
        });
    }
}
