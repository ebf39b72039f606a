using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The brotherhood next to a player's name.</summary>
public static class BrotherhoodName
{
    /// <param name="name">Null for a player without a brotherhood: then the place stays free.</param>
    public static void ShowBrotherhood(this Text text, string name) => (text.Value, text.Instead) = name is null ? ("- -", "") : (name, null);
}
