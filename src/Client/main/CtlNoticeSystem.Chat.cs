namespace Quorvel.Client;

/// <summary>
/// Remembers how far the player has read his brotherhood's chat, so that what friends wrote while he was away gets a mark, too. What computer players
/// said in that time gets none, because they always have something to say.
/// </summary>
public partial class CtlNoticeSystem
{
    /// <summary>A field in the record of the guide's notices. Its "at" is the time of the newest line that the player has seen.</summary>
    private const string ReadLines = "readBroChat";

    /// <summary>Whether a friend has written something in the brotherhood's chat that the player hasn't seen. What was said before he joined isn't news.</summary>
    internal bool hasFriendWritten
    {
        get
        {
            var said = i.getBroChatMessages();
            var seen = Math.Max(i.d.db.Long("playerInfo", "notice", ReadLines, "at"), i.brotherhood.Long("members", i.d.uuid, "joined"));
            for (var at = said.Count - 1; at >= 0 && said[at].Long("TS") > seen; at--)
                if (said[at].Text("SenderID") != i.d.uuid && !said[at].HasField("SmallTalk")) return true;
            return false;
        }
    }

    /// <summary>Must be called when the lines from before this connection have arrived.</summary>
    internal void compareBroChat()
    {
        // A heartbeat may just be bringing the new brotherhood: its id is there already, but not yet the record that says when the player joined.
        lock (Database.gate)
            if (hasFriendWritten) newBroChatReceived = true;
    }

    /// <summary>Removes the mark for new lines in the brotherhood's chat. Call this when the player sees them.</summary>
    public virtual void broChatChecked()
    {
        newBroChatReceived = false;
        if (i.getBroChatMessages() is { Count: > 0 } said) i.d.db.At("playerInfo", "notice")?.SetField(ReadLines, XSONObject.obj.With(("at", said[said.Count - 1].Long("TS"))));
    }
}
