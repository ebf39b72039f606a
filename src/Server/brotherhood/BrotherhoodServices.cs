using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Founding, finding and joining a brotherhood, and who may do what in it.</summary>
internal sealed class BrotherhoodServices(World world)
{
    private const int Emblems = 22, LongestDescription = 100;

    public void Enter(Services services)
    {
        services.ForPlayers("ServiceBrotherhoodRegister", Found);
        services.ForPlayers("ServiceBrotherhoodGetList", (request, reply) => reply.AddField("brotherhoodData", Listed(world.Brotherhoods.In(request.Text("nation")))));
        services.ForPlayers("ServiceBrotherhoodSearch", Search);
        services.ForPlayers("ServiceBrotherhoodApply", Apply);
        services.ForPlayers("ServiceBrotherhoodOperation", Operate);
        services.ForPlayers("ServiceBrotherhoodAnnounce", Announce);
    }

    private void Found(Request request, BSONObject reply)
    {
        var player = request.Player;
        // The same request again, after its reply was lost, finds the brotherhood that it founded.
        var brotherhood = world.Brotherhoods.Find(player.Brotherhood) is { } own && own.Name == request.Text("brotherhoodName") ? own
            : world.Brotherhoods.Found(player, request.Text("brotherhoodName"), Emblem(request.Text("brotherhoodIcon")), player.Nation, Description(request.Text("brotherhoodDesc")));
        reply.AddField("brotherhoodData", brotherhood.Whole());
    }

    private void Search(Request request, BSONObject reply)
    {
        var name = request.Text("brotherhoodName");
        reply.AddField("brotherhoodData", Listed(world.Brotherhoods.All().Where(other => other.Name.Contains(name, StringComparison.OrdinalIgnoreCase)).Take(50)));
    }

    private void Apply(Request request, BSONObject reply)
    {
        var player = request.Player;
        var brotherhood = world.Brotherhoods.Find(request.Text("ubid"));
        if (brotherhood is null || player.Brotherhood != "") throw new Refusal("verificationFailed");
        // Computer presidents take everybody.
        if (world.Players.Find(brotherhood.President).IsComputer) Admit(brotherhood, player);
        else
        {
            brotherhood.Tree["applicants"].SetField(player.Id, Row.Of(
                ("applicantNation", player.Nation), ("applicantName", player.Name),
                ("applicantPrestige", player["playerInfo"]["prestige"].n), ("applicantGloryMedals", player.Honor)));
            brotherhood.Keep();
        }
    }

    private void Operate(Request request, BSONObject reply)
    {
        var brotherhood = request.Brotherhood(world);
        var mode = request.Text("mode");
        var own = request.Player.Id;
        var allowed = mode switch
        {
            "accept" or "decline" or "kick" => brotherhood.IsOfficer(own),
            "promote" or "demote" => brotherhood.IsPresident(own),
            "quit" or "wanted" or "borrowUnits" => true,
            _ => false,
        };
        if (!allowed) throw new Refusal("verificationFailed");
        switch (mode)
        {
            case "accept":
                if (brotherhood.Tree["applicants"].HasField(request.Text("applicantID"))) Admit(brotherhood, world.Players.Find(request.Text("applicantID")));
                break;
            case "decline":
                brotherhood.Tree["applicants"].RemoveField(request.Text("applicantID"));
                brotherhood.Keep();
                break;
            case "promote":
                Promote(brotherhood, request.Text("promoteID"));
                break;
            case "demote":
                if (brotherhood.IsPresident(request.Text("demoteID")) || brotherhood.Members[request.Text("demoteID")] is not { } member) throw new Refusal("verificationFailed");
                member.SetField("officer", 0);
                brotherhood.Keep();
                break;
            case "kick":
                Kick(brotherhood, own, request.Text("memberID"));
                break;
            case "quit":
                brotherhood.Leave(request.Player);
                break;
            case "wanted":
                Want(brotherhood, request.Tree("wantedItem"));
                break;
            case "borrowUnits":
                Lend(brotherhood, request);
                break;
        }
    }

    /// <summary>The new member's next heartbeat tells him and brings him all of it.</summary>
    private void Admit(Brotherhood brotherhood, Player player)
    {
        if (player is null) return;
        brotherhood.Join(player);
        player.Tell("ubid", BSONObject.StringObject(brotherhood.Id));
        player.Send(Row.Of(("msgType", "BroJoined")));
    }

    private void Promote(Brotherhood brotherhood, string id)
    {
        brotherhood.Promote(id);
        world.Players.Find(id)?.Send(Row.Of(("msgType", brotherhood.IsPresident(id) ? "PromoteToLeader" : "PromoteToOfficer")));
    }

    /// <summary>Officers can't kick each other.</summary>
    private void Kick(Brotherhood brotherhood, string by, string id)
    {
        if (brotherhood.IsPresident(id) || brotherhood.IsOfficer(id) && !brotherhood.IsPresident(by) || !brotherhood.Members.HasField(id) || world.Players.Find(id) is not { } player) throw new Refusal("verificationFailed");
        brotherhood.Leave(player);
        player.Tell("ubid", BSONObject.StringObject(""));
    }

    /// <summary>A defence report, for the others to take revenge.</summary>
    private static void Want(Brotherhood brotherhood, BSONObject report)
    {
        var wanted = brotherhood.Tree["wantedList"];
        var id = report["urid"]?.str;
        if (string.IsNullOrEmpty(id) || wanted.list.Any(item => item["urid"].str == id)) return;
        wanted.Add(Row.Of(
            ("urid", id), ("attackerName", report["attackerName"]?.str ?? ""), ("defenderName", report["defenderName"]?.str ?? ""),
            ("attackerPlayerInfo", Row.Of(
                ("uuid", report["attackerPlayerInfo"]?["uuid"]?.str ?? ""), ("nation", report["attackerPlayerInfo"]?["nation"]?.str ?? ""))),
            ("validTimestamp", report["validTimestamp"]?.n ?? 0), ("broRevenged", false), ("revenger", "")));
        brotherhood.Keep();
    }

    private void Lend(Brotherhood brotherhood, Request request)
    {
        var (amount, places) = (request.Number("amount"), request.Number("borrowPopulation"));
        var unit = brotherhood.Tree["units"][request.Text("unitType")];
        if (amount <= 0 || places < 0 || unit is null || unit["own"].n < amount) throw new Refusal("verificationFailed");
        unit.SetField("own", unit["own"].n - amount);
        var barrack = brotherhood.Tree["barrack"];
        barrack.SetField("currentPopulation", Math.Max(0, barrack["currentPopulation"].n - places));
        brotherhood.Tree["borrowHistory"].Add(Row.Of(
            ("username", request.Player.Name), ("unitType", request.Text("unitType")), ("amount", amount), ("ts", world.Now)));
        brotherhood.Keep();
    }

    private void Announce(Request request, BSONObject reply)
    {
        var brotherhood = request.Brotherhood(world, president: true);
        brotherhood.Tree.SetField("brotherhoodDesc", Description(request.Text("announcement")));
        brotherhood.Keep();
    }

    private static string Emblem(string name) =>
        Enumerable.Range(1, Emblems).Any(number => name == $"bro{number}") ? name : throw new Refusal("verificationFailed");

    private static string Description(string text) => text.Length <= LongestDescription ? text : throw new Refusal("verificationFailed");

    private static BSONObject Listed(IEnumerable<Brotherhood> brotherhoods)
    {
        var list = BSONObject.arr;
        foreach (var brotherhood in brotherhoods)
        {
            var entry = BSONObject.obj;
            foreach (var field in new[] { "ubid", "brotherhoodName", "brotherhoodNation", "brotherhoodIcon", "president", "gloryMedals", "currentMember", "maxMember" })
                entry.AddField(field, brotherhood.Tree[field]);
            list.Add(entry);
        }
        return list;
    }
}
