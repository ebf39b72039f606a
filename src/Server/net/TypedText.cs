using System.Buffers;
using System.Text;
using System.Text.RegularExpressions;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// Cleans what players type. Their texts are sent on to other clients, which can't decode escaped characters: a text with a quotation mark would make the
/// whole reply unreadable. So escapes are removed here, and so are characters beyond U+FFFF, such as most emojis, which clients can't show.
/// </summary>
internal static partial class TypedText
{
    private static readonly SearchValues<char> unwelcome =
        SearchValues.Create(['\\', .. Enumerable.Range(0xD800, 0x800).Select(code => (char)code)]);

    /// <summary>Decrypts a request. Returns its cleaned tree and its number, which is 0 if the client gave it none.</summary>
    public static (BSONObject Tree, uint Number) Open(byte[] secret, byte[] key, Bounds bounds)
    {
        var packed = Cipher.Decrypt(secret, key);
        using var text = Gzip.UnpackText(packed, bounds.Text);
        var sound = text.Text.ContainsAny(unwelcome) ? Clean(text.ToString()) : text.Text;
        bounds.Check(sound);
        return (new(sound), Gzip.Number(packed));
    }

    /// <summary>
    /// Returns the name that a new player or brotherhood gets, or refuses the typed one. Names appear in the middle of other texts, so a name must not contain
    /// anything that changes a text's color or direction or breaks its lines.
    /// </summary>
    public static string Name(string typed) =>
        !TextFilter.Unfit().IsMatch(typed) && TextFilter.newName(typed).Trim() is { Length: > 0 and <= CtlRegisterUI.LongestName } name
            ? name : throw new Refusal("verificationFailed");

    /// <summary>A short text as other players see it: without line breaks, colors and changes of direction, and cut off at the given length.</summary>
    public static string Line(string typed, int longest) => TextFilter.name(typed).Trim() is var text && text.Length > longest ? text[..longest] : text;

    /// <summary>
    /// A longer text as other players see it. Line breaks, which pasted texts may hold, become spaces, so that a few words can't take up many lines.
    /// </summary>
    public static string OnOneLine(string typed) => Breaks().Replace(typed, " ");

    [GeneratedRegex(@"[\p{Cc}\u2028\u2029]+")]
    private static partial Regex Breaks();

    /// <summary>
    /// Cleans a whole tree, given as JSON: an escaped quotation mark becomes an apostrophe, and all backslashes and characters beyond U+FFFF are removed.
    /// </summary>
    public static string Clean(string tree)
    {
        var at = tree.AsSpan().IndexOfAny(unwelcome);
        if (at < 0) return tree;
        var clean = new StringBuilder(tree, 0, at, tree.Length);
        for (; at < tree.Length; at++)
        {
            var letter = tree[at];
            if (char.IsSurrogate(letter)) continue;
            if (letter != '\\') clean.Append(letter);
            else if (++at < tree.Length && tree[at] != '\\' && !char.IsSurrogate(tree[at])) clean.Append(tree[at] == '"' ? '\'' : tree[at]);
        }
        return clean.ToString();
    }
}
