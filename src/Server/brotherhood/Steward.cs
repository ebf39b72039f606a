using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// A game state with a brotherhood's record, like the one on a member's device. With it, the server runs the same rules as the device to decide what a member
/// may do and what it costs.
/// </summary>
internal sealed class Steward : DataEngine
{
    private static readonly string[] sections = ["Units", "Scrolls", "CompoundScrolls", "gameSettings"];

    private Steward(Brotherhood own, string member)
    {
        var database = Row.Of(("playerInfo", BSONObject.obj), ("interact", Row.Of(("ubid", own.Id))), ("brotherhood", own.Whole()), ("items", PlayerDatabase.Items()));
        foreach (var section in sections) database.AddField(section, Tables.Of(section));
        d = new Database { i = this, uuid = member, db = database.ToXSONObject() };
        (r, u, lng) = (new RemoteDatabaseX { i = this }, new UIEngine { i = this }, new LngManager());
    }

    /// <summary>Lets a member use what the brotherhood owns. What isn't allowed is refused and changes nothing.</summary>
    public static void Do(Brotherhood own, string member, Func<DataEngine, bool> deed)
    {
        var done = XSONObject.KeepKey(() =>
        {
            var steward = new Steward(own, member);
            return deed(steward) ? steward.d.db.Must("brotherhood").ToBSONObject() : throw new Refusal("verificationFailed");
        });
        own.Take(done);
    }

    public override void analysisEvent(string eventCategory, string eventAction, string eventLabel, long value) { }
}
