namespace Quorvel.Client;

/// <summary>Copies trees, even from <see cref="BSONObject"/> to <see cref="XSONObject"/> or back, and masks each number for its new node.</summary>
internal sealed class TreeCopier
{
    private readonly Stack<(TreeNode From, TreeNode To, int Depth)> open = new();
    private readonly bool exact, sameClass;
    private Dictionary<TreeNode, TreeNode> shared;

    private TreeCopier(bool exact, TreeNode source, TreeNode target)
    {
        this.exact = exact;
        sameClass = source.GetType() == target.GetType();
        if (sameClass) target.server = source.server;
        open.Push((source, target, 0));
        while (open.TryPop(out var next)) Copy(next.From, next.To, next.Depth);
    }

    /// <summary>
    /// Fills a new node as if the source had been printed and read again: null elements, empty slots and everything below the deepest
    /// printed level are left out, and baked objects, which are kept as text, become subtrees.
    /// </summary>
    public static T Copy<T>(TreeNode source, T target) where T : TreeNode
    {
        _ = new TreeCopier(exact: false, source, target);
        return target;
    }

    /// <summary>
    /// Fills a new node with everything that the source holds. A node that is in several places of the source is also shared in the copy.
    /// </summary>
    public static T Clone<T>(T source, T target) where T : TreeNode
    {
        _ = new TreeCopier(exact: true, source, target);
        return target;
    }

    /// <summary>Copies the content of one node's slot for another node of the same class.</summary>
    public static Slot Clone<T>(in Slot slot, TreeNode from, T to) where T : TreeNode<T>, new() => slot.Node switch
    {
        null when slot.Type == TreeNode.Type.NUMBER => Slot.Of(slot.Number ^ from.Key ^ to.Key, slot.Whole),
        null => slot,
        { IsPlainLeaf: true } leaf when leaf.server == to.server => Leaf(leaf, to, exact: true),
        var node => Slot.Of(Clone((T)node, new T())),
    };

    private void Copy(TreeNode from, TreeNode to, int depth)
    {
        if (from.type == TreeNode.Type.BAKED && !exact) from = Unbaked(from);
        lock (from.xlock)
        {
            (to.type, to._str, to._b) = (from.type, from._str, from._b);
            to.useInt = exact ? from.useInt : from.IsNumber;
            to._n = exact ? from._n : from.IsNumber ? from._n ^ from.Key ^ to.Key : 0;
            if (exact ? from.slots != null : from.isContainer) CopyChildren(from, to, exact || depth < TreeNode.MAX_DEPTH ? from.count : 0, depth + 1);
        }
    }

    internal static TreeNode Unbaked(TreeNode from)
    {
        var tree = from.NewChild();
        TreeParser.Read(tree, from._str, key: 0);
        return tree;
    }

    private void CopyChildren(TreeNode from, TreeNode to, int count, int depth)
    {
        var change = from.Key ^ to.Key;
        Slot[] slots = count == 0 ? [] : new Slot[count];
        var kept = 0;
        string[] names = null;
        for (var i = 0; i < count; i++)
        {
            var slot = from.slots[i];
            if (!exact && (slot.IsEmpty || from.IsArray && slot.Type == TreeNode.Type.NULL))
            {
                if (from.names != null) names ??= [.. from.names];
                continue;
            }
            if (slot.Node is { } child) slot = CopyChild(child, to, depth);
            else if (slot.Type == TreeNode.Type.NUMBER) slot = Slot.Of(slot.Number ^ change, slot.Whole || !exact);
            if (names != null) names[kept] = names[i];
            slots[kept++] = slot;
        }
        (to.slots, to.count) = (slots, kept);
        if (from.names == null) return;
        to.names = names == null && count > 0 ? from.names : new FieldNames(names ?? [], kept);
        to.names.Shared = true;
    }

    private Slot CopyChild(TreeNode child, TreeNode to, int depth)
    {
        if (exact ? child.IsPlainLeaf && child.server == to.server : !child.IsObject && !child.IsArray)
            return Leaf(child, to, exact);

        if (exact && child.IsShared)
        {
            shared ??= new(ReferenceEqualityComparer.Instance);
            if (shared.TryGetValue(child, out var made))
            {
                to.Joined(made);
                return Slot.Of(made);
            }
        }
        var copy = to.NewChild();
        if (sameClass) copy.server = child.server;
        if (exact && child.IsShared) shared.Add(child, copy);
        open.Push((child, copy, depth));
        return Slot.Of(copy);
    }

    private static Slot Leaf(TreeNode leaf, TreeNode to, bool exact) => leaf.type switch
    {
        TreeNode.Type.NUMBER => Slot.Of(leaf._n ^ leaf.Key ^ to.Key, leaf.useInt || !exact),
        TreeNode.Type.NULL => Slot.Null,
        TreeNode.Type.BOOL => Slot.Of(leaf._b),
        _ => Slot.Of(leaf._str),
    };
}
