/*
 * Registers the handler through which a player gets the opponents that Expedition.Offer has kept
 * or newly drawn.
 */
namespace Quorvel.Server;

/// <summary>Answers requests for an expedition's opponents.</summary>
internal sealed class ExpeditionServices(World world)
{
    public void Enter(Services services) =>
        services.ForPlayers("ServiceGetExpeditionMatch", (request, reply) => reply.AddField("oppPlayers", Expedition.Offer(world, request.Player)));
}
