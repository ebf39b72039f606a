namespace Quorvel.Server;

/// <summary>The expedition's opponents.</summary>
internal sealed class ExpeditionServices(World world)
{
    public void Enter(Services services) =>
        services.ForPlayers("ServiceGetExpeditionMatch", (request, reply) => reply.AddField("oppPlayers", Expedition.Offer(world, request.Player)));
}
