using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The council's policies, what players give for them, and the points of its missions.</summary>
internal sealed class CouncilServices(World world)
{
    private static readonly BSONObject worth = Tables.Of("gameSettings")["missionControl"];

    public void Enter(Services services)
    {
        services.ForPlayers("ServiceCouncilDonateCiv", (request, reply) => Answer(reply, () => world.Council.Donate(request.Brotherhood(world, president: true), request.Number("count"))));
        services.ForPlayers("ServiceCouncilDonateRespect", (request, reply) => Answer(reply, () => world.Council.Respect(request.Player)));
        services.ForPlayers("ServiceCouncilActivatePolicy", (request, reply) => Answer(reply, () => Activate(request)));
        services.ForPlayers("ServiceUploadMissionPoints", AddPoints);
        services.ForPlayers("ServiceGetMissionRanks", GetMissionRanks);
    }

    private void Answer(BSONObject reply, Action change)
    {
        change();
        reply.AddField("councils", world.Council.Tree);
    }

    /// <summary>Only the president of the leading brotherhood decides.</summary>
    private void Activate(Request request)
    {
        if (world.Council.Current["brotherhoods"][0]?["ubid"].str != request.Brotherhood(world, president: true).Id) throw new Refusal("verificationFailed");
        world.Council.Activate(request.Text("policyID"));
    }

    private void AddPoints(Request request, BSONObject reply)
    {
        var gained = request.Tree("missionPoints");
        // A device that was cut off sends them again.
        if (gained.HasField("syncKey") && !request.Player.IsNew(gained["syncKey"].str)) return;
        var (points, won) = (Worth(request.Player, gained), gained["time"]?.n ?? world.Now);
        if (points == 0) return;
        if (gained.HasField("playerMission")) world.Missions.Add("player", request.Player.Id, points, won);
        if (gained.HasField("brotherhoodMission")) world.Missions.Add("brotherhood", request.Player.Brotherhood, points, won);
        if (gained.HasField("nationMission")) world.Missions.Add("nation", request.Player.Nation, points, won);
    }

    /// <summary>What the tables have for that deed. No more bets are placed at once than the casino offers, and no more is given than a store holds.</summary>
    private static long Worth(Player player, BSONObject award)
    {
        const int MostBets = 10;
        var (deed, kind) = (award["deed"]?.str ?? "", award["kind"]?.str ?? "");
        if (deed is "bet" or "battle") return (worth[deed][kind]?.n ?? 0) * Math.Clamp(award["times"]?.n ?? 0, 0, deed == "bet" ? MostBets : 1);
        if (deed != "donate" || award["resource"] is not { IsObject: true } gift) return 0;
        return gift.keys.Sum(resource => worth[deed][resource]?.n is > 0 and var onePoint ? Math.Clamp(gift[resource].n, 0, player["playerInfo"][resource]?["maxPoints"]?.n ?? 0) / onePoint : 0);
    }

    private void GetMissionRanks(Request request, BSONObject reply) => reply.With(
        ("missionPlayerRank", world.Ranks.OfPlayers(world.Missions.Best("player"))), ("missionBrotherhoodRank", world.Ranks.OfBrotherhoods(world.Missions.Best("brotherhood"))),
        ("missionNationRank", Ranks.OfNations(world.Missions.Best("nation"))));
}
