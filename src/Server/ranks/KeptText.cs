using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>A part of replies that is the same for everybody: kept as text, and made anew when records of its kinds have changed, at most once a minute.</summary>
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

    /// <summary>Put this into a reply, which then prints it as it is.</summary>
    public BSONObject Tree
    {
        get
        {
            if (text is not null && (!outdated || world.Now - made < Rest)) return text;
            text = BSONObject.CreateBakedObject(make().Print());
            // What isn't committed yet may still be taken back.
            (made, outdated) = (world.Now, world.Store.HasChanges);
            return text;
        }
    }
}
