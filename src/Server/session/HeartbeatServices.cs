using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The regular exchange that keeps the player's database on the server the same as the one on his device.</summary>
internal sealed class HeartbeatServices(World world, Invitations invitations, Translations translations)
{
    internal const string Beat = "ServiceHeartbeat";

    public void Enter(Services services)
    {
        services.ForDevices(Beat, Heartbeat);
        services.ForPlayers("ServiceConfirmMessage", Confirm);
    }

    private void Heartbeat(Request request, BSONObject reply)
    {
        var player = request.Player;
        var data = request.Tree("playerData");
        var (isNewSession, opens) = (player.Session != request.Session.Id, request.Body.HasField("heartbeatInitSession"));
        if (opens)
        {
            if (data["lastServerTime"] is { } seen && seen.n < player["playerInfo"].Long("lastServerTime") || PlayerDatabase.IsReplaced(world, request, data))
            {
                Resync(reply);
                return;
            }
            if (PlayerDatabase.IsLesserCopy(player, data))
            {
                // One letter is enough, however often a changed game tries it.
                player.Withdraw("LesserCopy");
                player.Send(Row.Of(("msgType", "LesserCopy"), ("title", "An older copy of your city"),
                    ("content", "On one of your computers, this city had less experience than on the server. The server's city has replaced it there.")));
                Resync(reply);
                return;
            }
            player.Session = request.Session.Id;
            player.ForgetSeen();
            if (player.TablesSentTo == request.Session.Id + world.TablesSum) player.TablesSum = world.TablesSum;
            if (player.TablesSum != world.TablesSum)
            {
                Upload.Store(player, data);
                Resync(reply);
                return;
            }
        }
        else if (player.Session == "")
        {
            Resync(reply);
            return;
        }
        else if (player.Session != request.Session.Id) throw new Refusal("multiLogin");

        if (request.IsNumbered) Answer();
        else player.Once(request.Body, reply, Answer);
        if (reply["playerUpdate"] is { } update) player.AddLatest(update);

        void Answer()
        {
            Upload.Store(player, data);
            // If the last session ended before the player's device had applied a battle's losses and loot, the device must log in again to get the report.
            if (isNewSession && player.HasOpenBattles)
            {
                Resync(reply);
                return;
            }
            if (!request.TimeStands) LetTimePass(request, opens);
            Fill(request, reply);
        }
    }

    /// <summary>Catches up on what happens by itself in the world and to the player. No timer does this while nobody plays.</summary>
    private void LetTimePass(Request request, bool opens)
    {
        var player = request.Player;
        request.TimeStands = true;
        world.Council.Advance();
        world.Brotherhoods.RecountStars();
        if (world.Brotherhoods.Find(player.Brotherhood) is { } own)
        {
            own.NoteHonor(player);
            world.Wars.Advance(own);
            world.BrotherhoodLife.Advance(own);
        }
        world.Cities.Advance();
        player.CallOffWhenDue();
        world.Raids.ComeWhenDue(player);
        world.Arena.PassWhenDue(player, returns: opens);
        world.RealTimeArenas.Visit(player, returns: opens);
        if (!opens)
        {
            // Gifts have to wait for the second heartbeat: a city that lacks the fields for them gets these only when it opens on the device.
            world.Gifts.ComeWhenDue(player);
            world.CopyWhenDue();
        }
        Crowd.GrowWhenDue(world);
        player.NoteVisit();
        world.Sessions.ForgetWhenDue();
        world.Newcomers.ForgetWhenDue();
        invitations.ThankWhenDue(player);
        request.TimeStands = false;
    }

    /// <summary>Makes the client log in again, which brings it the player's whole database and the current tables.</summary>
    private static void Resync(BSONObject reply)
    {
        reply.RemoveField("request");
        reply.AddField("needResync", 1);
    }

    private void Fill(Request request, BSONObject reply)
    {
        var player = request.Player;
        var update = Row.Of(
            ("battles", Battles(player)), ("newBattles", player.TellReports(again: request.Body.HasField("heartbeatInitSession"), isTrusted: !request.Tree("playerData").HasField("syncKeys"))),
            ("newFriendRequest", false), ("newFriendGift", false));
        var news = player.Take("news");
        foreach (var field in news.keys) update.AddField(field, news[field]);
        translations.Return(player, request.Tree("playerData"), update);
        reply.AddField("playerUpdate", update);
        UpdateBrotherhood(player, update, reply, known: request.Tree("playerData")["localUBID"]?.str);
        if (player.Sees("council", world.Council.Tree.Long("version"))) reply.AddField("councilUpdate", world.Council.Tree);

        var settings = Tables.Of("gameSettings");
        if (request.Number("gameSettingsVersion") < settings.Must("version").n) reply.AddField("newGameSettings", settings);
        else if (request.Tree("playerData")["worldWarVersion"] is { } version && version.n < settings.Must("worldWarSettings").Must("worldWarVersion").n)
            update.AddField("newWorldWarSettings", settings["worldWarSettings"]);
    }

    /// <param name="known">
    /// The player's brotherhood according to his device; null if the device doesn't say. If it is wrong, the reply names the right one, or "" if he has none.
    /// </param>
    private void UpdateBrotherhood(Player player, BSONObject update, BSONObject reply, string? known)
    {
        var own = world.Brotherhoods.Find(player.Brotherhood);
        var isNew = known is not null && known != player.Brotherhood;
        if (isNew) update.AddField("ubid", player.Brotherhood);
        if (own is null) return;
        var changed = player.Sees(own.Id, own.Tree.Long("version"));
        if (isNew) reply.AddField("newBrotherhoodData", own.Whole());
        else if (changed) reply.AddField("brotherhoodUpdate", Row.Of(("request", "success"), ("brotherhood", own.Sent)));
    }

    /// <summary>The fields of "battles" that only the server changes. Each reply needs all of them: the client deletes those that are missing.</summary>
    private BSONObject Battles(Player player)
    {
        var battles = player["battles"];
        var palace = Tables.Of("Buildings")["Palace"]?["lv" + Math.Max(0, player["buildings"].Long("palaceLv"))];
        // Most heartbeats change nothing in this record, so it isn't stored each time.
        var (isOver, attacks) = (battles.Flag("protected") && battles.Long("protectUntil") <= world.Now, palace?["maxAtkTimes"]?.n ?? battles["maxAtkTimes"]?.n);
        if (isOver || attacks != battles["maxAtkTimes"]?.n)
        {
            if (isOver) battles.SetField("protected", false);
            if (attacks is { } number) battles.SetField("maxAtkTimes", number);
            player.Keep("battles");
        }

        var sent = BSONObject.obj;
        foreach (var field in new[] { "gloryMedals", "maxAtkTimes", "expeditionCount", "wonCount", "protected", "protectUntil", "shieldNextAvaiable" })
            sent.AddField(field, battles[field]);
        return sent;
    }

    private static void Confirm(Request request, BSONObject reply)
    {
        foreach (var message in request.Tree("confirmedMessages").list) request.Player.Confirm(message.Text());
    }
}
