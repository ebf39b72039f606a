/*
 * Answers the requests with which players found, list, search for, join and run brotherhoods.
 * Enter connects service names to handlers, and each handler reads the request, checks what the
 * player may do, and then changes the brotherhood through world.Brotherhoods or its own methods.
 * Operate is the shared door for actions inside a brotherhood: it checks the rank for the
 * requested mode before it passes the work on. A failed check throws a Refusal, while a repeated
 * founding or wanted request ends without doing its work twice.
 */
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Founding, finding and joining a brotherhood, and who may do what in it.</summary>
internal sealed class BrotherhoodServices(World world, BrotherhoodGiftServices gifts)
{
    /// <summary>
    /// Taken from the announcement dialog, so that the device and the server keep to the same
    /// limit.
    /// </summary>
    private const int LongestDescription = CtlBroAnnounceUI.LongestText;

    /// <summary>
    /// The only facts about an attacker that Want copies from a report into the wanted list.
    /// </summary>
    private static readonly string[] Shown = ["uuid", "nation", "brotherhoodName", "brotherhoodIcon"];

    public void Enter(Services services)
    {
        services.ForPlayers("ServiceBrotherhoodRegister", Found);
        services.Again("ServiceBrotherhoodRegister", ShowOwn);
        services.ForPlayers("ServiceBrotherhoodGetList", (request, reply) => reply.AddField("brotherhoodData", Listed(request.Player, world.Brotherhoods.In(request.Text("nation")))));
        services.ForPlayers("ServiceBrotherhoodSearch", Search);
        services.ForPlayers("ServiceBrotherhoodApply", Apply);
        services.ForPlayers("ServiceBrotherhoodOperation", Operate);
        services.ForPlayers("ServiceBrotherhoodAnnounce", Announce);
    }

    private void Found(Request request, BSONObject reply)
    {
        var player = request.Player;
        // If the reply was lost, the same request comes again, and the brotherhood exists already.
        if (world.Brotherhoods.Find(player.Brotherhood)?.Name != request.Text("brotherhoodName"))
        {
            // Founding and applying ask the same HasTimeToApply, here before anything is founded
            // or charged.
            if (!player.HasTimeToApply()) throw Refusal.To(player, "more brotherhoods than he could found");
            var price = Row.Of(("resource", Row.Of(("material", GameSettings.All.Must("brotherhoodPirce").n))));
            request.Expect(price);
            world.Brotherhoods.Found(player, request.Text("brotherhoodName"), Emblem(request.Text("brotherhoodIcon")), player.Nation, Description(request.Text("brotherhoodDesc")));
            // This charge comes after the founding, so a refused emblem or description never
            // reaches it. It is made only for a request without an order whose syncKey is new to
            // the player.
            if (request.Order is null && player.IsNew(request.Text("syncKey"))) player.Charge(request.Text("syncKey"), price);
        }
        ShowOwn(request, reply);
    }

    /// <summary>
    /// For a player without a brotherhood, the reply simply gets no brotherhoodData.
    /// </summary>
    private void ShowOwn(Request request, BSONObject reply)
    {
        if (world.Brotherhoods.Find(request.Player.Brotherhood) is { } own) reply.AddField("brotherhoodData", own.Whole());
    }

    private void Search(Request request, BSONObject reply)
    {
        var name = request.Text("brotherhoodName");
        reply.AddField("brotherhoodData", Listed(request.Player, world.Brotherhoods.Named(name)));
    }

    private void Apply(Request request, BSONObject reply)
    {
        var player = request.Player;
        var brotherhood = world.Brotherhoods.Find(request.Text("ubid"));
        if (brotherhood is null || brotherhood.IsFull || player.Brotherhood != "") throw new Refusal("verificationFailed");
        if (!player.HasTimeToApply()) throw Refusal.To(player, "more applications than he could write");
        world.Brotherhoods.Apply(player, brotherhood);
        // The check above let only players without a brotherhood through, so if he has one now,
        // applying has made him a member at once.
        if (player.Brotherhood != "") reply.AddField("joined", true);
    }

    private void Operate(Request request, BSONObject reply)
    {
        var brotherhood = request.Brotherhood(world);
        var mode = request.Text("mode");
        var own = request.Player.Id;
        // An unknown mode is refused here, which is why the switch below needs no default. A new
        // mode must be entered in both: if it's only here, it is allowed but does nothing, and if
        // it's only below, it is refused.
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
                if (!world.Brotherhoods.Accept(brotherhood, request.Text("applicantID"))) reply.AddField("joinedOther", true);
                break;
            case "decline":
                Decline(brotherhood, request.Text("applicantID"));
                break;
            case "promote":
                brotherhood.Promote(request.Text("promoteID"));
                break;
            case "demote":
                brotherhood.Demote(request.Text("demoteID"));
                break;
            case "kick":
                Kick(brotherhood, own, request.Text("memberID"));
                break;
            case "quit":
                brotherhood.Leave(request.Player);
                break;
            case "wanted":
                Want(brotherhood, request.Player, request.Tree("wantedItem").Text("urid"));
                break;
            case "borrowUnits":
                gifts.Lend(brotherhood, request);
                reply.AddField("brotherhood", brotherhood.Sent);
                break;
        }
    }

    /// <summary>Removes a member. Officers can't kick each other.</summary>
    private void Kick(Brotherhood brotherhood, string by, string id)
    {
        // A president can remove anyone but himself, officers included. Anyone else can remove
        // only members who aren't officers, so an officer can't remove himself this way and has to
        // use "quit".
        var mayKick = brotherhood.IsPresident(by) ? !brotherhood.IsPresident(id) : !brotherhood.IsOfficer(id);
        if (!mayKick || !brotherhood.Members.HasField(id) || world.Players.Find(id) is not { } player) throw new Refusal("verificationFailed");
        brotherhood.Leave(player);
        // A computer player who was kicked doesn't apply again.
        if (player.IsComputer) world.Brotherhoods.Remember(player, brotherhood);
        else Tell(player, brotherhood, "BroLeft", "You are no longer a member.");
    }

    /// <summary>
    /// An application is noted twice, with the player and with the brotherhood. For a human player
    /// who has really applied, this sends the message and clears his side. The brotherhood's side
    /// is cleared for computer players, too.
    /// </summary>
    private void Decline(Brotherhood brotherhood, string applicant)
    {
        if (world.Players.Find(applicant) is { IsComputer: false } player && Brotherhoods.HasApplied(player, brotherhood))
        {
            Tell(player, brotherhood, "BroDeclined", "Your application was declined.");
            player["interact"].Must(Brotherhoods.Applied).RemoveField(brotherhood.Id);
            player.Keep("interact");
        }
        world.Brotherhoods.Decline(brotherhood, applicant);
    }

    /// <param name="content">What games show that don't know this type of message.</param>
    private static void Tell(Player player, Brotherhood brotherhood, string type, string content) =>
        player.Send(Row.Of(("msgType", type), ("ubid", brotherhood.Id), ("brotherhood", brotherhood.Name), ("title", brotherhood.Name), ("content", content)));

    /// <summary>
    /// Puts a player's attacker on the wanted list. The attacker's name comes from the server's own report of the attack. Each raid is listed only once, even if
    /// the player joins another brotherhood. Otherwise, its members could earn coins with it again and again.
    /// </summary>
    private void Want(Brotherhood brotherhood, Player player, string id)
    {
        // The report must say false explicitly. If the field is missing or already true, nothing
        // is listed, and the player gets no refusal.
        if (player.Attacked(id) is not { } report || report["broRevengeRequested"] is not { b: false }) return;
        // Marked before the list is searched, so that a raid found there is marked as well and
        // stops at the check above next time.
        player.KeepAttacked(report.Set(("broRevengeRequested", true)));
        // An older version of the server has listed raids without noting it in their reports.
        if (brotherhood.Tree.Must("wantedList").list.Any(entry => entry.Text("urid") == id)) return;
        var attacker = report.Must("attackerPlayerInfo");
        var face = Row.Each(attacker.keys.Where(Shown.Contains), name => attacker[name]);
        // A report without a timestamp counts as a raid that happened now.
        brotherhood.Want(id, report.Text("attackerName"), face, player, report["validTimestamp"]?.n ?? world.Now);
        brotherhood.Keep();
    }

    /// <summary>
    /// Replaces the same description that was given at the founding. A text that is too long throws
    /// before the record is touched.
    /// </summary>
    private void Announce(Request request, BSONObject reply)
    {
        var brotherhood = request.Brotherhood(world, president: true);
        brotherhood.Tree.SetField("brotherhoodDesc", Description(request.Text("announcement")));
        brotherhood.Keep();
    }

    /// <summary>
    /// The name must match exactly: "bro1" passes, but "bro01" and "Bro1" are refused.
    /// </summary>
    private static string Emblem(string name) =>
        Enumerable.Range(1, CtlBroCreateUI.Emblems).Any(number => name == $"bro{number}") ? name : throw new Refusal("verificationFailed");

    /// <summary>
    /// The length is measured after the text has been put on one line. A longer text is refused,
    /// not cut.
    /// </summary>
    private static string Description(string text) => TypedText.OnOneLine(text) is { Length: <= LongestDescription } line ? line : throw new Refusal("verificationFailed");

    /// <summary>
    /// Keeps the order in which the brotherhoods come, and gives an empty array if there are none.
    /// </summary>
    private static BSONObject Listed(Player player, IEnumerable<Brotherhood> brotherhoods)
    {
        var list = BSONObject.arr;
        foreach (var brotherhood in brotherhoods)
        {
            var entry = BSONObject.obj;
            // Strangers get these lists, so only the named fields are copied, not the funds or the
            // applicants.
            foreach (var field in new[] { "ubid", "brotherhoodName", "brotherhoodNation", "brotherhoodIcon", "president", "gloryMedals", "currentMember", "maxMember" })
                entry.AddField(field, brotherhood.Tree[field]);
            // Tells the asking player whether he is among the applicants, as 1 or 0, without
            // showing him the others.
            list.Add(entry.With(("applied", brotherhood.Tree.Must("applicants").HasField(player.Id) ? 1 : 0)));
        }
        return list;
    }
}
