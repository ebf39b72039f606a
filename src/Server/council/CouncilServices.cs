using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Handles requests about the council: its policies, the donations and tributes that it gets, and the points of its missions.</summary>
internal sealed class CouncilServices(World world)
{
    private static readonly BSONObject worth = Tables.Of("gameSettings").Must("missionControl");

    public void Enter(Services services)
    {
        services.ForPlayers("ServiceCouncilDonateCiv", (request, reply) => Answer(reply, () => world.Council.Donate(request.Brotherhood(world, president: true), request.Number("count"))));
        services.ForPlayers("ServiceCouncilDonateRespect", (request, reply) => Answer(reply, () => PayRespect(request)));
        services.ForPlayers("ServiceCouncilActivatePolicy", (request, reply) => Answer(reply, () => Activate(request)));
        services.ForPlayers("ServiceUploadMissionPoints", AddPoints);
        services.ForPlayers("ServiceGetMissionRanks", GetMissionRanks);
    }

    private void Answer(BSONObject reply, Action change)
    {
        change();
        reply.AddField("councils", world.Council.Tree);
    }

    /// <summary>
    /// Counts a tribute to the council, unless the player's last one is too recent. In that case, a request with an <see cref="Request.Order"/> is refused, so
    /// that the player gets his money back.
    /// </summary>
    private void PayRespect(Request request)
    {
        if (!world.Council.Respect(request.Player, request.Order?["at"]?.n ?? world.Now) && request.Order is not null) throw new Refusal("verificationFailed");
    }

    /// <summary>Enacts a policy. Only the president of the leading brotherhood may do this.</summary>
    private void Activate(Request request)
    {
        if (world.Council.Current.Must("brotherhoods")[0]?.Text("ubid") != request.Brotherhood(world, president: true).Id) throw new Refusal("verificationFailed");
        world.Council.Activate(request.Text("policyID"));
    }

    private void AddPoints(Request request, BSONObject reply)
    {
        var gained = request.Tree("missionPoints");
        // A device that was cut off sends the same points again.
        if (gained.HasField("syncKey") && !request.IsNew(gained.Text("syncKey"))) return;
        var (player, deed, won) = (request.Player, gained.Text("deed"), gained["time"]?.n ?? world.Now);
        // Gifts to the brotherhood aren't among these deeds: the server adds their points when the gifts arrive.
        if (deed is not ("bet" or "battle") || worth.Must(deed)[gained.Text("kind")] is not { } points) return;
        var missions = Array.FindAll(Missions.Kinds, kind => gained.HasField(kind + "Mission") && world.Missions.Run(kind, won) is not null);
        if (missions.Length == 0) return;
        var counted = player.Claim(gained.Text("kind"), gained.Long("times"), missions);
        foreach (var (kind, times) in missions.Zip(counted))
            world.Missions.Add(kind, kind switch { "player" => player.Id, "nation" => player.Nation, _ => player.Brotherhood }, times * points.n, won);
    }

    private void GetMissionRanks(Request request, BSONObject reply) => reply.With(
        ("missionPlayerRank", world.Ranks.OfPlayers(world.Missions.Best("player"))), ("missionBrotherhoodRank", world.Ranks.OfBrotherhoods(world.Missions.Best("brotherhood"))),
        ("missionNationRank", Ranks.OfNations(world.Missions.Best("nation"))));
}
