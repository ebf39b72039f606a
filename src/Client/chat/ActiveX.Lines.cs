namespace Quorvel.Client;

/// <summary>
/// What the player says stays in his record until the server has published it. A line that was lost with the link, or with the game, is sent again when
/// the channel's next history doesn't have it.
/// </summary>
public partial class ActiveX
{
    /// <summary>The record's name for them is older: at first only lines that had cost gems waited there.</summary>
    private const string Lines = "paidLines";

    /// <summary>How far our clock may be ahead of the server's.</summary>
    private const long Ahead = 5_000;

    /// <summary>After a day nobody waits for an answer any longer.</summary>
    private const long Longest = Day;

    /// <summary>The lines that this connection has sent.</summary>
    private readonly HashSet<string> sentLines = [];

    private XSONObject waiting => i.d.db?["playerInfo"]?[Lines];

    /// <param name="isFree">One of the day's free lines: it counts when it has been published.</param>
    public virtual void addLine(BSONObject msg, bool isFree)
    {
        var key = Guid.NewGuid().ToString("N");
        if (waiting is null) i.d.db["playerInfo"].SetField(Lines, XSONObject.obj);
        waiting.SetField(key, XSONObject.obj.With(("at", i.d.serverTime), ("isFree", isFree), ("line", msg.ToXSONObject())));
        sentLines.Add(key);
        addMsg(msg);
    }

    /// <summary>How many of the day's free lines wait for that channel.</summary>
    internal int countFreeLines(string channel) => waiting?.list.Count(line => line.Flag("isFree") && line.Text("line", "Channel") == channel) ?? 0;

    /// <summary>Forgets the lines that have been published. A history holds everything that the server still knows, so what it lacks is sent again.</summary>
    private void settleLines(BSONObject reply, IEnumerable<BSONObject> said, bool isHistory)
    {
        if (waiting is not { Count: > 0 } lines) return;
        var own = said.Where(message => message["SenderID"]?.str == i.d.uuid).ToList();
        foreach (var key in lines.keys.ToList())
        {
            var (at, line) = (lines[key].Long("at"), lines[key]["line"]);
            var isHere = line.Text("Channel") == reply["Channel"].str && line.Text("GID") == reply["GID"]?.str;
            var heard = isHere ? own.FindIndex(message => message["Content"]?.str == line.Text("Content") && message["TS"]?.n >= at - Ahead) : -1;
            // The same words said twice must be heard twice.
            if (heard >= 0) own.RemoveAt(heard);
            if (heard >= 0 && lines[key].Flag("isFree")) i.countChat(line.Text("Channel"));
            if (heard >= 0 || i.d.serverTime > at + Longest)
            {
                lines.RemoveField(key);
                i.syncLocalDB();
            }
            else if (isHere && isHistory && sentLines.Add(key)) addMsg(line.ToBSONObject());
        }
    }
}
