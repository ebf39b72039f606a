namespace Quorvel.Client;

/// <summary>
/// The lines that the player writes. Each stays in his record until the server has published it. If a line was lost because the connection
/// broke or the game ended, it is missing from the channel's next history, and is sent again.
/// </summary>
public partial class ActiveX
{
    /// <summary>The field of the record that holds these lines. Its name is from a time when only lines that had cost gems were kept there.</summary>
    private const string Lines = "paidLines";

    /// <summary>Marks a line that is shown before it has been published. Its value is the line's key in the record.</summary>
    internal const string Unpublished = "unpublished";

    /// <summary>How many milliseconds our clock may be ahead of the server's.</summary>
    private const long Ahead = 5_000;

    /// <summary>How long a line is kept. After a day, nobody waits for an answer any longer.</summary>
    private const long Longest = Day;

    /// <summary>The keys of the lines that this connection has sent.</summary>
    private readonly HashSet<string> sentLines = [];

    private XSONObject waiting => i.d.db?["playerInfo"]?[Lines];

    /// <param name="isFree">Whether this is one of the day's free lines. It isn't counted until it has been published.</param>
    public virtual void addLine(BSONObject msg, bool isFree)
    {
        var key = Guid.NewGuid().ToString("N");
        if (waiting is null) i.d.db["playerInfo"].SetField(Lines, XSONObject.obj);
        waiting.SetField(key, XSONObject.obj.With(("at", i.d.serverTime), ("isFree", isFree), ("line", msg.ToXSONObject())));
        sentLines.Add(key);
        addMsg(msg);
        show(key);
        // A heartbeat follows the line. If it isn't answered, the connection is dead, and the line is sent again over a new one.
        heartbeatTimer = timer;
    }

    /// <summary>How many of the day's free lines for a channel haven't been published yet.</summary>
    internal int countFreeLines(string channel) => waiting?.list.Count(line => line.Flag("isFree") && line.Text("line", "Channel") == channel) ?? 0;

    /// <summary>
    /// Removes the player's lines that have been published, and those that are older than a day. A history holds all
    /// messages that the server still has, so a line that is missing from it is sent again.
    /// </summary>
    private void settleLines(BSONObject reply, IEnumerable<BSONObject> said, bool isHistory)
    {
        if (waiting is not { Count: > 0 } lines) return;
        var own = said.Where(message => message["SenderID"]?.str == i.d.uuid).ToList();
        foreach (var key in lines.keys.ToList())
        {
            var (at, line) = (lines[key].Long("at"), lines[key]["line"]);
            var isHere = line.Text("Channel") == reply["Channel"].str && line.Text("GID") == reply["GID"]?.str;
            var heard = isHere ? own.FindIndex(message => message["Content"]?.str == line.Text("Content") && message["TS"]?.n >= at - Ahead) : -1;
            // Each published line stands for only one of the player's lines, because he may have written the same words twice.
            if (heard >= 0) own.RemoveAt(heard);
            if (heard >= 0 && lines[key].Flag("isFree")) i.countChat(line.Text("Channel"));
            if (heard >= 0 || i.d.serverTime > at + Longest)
            {
                lines.RemoveField(key);
                hide(key, line.Text("Channel"));
                i.syncLocalDB();
            }
            else if (isHere && isHistory)
            {
                show(key);
                if (sentLines.Add(key)) addMsg(line.ToBSONObject());
            }
        }
    }

    /// <summary>
    /// Shows a line that hasn't been published yet at the end of its channel. It gets the time of the line before it: others may have written something in the
    /// meantime that hasn't arrived yet, and that mustn't count as read.
    /// </summary>
    private void show(string key)
    {
        var line = waiting[key]["line"].ToBSONObject();
        var said = channelNamed(line.Text("Channel"));
        said.Add(cloneRequest(line).With(("TS", said.Count > 0 ? said[said.Count - 1].Long("TS") : 0), (Unpublished, key)));
        tellChats(line.Text("Channel"));
    }

    private void hide(string key, string channel)
    {
        var said = channelNamed(channel);
        for (var at = said.Count - 1; at >= 0; at--)
            if (said[at][Unpublished]?.str == key) said.RemoveElement(at);
    }
}
