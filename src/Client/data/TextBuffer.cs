/*
 * Collects characters in one rented array and hands them out as a span or a string. The appends
 * make sure that the free tail is large enough, growing the array if needed, then write there and
 * advance the length. Dispose gives the array back.
 */
using System.Globalization;
using System.Text;

namespace Quorvel.Client;

/// <summary>A text that can grow. Its memory is borrowed from a pool.</summary>
public sealed class TextBuffer : IDisposable
{
    private char[] chars = JobArrays<char>.Pool.Rent(256);
    private int length;

    /// <summary>
    /// The span points into the rented array, so it goes stale once an append grows the buffer or
    /// Dispose runs.
    /// </summary>
    public ReadOnlySpan<char> Text => chars.AsSpan(0, length);

    public void Append(char c)
    {
        if (length == chars.Length) Grow(1);
        chars[length++] = c;
    }

    public void Append(char c, int times)
    {
        for (; times > 0; times--) Append(c);
    }

    public void Append(ReadOnlySpan<char> text)
    {
        if (text.Length > chars.Length - length) Grow(text.Length);
        text.CopyTo(chars.AsSpan(length));
        length += text.Length;
    }

    public void Append(long number)
    {
        // The longest value, -9223372036854775808, takes 20 characters, so TryFormat can't run out
        // of room.
        if (chars.Length - length < 20) Grow(20);
        number.TryFormat(chars.AsSpan(length), out var written, provider: CultureInfo.InvariantCulture);
        length += written;
    }

    /// <summary>Appends a part of a UTF-8 text. The decoder puts together letters that are split between parts.</summary>
    public void Append(ReadOnlySpan<byte> part, Decoder letters)
    {
        // The decoder may hold bytes back from the part before: if a four-byte letter is split 3 +
        // 1, the last byte alone yields two chars.
        var most = part.Length + 1;
        if (chars.Length - length < most) Grow(most);
        length += letters.GetChars(part, chars.AsSpan(length), flush: false);
    }

    /// <summary>Removes every occurrence of either character.</summary>
    public void Remove(char a, char b)
    {
        var kept = Text.IndexOfAny(a, b);
        if (kept < 0) return;
        for (var at = kept; at < length; at++)
            if (chars[at] != a && chars[at] != b) chars[kept++] = chars[at];
        length = kept;
    }

    private void Grow(int more)
    {
        var larger = JobArrays<char>.Pool.Rent(Math.Max(chars.Length * 2, length + more));
        Text.CopyTo(larger);
        JobArrays<char>.Pool.Return(chars);
        chars = larger;
    }

    public override string ToString() => new(Text);

    public void Dispose()
    {
        JobArrays<char>.Pool.Return(chars);
        (chars, length) = ([], 0);
    }
}
