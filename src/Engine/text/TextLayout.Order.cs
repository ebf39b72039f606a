namespace Quorvel.Engine;

/// <summary>
/// Places typed text of right-to-left scripts. The list of letters keeps the order in which they were typed, and only their places on the line
/// change.
/// </summary>
internal sealed partial class TextLayout
{
    private byte[] levels = [];
    private int[] order = [];

    /// <summary>True when the letters are in the order in which they were typed, but some of them run from right to left.</summary>
    public bool Mixed { get; private set; }

    /// <summary>Whether the line that contains the index is a right-to-left line. Such a line may also contain words in other scripts.</summary>
    public bool IsLineFromRight(int index)
    {
        if (!Mixed) return false;
        ref readonly var line = ref lines[LineOf(LetterAt(index))];
        return IsFromRight(line.First, line.End);
    }

    private bool IsFromRight(int start, int end)
    {
        for (var at = start; at < end; at++)
            if (letters[at].Level == 0 && letters[at].Glyph.Kind != CharacterKind.NewLine) return false;
        return end > start;
    }

    /// <summary>The text with its letters joined. Where a letter has merged with the one before it, there is '\0'.</summary>
    private ReadOnlySpan<char> Join(string text, Func<ReadOnlySpan<char>, bool> isFromRight)
    {
        if (!Mixed) return text;
        var joined = text.ToCharArray();
        if (levels.Length < joined.Length) levels = new byte[joined.Length * 2];
        foreach (var line in text.AsSpan().Split('\n')) RightToLeftOrder.Level(joined.AsSpan(line), levels.AsSpan(line), isFromRight(text.AsSpan(line)));
        ArabicLetters.Join(joined);
        return joined;
    }

    /// <summary>
    /// Lam and alef are drawn as a single character. Each of the two letters gets half of its width, so that the caret can stand between them.
    /// </summary>
    private void ShareWithLam(ref Letter alef)
    {
        var at = letterCount - 1;
        while (at > 0 && letters[at].Glyph.Kind == CharacterKind.Mark) at--;
        ref var lam = ref letters[at];
        (alef.Glyph, lam.Glyph) = (lam.Glyph, alef.Glyph);
        alef.Advance = lam.Advance /= 2;
    }

    /// <summary>
    /// Places the letters of a line from left to right. For each level that <see cref="RightToLeftOrder.Level"/> has found, from the highest down, each
    /// run of letters at that level or a higher one is reversed.
    /// </summary>
    private void Order(in Line line)
    {
        var end = line.End;
        while (line.Soft && end > line.First && letters[end - 1].Glyph.Kind == CharacterKind.Space) end--;
        var count = end - line.First;
        if (order.Length < count) order = new int[count * 2];
        for (var at = 0; at < count; at++) order[at] = line.First + at;
        for (var level = RightToLeftOrder.ToLeft + 1; level > 0; level--)
            for (var at = 0; at < count; at++)
            {
                var start = at;
                while (at < count && letters[order[at]].Level >= level) at++;
                Array.Reverse(order, start, at - start);
            }
        var x = 0f;
        for (var at = 0; at < count; at++)
        {
            letters[order[at]].X = x;
            x += letters[order[at]].Advance;
        }
        // The space at which the line was wrapped is placed outside the line, at its end.
        var left = 0f;
        for (var at = end; at < line.End; at++)
        {
            if (letters[at].Level == RightToLeftOrder.ToLeft) letters[at].X = left -= letters[at].Advance;
            else (letters[at].X, x) = (x, x + letters[at].Advance);
        }
    }
}
