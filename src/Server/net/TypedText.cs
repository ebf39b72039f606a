using System.Buffers;
using System.Text;
using System.Text.RegularExpressions;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// Texts go back to clients as they came, and clients read no escapes: one quote typed by a player would break the replies of everybody
/// who reads it. So escapes end here, and with them characters beyond the basic plane, which clients can't show.
/// </summary>
internal static partial class TypedText
{
    private static readonly SearchValues<char> unwelcome =
        SearchValues.Create(['\\', .. Enumerable.Range(0xD800, 0x800).Select(code => (char)code)]);

    /// <summary>A request's secret tree, and the number that its client gave it; 0 for none.</summary>
    public static (BSONObject Tree, uint Number) Open(byte[] secret, byte[] key, Bounds bounds)
    {
        var packed = Cipher.Decrypt(secret, key);
        using var text = Gzip.UnpackText(packed, bounds.Text);
        var sound = text.Text.ContainsAny(unwelcome) ? Clean(text.ToString()) : text.Text;
        bounds.Check(sound);
        return (new(sound), Gzip.Number(packed));
    }

    /// <summary>The name of a player or a brotherhood as it was typed: others read it in the midst of texts, which it can't color, reverse or break.</summary>
    public static string Name(string typed) =>
        string.IsNullOrWhiteSpace(typed) || typed.Length > CtlRegisterUI.LongestName || Unfit().IsMatch(typed) ? throw new Refusal("verificationFailed") : typed;

    /// <summary>A short text as others may read it: what would color, reverse or break it is removed, and so is whatever is too long.</summary>
    public static string Line(string typed, int longest) => Unfit().Replace(typed, "").Trim() is var text && text.Length > longest ? text[..longest] : text;

    [GeneratedRegex(@"[\p{Cc}\u2028\u2029\u061C\u200E\u200F\u202A-\u202E\u2066-\u2069]|</?color", RegexOptions.IgnoreCase | RegexOptions.CultureInvariant)]
    private static partial Regex Unfit();

    /// <summary>The text of a whole tree: escaped quotes become single ones, backslashes go.</summary>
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
