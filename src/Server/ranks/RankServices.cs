using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The lists of the best, best first.</summary>
internal sealed class RankServices(World world)
{
    private const int Shown = 100;

    public void Enter(Services services)
    {
        services.ForPlayers("ServiceGetRank", GetRanks);
        services.ForPlayers("ServiceGetMissionRanks", GetMissionRanks);
    }

    private void GetRanks(Request request, BSONObject reply)
    {
        reply.AddField("playerRank", Ranked(world.Players.Best(Shown), player => Known(player).With(("gloryMedals", player.Honor))));
        reply.AddField("brotherhoodRank", Ranked(
            world.Brotherhoods.All().OrderByDescending(brotherhood => brotherhood.Tree["gloryMedals"].n),
            brotherhood => Known(brotherhood).With(("gloryMedals", brotherhood.Tree["gloryMedals"].n))));
        reply.AddField("arenaRank", Ranked(world.Arena.Order.Select(world.Players.Find).Where(player => player is not null), Known));
        reply.AddField("worldDominationRank", world.Cities.BrotherhoodRank());
        reply.AddField("playerHonorRank", world.Players.PlaceOf(request.Player));
    }

    private void GetMissionRanks(Request request, BSONObject reply)
    {
        reply.AddField("missionPlayerRank", Scored("player", id => Known(world.Players.Find(id))));
        reply.AddField("missionBrotherhoodRank", Scored("brotherhood", id => Known(world.Brotherhoods.Find(id))));
        reply.AddField("missionNationRank", Scored("nation", id => Row.Of(("nation", id))));
    }

    private BSONObject Scored(string kind, Func<string, BSONObject> known)
    {
        var list = BSONObject.arr;
        foreach (var (id, points) in world.Missions.Best(kind)) list.Add(known(id).With(("score", points)));
        return list;
    }

    private static BSONObject Ranked<T>(IEnumerable<T> best, Func<T, BSONObject> entry)
    {
        var list = BSONObject.arr;
        foreach (var one in best.Take(Shown)) list.Add(entry(one).With(("rank", list.list.Count + 1)));
        return list;
    }

    private BSONObject Known(Player player)
    {
        var entry = Row.Of(("nation", player.Nation), ("username", player.Name));
        return world.Brotherhoods.Badge(player.Brotherhood) is { } badge ? entry.With(("brotherhood", badge)) : entry;
    }

    private static BSONObject Known(Brotherhood brotherhood) => Row.Of(
        ("brotherhoodNation", brotherhood.Tree["brotherhoodNation"].str), ("brotherhoodIcon", brotherhood.Tree["brotherhoodIcon"].str),
        ("brotherhoodName", brotherhood.Name));
}
