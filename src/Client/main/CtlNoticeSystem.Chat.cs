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
                if (said[at].Text("SenderID") != i.d.uuid && KnownLines.In("EN", said[at].Text("Content")) is null) return true;
            return false;
        }
    }

    /// <summary>Must be called when the lines from before this connection have arrived. For a new member, they aren't news.</summary>
    internal void compareBroChat()
    {
        if (readLines?.Text("ubid") != i.getUBID()) broChatChecked();
        else if (hasFriendWritten) newBroChatReceived = true;
    }

    /// <summary>Removes the mark for new lines in the brotherhood's chat. Call this when the player sees them.</summary>
    public virtual void broChatChecked()
    {
        newBroChatReceived = false;
        var said = i.getBroChatMessages();
        i.d.db.At("playerInfo", "notice")?.SetField(ReadLines, XSONObject.obj.With(("ubid", i.getUBID()), ("at", said is { Count: > 0 } ? said[said.Count - 1].Long("TS") : 0)));
    }
}
