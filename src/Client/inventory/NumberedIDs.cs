namespace Quorvel.Client;

/// <summary>The ids of scrolls and items, by their numbers. They are made once: searches and lists walk through them often.</summary>
internal static class NumberedIDs
{
    public const int Most = 200;

    public static readonly string[] Scrolls = All("scroll"), CompoundScrolls = All("compoundScroll"), Items = All("item");

    /// <summary>The counters of copies, by the copies' level.</summary>
    private static readonly string[] counts = ["lv1Count", "lv2Count", "lv3Count", "lv4Count", "lv5Count"];

    public static string Count(int lv) => lv is >= 1 and <= 5 ? counts[lv - 1] : "";

    /// <summary>The players' section of a kind; null for what is none.</summary>
    public static string Section(string type) => type switch { "scroll" => "scrolls", "compoundScroll" => "compoundScrolls", "item" => "items", _ => null };

    /// <summary>The table that tells what a scroll is.</summary>
    public static string Table(string type) => type switch { "scroll" => "Scrolls", "compoundScroll" or "recipe" => "CompoundScrolls", _ => null };

    private static string[] All(string kind) => [.. Enumerable.Range(0, Most + 1).Select(number => kind + number)];
}
