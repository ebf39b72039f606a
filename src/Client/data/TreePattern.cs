using System.Globalization;

namespace Quorvel.Client;

/// <summary>
/// Trees with many like fields from a short text: JSON in which one name may stand for several,
/// "s{1-9}Rewarded" for nine and "{gold|gem}Bet" for two. The last braces of a name change first.
/// </summary>
public static class TreePattern
{
    public static BSONObject Unfold(string pattern) => (BSONObject)Unfold(new BSONObject(pattern));

    private static TreeNode Unfold(TreeNode pattern)
    {
        var tree = pattern.NewChild();
        tree.Become(pattern.type);
        for (var at = 0; at < pattern.count; at++)
            if (pattern.names == null) tree.Append(Unfold(pattern.slots[at]));
            else foreach (var name in Names(pattern.names[at])) tree.Append(name, Unfold(pattern.slots[at]));
        return tree;
    }

    private static Slot Unfold(in Slot slot) => slot.Node is { } child ? Slot.Of(Unfold(child)) : slot;

    public static IEnumerable<string> Names(string pattern)
    {
        var open = pattern.IndexOf('{');
        if (open < 0) return [pattern];
        var close = pattern.IndexOf('}', open);
        return from choice in Choices(pattern[(open + 1)..close])
               from rest in Names(pattern[(close + 1)..])
               select pattern[..open] + choice + rest;
    }

    private static IEnumerable<string> Choices(string text) =>
        text.Split('-') is [var first, var last] && int.TryParse(first, out var from) && int.TryParse(last, out var to)
            ? Enumerable.Range(from, to - from + 1).Select(number => number.ToString(CultureInfo.InvariantCulture))
            : text.Split('|');
}
