using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The brotherhood beside a player's name.</summary>
public static class BrotherhoodName
{
    /// <param name="name">Null for who is in none: then the place stays free.</param>
    public static void ShowBrotherhood(this Text text, string name) => (text.Value, text.Instead) = name is null ? ("- -", "") : (name, null);
}
