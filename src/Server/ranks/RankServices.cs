using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The lists of the best, best first.</summary>
internal sealed class RankServices(World world)
{
    private const int Shown = 100;

    public void Enter(Services services) => services.ForPlayers("ServiceGetRank", GetRanks);

    private void GetRanks(Request request, BSONObject reply)
    {
        reply.AddField("playerRank", Ranked(world.Players.Best(Shown), player => RankEntry.Of(world, player).With(("gloryMedals", player.Honor))));
        reply.AddField("brotherhoodRank", Ranked(
            world.Brotherhoods.All(),
            brotherhood => RankEntry.Of(brotherhood).With(("gloryMedals", brotherhood.Tree["gloryMedals"].n))));
        reply.AddField("arenaRank", Ranked(world.Arena.Order.Select(world.Players.Find).Where(player => player is not null), player => RankEntry.Of(world, player)));
        reply.AddField("worldDominationRank", world.Cities.BrotherhoodRank());
        reply.AddField("playerHonorRank", world.Players.PlaceOf(request.Player));
    }

    private static BSONObject Ranked<T>(IEnumerable<T> best, Func<T, BSONObject> entry)
    {
        var list = BSONObject.arr;
        foreach (var one in best.Take(Shown)) list.Add(entry(one).With(("rank", list.list.Count + 1)));
        return list;
    }
}
