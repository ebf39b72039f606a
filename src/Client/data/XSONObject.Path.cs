namespace Quorvel.Client;

/// <summary>
/// A node knows the nodes that contain it, so that each change reaches the database's root, no matter how the tree was put together.
/// </summary>
public sealed partial class XSONObject
{
    private const string Root = "$";

    /// <summary>The most levels that a change climbs, in case a tree contains itself.</summary>
    private const int MostLevels = 100_000;

    private static readonly Lock placing = new();

    /// <summary>The node's parent, or null if it has none. If the node has several parents or a path set by hand, this is its <see cref="Places"/>.</summary>
    private object above;

    /// <summary>
    /// A node's path, if it was set by hand, and all of the node's parents. The references are weak, so that a reply's tree can be freed
    /// even though the database has taken over its nodes.
    /// </summary>
    private sealed record Places(string Path, WeakReference<XSONObject>[] Parents)
    {
        public IEnumerable<XSONObject> Living => Parents.Select(parent => parent.TryGetTarget(out var node) ? node : null).Where(node => node is not null);
    }

    /// <summary>The dotted path from the database's root, such as "$.units.0". Whoever makes a database must set its root's path to "$".</summary>
    public string path
    {
        get
        {
            var names = new Stack<string>();
            for (var node = this; names.Count < MostLevels;)
            {
                if (node.above is Places { Path: { } own }) return own + string.Concat(names);
                var parent = node.above as XSONObject ?? (node.above as Places)?.Living.LastOrDefault();
                if (parent is null) break;
                names.Push("." + parent.NameOf(node));
                node = parent;
            }
            return string.Concat(names);
        }
        set
        {
            lock (placing) above = PlacesOf(string.IsNullOrEmpty(value) ? null : value);
        }
    }

    private string NameOf(XSONObject child)
    {
        for (var i = 0; i < count && type == Type.OBJECT; i++)
            if (ReferenceEquals(slots[i].Value, child))
                return names[i];
        return "0";
    }

    private Places PlacesOf(string path) => new(path, above switch
    {
        XSONObject parent => [new(parent)],
        Places places => [.. places.Parents.Where(parent => parent.TryGetTarget(out _))],
        _ => [],
    });

    internal override bool IsShared => above is Places { Parents.Length: > 1 };

    internal override TreeNode NewChild() => new XSONObject { server = server, above = this };

    internal override void Joined(TreeNode child)
    {
        var node = (XSONObject)child;
        if (Interlocked.CompareExchange(ref node.above, this, null) == null) return;
        lock (placing)
        {
            var places = node.PlacesOf(node.above is Places { Path: Root } ? Root : null);
            node.above = places with { Parents = [.. places.Parents, new(this)] };
        }
    }

    internal override void Parted(TreeNode child)
    {
        var node = (XSONObject)child;
        if (ReferenceEquals(Interlocked.CompareExchange(ref node.above, null, this), this)) return;
        lock (placing)
        {
            if (node.above is not Places places) return;
            var at = Array.FindIndex(places.Parents, parent => parent.TryGetTarget(out var other) && ReferenceEquals(other, this));
            if (at >= 0) node.above = places with { Parents = [.. places.Parents[..at], .. places.Parents[(at + 1)..]] };
        }
    }

    /// <summary>Hands a field over to the node that replaces this one. Code that still reads this node finds the field here, too.</summary>
    internal XSONObject HandOver(string name)
    {
        var child = this[name];
        if (child is not null) Parted(child);
        return child;
    }

    internal override void Changed(string name = null)
    {
        if (above != null) Raise(this, null, null, name);
    }

    /// <param name="node">The node that the change has reached on its way up.</param>
    /// <param name="below">The child through which the change came to that node, or null.</param>
    /// <param name="deeper">The child through which it came to <paramref name="below"/>, or null.</param>
    /// <param name="name">The field that changed in the node where the change began.</param>
    /// <param name="seen">The nodes with several parents that were met so far.</param>
    private static void Raise(XSONObject node, XSONObject below, XSONObject deeper, string name, HashSet<XSONObject> seen = null)
    {
        for (var level = 0; level < MostLevels; level++)
        {
            if (node.above is XSONObject parent)
            {
                (deeper, below, node) = (below, node, parent);
                continue;
            }
            if (node.above is not Places places) return;
            if (places.Path == Root) RaisePart(node, below, deeper, name);
            else if (places.Path != null) setWritable(places.Path, false);
            else if ((seen ??= new(ReferenceEqualityComparer.Instance)).Add(node))
                foreach (var other in places.Living)
                    Raise(other, node, below, name, seen);
            return;
        }
    }

    /// <summary>Marks a database part as changed if something inside it has changed, or if the part itself was added, replaced or removed.</summary>
    private static void RaisePart(XSONObject root, XSONObject part, XSONObject field, string name)
    {
        if (part is null && name != null) Raise(name);
        for (var i = 0; i < root.keys.Count && part is not null; i++)
            if (ReferenceEquals(root.slots[i].Value, part))
                Raise(root.names[i], isDeed: root.names[i] != DatabasePart.Purse || !DatabasePart.Flows(field is null ? name : part.NameOf(field)));
    }
}
