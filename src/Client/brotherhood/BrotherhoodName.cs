using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Shows the name of a player's brotherhood in a text.</summary>
public static class BrotherhoodName
{
    /// <param name="name">Null for a player without a brotherhood. The text then has the value "- -", but nothing is drawn.</param>
    public static void ShowBrotherhood(this Text text, string name) => (text.Value, text.Instead) = name is null ? ("- -", "") : (name, null);
}
