/*
 * Answers ServiceGetRank with the rankings that Ranks keeps as text.
 */
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Sends the rankings to devices.</summary>
internal sealed class RankServices(World world)
{
    public void Enter(Services services) => services.ForPlayers("ServiceGetRank", GetRanks);

    /// <summary>
    /// Only playerHonorRank depends on who asks; the other four trees are shared by all replies.
    /// </summary>
    private void GetRanks(Request request, BSONObject reply) => reply.With(
        ("playerRank", world.Ranks.Players), ("brotherhoodRank", world.Ranks.Brotherhoods), ("arenaRank", world.Ranks.Arena),
        ("worldDominationRank", world.Ranks.Conquerors), ("playerHonorRank", world.Players.PlaceOf(request.Player)));
}
