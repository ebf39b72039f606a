namespace Quorvel.Client;

/// <summary>
/// Where the player's scrolls and items are stored, and which tables describe the scrolls. Items need no table, because the player's record
/// contains their names, too.
/// </summary>
internal static class NumberedIDs
{
    public static readonly NumberedNames Scrolls = new("scroll"), CompoundScrolls = new("compoundScroll"), Items = new("item");

    /// <summary>The fields that count a scroll's copies, one for each level.</summary>
    private static readonly string[] counts = ["lv1Count", "lv2Count", "lv3Count", "lv4Count", "lv5Count"];

    public static string Count(int lv) => lv is >= 1 and <= 5 ? counts[lv - 1] : "";

    /// <summary>The section of the player's record for a kind of scroll or item; null for an unknown kind.</summary>
    public static string Section(string type) => type switch { "scroll" => "scrolls", "compoundScroll" => "compoundScrolls", "item" => "items", _ => null };

    /// <summary>The table that describes a kind of scroll; null for anything that isn't a scroll.</summary>
    public static string Table(string type) => type switch { "scroll" => "Scrolls", "compoundScroll" or "recipe" => "CompoundScrolls", _ => null };
}
