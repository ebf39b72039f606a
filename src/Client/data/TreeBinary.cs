/*
 * Saves a tree as one record per node, level by level, in the order in which the nodes are first
 * met. A record refers to children by their position in that order, so a node that sits in several
 * places is written once and is shared again after reading. Write and Read must handle the same
 * values in the same order, since nothing in the bytes marks where a value begins.
 */
namespace Quorvel.Client;

/// <summary>
/// Converts a subtree with all its fields to bytes and back. Don't store these bytes in files: their layout may change with every version.
/// </summary>
internal static class TreeBinary
{
    private const int Nothing = -1;

    public static byte[] Write(TreeNode root, string path = "")
    {
        var bytes = new MemoryStream();
        using var writer = new BinaryWriter(bytes);
        writer.Write(root.GetType().Name);
        writer.Write(path);
        var nodes = new List<TreeNode> { root };
        var numbers = new Dictionary<TreeNode, int>(ReferenceEqualityComparer.Instance) { [root] = 0 };
        for (var i = 0; i < nodes.Count; i++)
        {
            var node = nodes[i];
            writer.Write((byte)node.type);
            writer.Write(node.server);
            writer.Write(node.useInt);
            writer.Write(node._b);
            writer.Write(node._n);
            writer.Write(node._str != null);
            writer.Write(node._str ?? "");
            writer.Write(node.Count);
            writer.Write(node.names != null);
            for (var at = 0; at < node.count; at++)
            {
                if (node.names != null) writer.Write(node.names[at]);
                // ChildAt turns a plain leaf into a node inside the source tree, so writing also
                // changes how that tree is stored.
                writer.Write(Number(node.ChildAt(at)));
            }
        }
        return bytes.ToArray();

        int Number(TreeNode child)
        {
            if (child is null) return Nothing;
            // A new child takes the next number and joins the list that the outer loop is still
            // walking. The root's first child gets 1; if met again, it returns 1 and adds no
            // second record.
            if (numbers.TryAdd(child, nodes.Count)) nodes.Add(child);
            return numbers[child];
        }
    }

    /// <summary>The root of the subtree, or null if the bytes were written from a tree of a different class than T.</summary>
    public static T Read<T>(byte[] bytes, out string path) where T : TreeNode<T>, new()
    {
        using var reader = new BinaryReader(new MemoryStream(bytes));
        var sameClass = reader.ReadString() == typeof(T).Name;
        path = reader.ReadString();
        if (!sameClass) return null;
        var nodes = new List<T> { new() };
        for (var i = 0; i < nodes.Count; i++)
        {
            var node = nodes[i];
            node.type = (TreeNode.Type)reader.ReadByte();
            node.server = reader.ReadBoolean();
            node.useInt = reader.ReadBoolean();
            node._b = reader.ReadBoolean();
            node._n = reader.ReadInt64();
            var hasText = reader.ReadBoolean();
            var text = reader.ReadString();
            if (hasText) node._str = text;
            var count = reader.ReadInt32();
            // A count of -1 leaves slots null, as in a node that never was a container, while 0
            // gives it an empty array.
            if (count >= 0) node.slots = [];
            if (reader.ReadBoolean()) node.names = FieldNames.None;
            for (var at = 0; at < count; at++)
            {
                var name = node.names != null ? reader.ReadString() : null;
                var child = reader.ReadInt32();
                // A number equal to the list's size means a child not met before. It is attached
                // while still blank, and filled when the outer loop reaches its record.
                if (child == nodes.Count) nodes.Add(new T());
                var slot = Slot.Of(child == Nothing ? null : nodes[child]);
                if (name != null) node.Append(name, slot);
                else node.Append(slot);
            }
        }
        return nodes[0];
    }
}
