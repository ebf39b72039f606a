namespace Quorvel.Client;

/// <summary>
/// Remembers how far the player has read his brotherhood's chat, so that what friends wrote while he was away gets a mark, too. What computer players
/// said in that time gets none, because they always have something to say.
/// </summary>
public partial class CtlNoticeSystem
{
    /// <summary>A field in the record of the guide's notices. It holds the brotherhood's id, and the time of the newest line that the player has seen.</summary>
    private const string ReadLines = "readBroChat";

    private XSONObject readLines => i.d.db.At("playerInfo", "notice", ReadLines);

    /// <summary>Whether the brotherhood's chat has a line by another person that the player hasn't seen.</summary>
    internal bool hasFriendWritten
    {
        get
        {
            var (said, seen) = (i.getBroChatMessages(), readLines?.Long("at") ?? long.MaxValue);
            for (var at = said.Count - 1; at >= 0 && said[at].Long("TS") > seen; at--)
                if (said[at].Text("SenderID") != i.d.uuid && !said[at].HasField("SmallTalk")) return true;
            return false;
        }
    }

    /// <summary>
    /// Must be called when the player has applied to a brotherhood. He may be accepted while he is away, and what friends write then is news. The device's clock
    /// may be a few seconds behind the server's.
    /// </summary>
    internal void waitForBroChat() => noteBroChat("", i.d.serverTime + 5 * Second);

    /// <summary>Must be called when the lines from before this connection have arrived. For a new member, those from before his application aren't news.</summary>
    internal void compareBroChat()
    {
        var isNew = readLines?.Text("ubid") != i.getUBID();
        if (readLines?.Text("ubid") == "") noteBroChat(i.getUBID(), readLines.Long("at"));
        if (readLines?.Text("ubid") == i.getUBID() && hasFriendWritten) newBroChatReceived = true;
        else if (isNew) broChatChecked();
    }

    /// <summary>Removes the mark for new lines in the brotherhood's chat. Call this when the player sees them.</summary>
    public virtual void broChatChecked()
    {
        newBroChatReceived = false;
        var said = i.getBroChatMessages();
        noteBroChat(i.getUBID(), said is { Count: > 0 } ? said[said.Count - 1].Long("TS") : 0);
    }

    private void noteBroChat(string ubid, long at) => i.d.db.At("playerInfo", "notice")?.SetField(ReadLines, XSONObject.obj.With(("ubid", ubid), ("at", at)));
}
