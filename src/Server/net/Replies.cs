using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// Stores the number of each session's last command and the reply to it, in the same transaction as the command's changes. A client whose reply was lost
/// sends the command again under the same number and gets the same reply. Once the client sends its next command, it no longer needs the reply.
/// </summary>
internal sealed class Replies(World world)
{
    internal const string Kind = "reply";

    /// <summary>
    /// Returns the reply to a command. However often the command comes, it takes effect only once. Null if a later command has been answered already.
    /// Must be called in one of the world's turns (see <see cref="World.Do{T}"/>).
    /// </summary>
    public BSONObject? Once(Session session, uint number, Func<BSONObject> answer, bool isLogIn = false)
    {
        var last = world.Store.Find(Kind, session.Id);
        if (last is null && number == 0) return answer();
        if (last?.Long("number") > number) return null;
        if (last?.Long("number") == number && last["reply"] is { } kept) return Again(kept.Text(), session);

        var reply = answer();
        last = Row.Of(("number", number));
        // A reply is kept if it is a refusal or if the command changed something. All other commands can simply be carried out again. The reply to a log-in
        // isn't kept either, because it is long and a log-in can be repeated. Replies hold secrets, so they are stored encrypted.
        if (world.Store.HasChanges && !isLogIn || reply.Text("request") == "failed") last.AddField("reply", Convert.ToBase64String(Frame.Seal(reply, session.Key)));
        world.Store.Keep(Kind, session.Id, last);
        return reply;
    }

    /// <summary>The reply as it was, except for what <see cref="Player.AddLatest"/> renews.</summary>
    private BSONObject Again(string reply, Session session)
    {
        var tree = Frame.Open(Convert.FromBase64String(reply), session.Key);
        if (tree["playerUpdate"] is { } update) world.Players.Find(session.Player)?.AddLatest(update);
        return tree;
    }
}
