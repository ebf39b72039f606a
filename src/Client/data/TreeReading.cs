namespace Quorvel.Client;

/// <summary>Reads down a tree where a missing node reads as nothing. For texts and pictures, which never fail for what isn't there.</summary>
public static class TreeReading
{
    public static XSONObject At(this XSONObject node, params ReadOnlySpan<string> path)
    {
        foreach (var name in path)
        {
            if (node is null) return null;
            node = node.GetField(name);
        }
        return node;
    }

    public static long Long(this XSONObject node, params ReadOnlySpan<string> path) => node.At(path) is { IsNumber: true } number ? (long)number.GetNumber() : 0;
    public static int Int(this XSONObject node, params ReadOnlySpan<string> path) => unchecked((int)node.Long(path));
    public static bool Flag(this XSONObject node, params ReadOnlySpan<string> path) => node.At(path) is { b: true };
    public static FieldNames Keys(this XSONObject node, params ReadOnlySpan<string> path) => node.At(path)?.keys ?? FieldNames.None;
    public static string Text(this XSONObject node, params ReadOnlySpan<string> path) => node.At(path)?.str ?? "";
}
