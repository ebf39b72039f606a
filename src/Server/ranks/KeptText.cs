using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// A part of the server's replies that is the same for everybody. It is kept as text, and made again when records of the given kinds have changed,
/// but at most once a minute.
/// </summary>
internal sealed class KeptText
{
    private const long Rest = Minute;

    private readonly World world;
    private readonly Func<BSONObject> make;
    private BSONObject? text;
    private long made;
    private bool outdated;

    public KeptText(World world, Func<BSONObject> make, params string[] kinds)
    {
        (this.world, this.make) = (world, make);
        world.Store.Written += keys =>
        {
            if (outdated) return;
            foreach (var (kind, _) in keys) outdated |= kinds.Contains(kind);
        };
    }

    /// <summary>The kept text, as a field that can be added to replies.</summary>
    public BSONObject Tree
    {
        get
        {
            if (text is not null && (!outdated || world.Now - made < Rest)) return text;
            text = BSONObject.CreateBakedObject(make().Print());
            // A text that was made from uncommitted changes counts as outdated, because these may still be rolled back.
            (made, outdated) = (world.Now, world.Store.HasChanges);
            return text;
        }
    }
}
