namespace Quorvel.Client;

/// <summary>
/// A line that has cost gems stands in the player's record until the server has published it. What fell with the link, or with the game, is sent again
/// when the history that follows lacks it.
/// </summary>
public partial class ActiveX
{
    private const string PaidLines = "paidLines";

    /// <summary>Our clock may be ahead of the server's by so much.</summary>
    private const long Ahead = 5_000;

    /// <summary>After a day nobody waits for an answer any more.</summary>
    private const long Longest = 86_400_000;

    /// <summary>Those that this connection carries.</summary>
    private readonly HashSet<string> sentPaidLines = [];

    public virtual void addPaidMsg(BSONObject msg)
    {
        var (player, key) = (i.d.db["playerInfo"], Guid.NewGuid().ToString("N"));
        if (!player.HasField(PaidLines)) player.SetField(PaidLines, XSONObject.obj);
        player[PaidLines].SetField(key, XSONObject.obj.With(("at", i.d.serverTime), ("line", msg.ToXSONObject())));
        sentPaidLines.Add(key);
        addMsg(msg);
    }

    /// <summary>Forgets the lines that have been said; a history is all that the server knows of them.</summary>
    private void settlePaidLines(BSONObject reply, IEnumerable<BSONObject> said, bool isHistory)
    {
        if (i.d.db?["playerInfo"]?[PaidLines] is not { Count: > 0 } waiting) return;
        var own = said.Where(message => message["SenderID"]?.str == i.d.uuid).ToList();
        foreach (var key in waiting.keys.ToList())
        {
            var (at, line) = (waiting[key].Long("at"), waiting[key]["line"]);
            if (line.Text("Channel") != reply["Channel"].str || line.Text("GID") != reply["GID"]?.str) continue;
            var heard = own.FindIndex(message => message["Content"]?.str == line.Text("Content") && message["TS"]?.n >= at - Ahead);
            // Who has said the same twice is heard twice.
            if (heard >= 0) own.RemoveAt(heard);
            if (heard >= 0 || i.d.serverTime > at + Longest)
            {
                waiting.RemoveField(key);
                i.syncLocalDB();
            }
            else if (isHistory && sentPaidLines.Add(key)) addMsg(line.ToBSONObject());
        }
    }
}
