/*
 * Answers the device's regular upload: it stores the data, then replies with what the server has
 * for the player, such as battles, messages and news. A heartbeat that opens a session binds the
 * player to it, and the following ones must come from that same session. The checksum of the last
 * upload is kept with its reply, so that a repeated request gets the kept reply and isn't
 * processed twice. Messages are confirmed by a call of their own.
 */
using System.Security.Cryptography;
using System.Text;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The regular exchange that keeps the player's database here like the one on his device.</summary>
internal sealed class HeartbeatServices
{
    private const string Last = "heartbeat";

    private readonly World world;

    public HeartbeatServices(World world, Services services)
    {
        this.world = world;
        services.ForPlayers("ServiceHeartbeat", Heartbeat);
        services.ForPlayers("ServiceConfirmMessage", Confirm);
    }

    private void Heartbeat(Request request, BSONObject reply)
    {
        var player = request.Player;
        var data = request.Tree("playerData");
        if (request.Body.HasField("heartbeatInitSession"))
        {
            // A device whose data is older than the player's record is told to load it anew. This
            // returns before the session is taken over and before the upload is stored, so the old
            // data replaces nothing.
            if (data["lastServerTime"] is { } seen && seen.n < player["playerInfo"]["lastServerTime"].n)
            {
                reply.RemoveField("request");
                reply.AddField("needResync", 1);
                return;
            }
            // The session that starts last wins. Heartbeats from the one before it are then
            // refused with multiLogin.
            player.Session = request.Session.Id;
        }
        else if (player.Session != request.Session.Id) throw new Refusal("multiLogin");

        // The sum covers the whole body, so a request with any other content counts as a new
        // heartbeat.
        var sum = Convert.ToBase64String(SHA256.HashData(Encoding.UTF8.GetBytes(request.Body.Print())));
        if (player[Last] is { } last && last["sum"].str == sum)
        {
            Repeat(last["reply"], reply);
            return;
        }
        // The upload is stored before the reply is filled, because Fill reads the player's palace
        // level and battles.
        Upload.Store(player, data);
        Fill(request, reply);
        // Kept only once the reply is complete. Each new heartbeat replaces the entry, so only the
        // latest one can be repeated.
        player.Replace(Last, new BSONObject(kept =>
        {
            kept.AddField("sum", sum);
            kept.AddField("reply", reply.Copy());
        }));
    }

    /// <summary>The very same heartbeat comes again when its reply was lost, and with it what goes only once.</summary>
    private void Repeat(BSONObject last, BSONObject reply)
    {
        foreach (var field in last.keys) reply.SetField(field, last[field]);
        // The time is the one thing renewed, since the kept reply holds that of the first answer.
        reply["playerUpdate"].SetField("serverTime", world.Now);
    }

    private void Fill(Request request, BSONObject reply)
    {
        var player = request.Player;
        var update = new BSONObject(TreeNode.Type.OBJECT);
        update.AddField("serverTime", world.Now);
        update.AddField("battles", Battles(player));
        update.AddField("newBattles", NewBattles(player));
        update.AddField("newFriendRequest", false);
        update.AddField("newFriendGift", false);
        var messages = player.Messages();
        update.AddField("newMsg", messages.Count > 0);
        if (messages.Count > 0) update.AddField("messages", messages);
        var news = player.Take("news", TreeNode.Type.OBJECT);
        foreach (var field in news.keys) update.AddField(field, news[field]);
        reply.AddField("playerUpdate", update);

        var settings = Tables.Of("gameSettings");
        // The full settings include worldWarSettings, so those go alone only when the device's
        // gameSettingsVersion is current. A missing gameSettingsVersion counts as 0, while a
        // missing worldWarVersion brings nothing.
        if (request.Number("gameSettingsVersion") < settings["version"].n) reply.AddField("newGameSettings", settings);
        else if (request.Tree("playerData")["worldWarVersion"] is { } version && version.n < settings["worldWarSettings"]["worldWarVersion"].n)
            update.AddField("newWorldWarSettings", settings["worldWarSettings"]);
    }

    /// <summary>The fields that only the server changes; the client keeps his own ones and loses all others.</summary>
    private BSONObject Battles(Player player)
    {
        var battles = player["battles"];
        // A missing or negative palace level counts as 0. If the table has no row for the level,
        // maxAtkTimes stays as it was.
        var palace = Tables.Of("Buildings")["Palace"]?["lv" + Math.Max(0, player["buildings"]["palaceLv"]?.n ?? 0)];
        if (battles["protected"].b && battles["protectUntil"].n <= world.Now) battles.SetField("protected", false);
        if (palace) battles.SetField("maxAtkTimes", palace["maxAtkTimes"].n);
        player.Keep("battles");

        var sent = new BSONObject(TreeNode.Type.OBJECT);
        // A further field that the server changes has to be listed here, or the device won't
        // receive it.
        foreach (var field in new[] { "gloryMedals", "maxAtkTimes", "expeditionCount", "wonCount", "protected", "protectUntil", "shieldNextAvaiable" })
            sent.AddField(field, battles[field]);
        return sent;
    }

    /// <summary>The device takes the losses off; a later log-in finds the reports filed.</summary>
    private static BSONObject NewBattles(Player player)
    {
        var reports = player.Take("reports", TreeNode.Type.ARRAY);
        foreach (var report in reports.list)
        {
            // The mark goes on a copy, so that the device still gets the report without it.
            var filed = report.Copy();
            filed.SetField("handled", true);
            player["battles"]["defenseReports"].Add(filed);
        }
        return reports;
    }

    private static void Confirm(Request request, BSONObject reply)
    {
        // Without the field, Tree gives an empty tree and nothing is confirmed.
        foreach (var message in request.Tree("confirmedMessages").list) request.Player.Confirm(message.str);
    }
}
