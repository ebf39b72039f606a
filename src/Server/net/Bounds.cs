using System.Buffers;

namespace Quorvel.Server;

/// <summary>
/// The limits for a request: how many bytes it may have when compressed, how many characters and fields when unpacked, and how long a single text in it may be.
/// After thirty days of play, a player's largest request has 19 KB, 84,000 characters and 5,600 fields.
/// </summary>
internal sealed record Bounds(int Packed, int Text, int Fields, int Line = 2000)
{
    /// <summary>The bounds for a session in which nobody has logged in yet.</summary>
    public static readonly Bounds Stranger = new(1 << 16, 1 << 19, 30_000);

    public static readonly Bounds Player = new(1 << 18, 1 << 20, 60_000);

    /// <summary>The bounds for messages over the two connections that stay open: to the chat and to the battle maps.</summary>
    public static readonly Bounds Message = new(1 << 13, 1 << 14, 100);

    private const int Deepest = 50;

    private static readonly SearchValues<char> marks = SearchValues.Create("\"{[,]}");

    /// <summary>Throws an exception if a request has too many fields or levels, or a text that is too long. Call this before parsing the request.</summary>
    public void Check(ReadOnlySpan<char> text)
    {
        var (depth, fields) = (0, 0);
        for (int at; (at = text.IndexOfAny(marks)) >= 0;)
        {
            var mark = text[at];
            text = text[(at + 1)..];
            if (mark == '"')
            {
                var length = text.IndexOf('"');
                if (length < 0) return;
                if (length > Line) throw new InvalidDataException("a text that is too long");
                text = text[(length + 1)..];
            }
            else if (mark is ']' or '}') depth--;
            else if (++fields > Fields) throw new InvalidDataException("a request with too many fields");
            else if (mark != ',' && ++depth > Deepest) throw new InvalidDataException("a request with too many levels");
        }
    }
}
