namespace Quorvel.Client;

/// <summary>
/// Reads values deep inside a tree. If a node is missing, the result is null, 0, false or empty. Use these operations to fill
/// screens, which must never fail because something is missing, and to read data from devices and older records.
/// </summary>
public static class TreeReading
{
    public static T? At<T>(this T? node, params ReadOnlySpan<string> path) where T : TreeNode<T>, new()
    {
        foreach (var name in path)
        {
            if (node is null) return null;
            node = node.GetField(name);
        }
        return node;
    }

    public static long Long<T>(this T? node, params ReadOnlySpan<string> path) where T : TreeNode<T>, new() => node.At(path) is { IsNumber: true } number ? number.n ^ number.Key : 0;
    public static int Int<T>(this T? node, params ReadOnlySpan<string> path) where T : TreeNode<T>, new() => unchecked((int)node.Long(path));
    public static bool Flag<T>(this T? node, params ReadOnlySpan<string> path) where T : TreeNode<T>, new() => node.At(path) is { b: true };
    public static FieldNames Keys<T>(this T? node, params ReadOnlySpan<string> path) where T : TreeNode<T>, new() => node.At(path)?.keys ?? FieldNames.None;
    public static string Text<T>(this T? node, params ReadOnlySpan<string> path) where T : TreeNode<T>, new() => node.At(path)?.str ?? "";
}
