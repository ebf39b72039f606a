namespace Quorvel.Engine;

/// <summary>
/// The order in which the characters of a right-to-left line are drawn, starting from the left. By the Unicode rules, letters run to the
/// left, but numbers and words of other scripts within the line keep their own direction.
/// </summary>
public static class RightToLeftOrder
{
    /// <summary>The level of letters that run to the left.</summary>
    public const byte ToLeft = 1;

    private enum Kind : byte { Left, Right, Arabic, Number, ArabicNumber, Sign, Unit, Separator, Neutral }

    public static bool IsRightToLeft(char letter) =>
        letter is >= '\u0590' and <= '\u08FF' or >= '\uFB1D' and <= '\uFDFF' or >= '\uFE70' and <= '\uFEFC';

    /// <summary>True when a part of the text is in a right-to-left script.</summary>
    public static bool IsIn(ReadOnlySpan<char> text)
    {
        if (!text.ContainsAnyInRange('\u0590', '\uFEFC')) return false;
        foreach (var letter in text)
            if (IsRightToLeft(letter)) return true;
        return false;
    }

    /// <summary>
    /// True when the text has right-to-left letters that are still in the order in which they were typed. If any letter is already joined, the text is taken
    /// to be ready for drawing. Only a joined lam and alef says nothing, because some keyboards type it.
    /// </summary>
    public static bool IsTyped(ReadOnlySpan<char> text)
    {
        if (!text.ContainsAnyInRange('\u0590', '\uFEFC')) return false;
        var typed = false;
        foreach (var letter in text)
        {
            if (ArabicLetters.IsJoined(letter) && letter < '\uFEF5') return false;
            typed |= IsRightToLeft(letter) && char.IsLetter(letter);
        }
        return typed;
    }

    /// <summary>
    /// Fills "order" with the indices of the line's characters, in the order in which they are drawn from left to right. In parts that run to
    /// the left, brackets are replaced with their mirrored form.
    /// </summary>
    public static void Arrange(Span<char> line, Span<int> order)
    {
        Span<byte> levels = line.Length <= 512 ? stackalloc byte[line.Length] : new byte[line.Length];
        Resolve(line, levels);

        // The characters are reversed, except within parts that run to the right. A mark then comes before its letter, as fonts expect: they
        // draw a mark onto the next character.
        var place = 0;
        for (var end = line.Length; end > 0;)
        {
            var start = end - 1;
            if (levels[start] == ToLeft) start -= start > 0 && char.IsLowSurrogate(line[start]) ? 1 : 0;
            else while (start > 0 && levels[start - 1] != ToLeft) start--;
            for (var at = start; at < end; at++) order[place++] = at;
            end = start;
        }
    }

    /// <summary>
    /// Finds the level of each character in a line that is still in its typed order: 0 if it runs to the right, <see cref="ToLeft"/> if it
    /// runs to the left, and <see cref="ToLeft"/> + 1 in numbers and foreign words within text that runs to the left. In parts that run to
    /// the left, brackets are replaced with their mirrored form.
    /// </summary>
    /// <param name="fromRight">Whether the line itself runs to the left. If not, only its right-to-left words do.</param>
    public static void Level(Span<char> line, Span<byte> levels, bool fromRight)
    {
        if (fromRight)
        {
            Resolve(line, levels);
            return;
        }
        levels.Clear();
        for (var start = 0; start < line.Length; start++)
        {
            if (!IsRightToLeft(line[start])) continue;
            var (end, at) = (start + 1, start + 1);
            for (; at < line.Length && KindOf(line[at]) != Kind.Left; at++)
                if (IsRightToLeft(line[at])) end = at + 1;
            // A colored name ends where its color does, even if its last word is a number.
            if (line[..at].EndsWith("</")) end = at - 2;
            Resolve(line[start..end], levels[start..end]);
            start = end;
        }
    }

    /// <summary>True when the first letter of the line is in a right-to-left script.</summary>
    public static bool BeginsRight(ReadOnlySpan<char> line)
    {
        foreach (var letter in line)
            if (KindOf(letter) is Kind.Left or Kind.Right or Kind.Arabic) return KindOf(letter) != Kind.Left;
        return false;
    }

    /// <summary>True when the line is a sentence in a right-to-left script, which may also contain numbers and a few foreign words.</summary>
    public static bool IsSentence(ReadOnlySpan<char> line)
    {
        var surplus = 0;
        foreach (var letter in line) surplus += KindOf(letter) switch { Kind.Right or Kind.Arabic => 1, Kind.Left => -1, _ => 0 };
        return surplus > 0 && BeginsRight(line);
    }

    private static void Resolve(Span<char> line, Span<byte> levels)
    {
        Span<Kind> kinds = line.Length <= 512 ? stackalloc Kind[line.Length] : new Kind[line.Length];
        for (var at = 0; at < line.Length; at++) kinds[at] = IsAttached(line[at]) && at > 0 ? kinds[at - 1] : KindOf(line[at]);
        ResolveNumbers(kinds);
        ResolveBrackets(line, kinds);
        ResolveNeutrals(kinds);
        for (var at = 0; at < line.Length; at++)
        {
            if (kinds[at] == Kind.Right) line[at] = Mirror(line[at]);
            levels[at] = kinds[at] == Kind.Right ? ToLeft : (byte)(ToLeft + 1);
        }
    }

    private static char Mirror(char letter)
    {
        const string Pairs = "()[]{}<>«»‹›";
        var at = Pairs.IndexOf(letter);
        return at < 0 ? letter : Pairs[at ^ 1];
    }

    /// <summary>True for marks and for the second half of a surrogate pair, which always stay with the character before them.</summary>
    private static bool IsAttached(char letter) => ArabicLetters.IsMark(letter) || char.IsLowSurrogate(letter);

    private static Kind KindOf(char letter) => letter switch
    {
        >= '0' and <= '9' or >= '\u06F0' and <= '\u06F9' => Kind.Number,
        >= '\u0660' and <= '\u0669' or '\u066B' or '\u066C' => Kind.ArabicNumber,
        '+' or '-' or '\u2212' => Kind.Sign,
        '%' or '#' or '$' or '€' or '£' or '¥' or '°' or '±' or '\u066A' => Kind.Unit,
        ',' or '.' or ':' or '/' or '\u00A0' or '\u060C' => Kind.Separator,
        >= '\u0590' and <= '\u05FF' or >= '\uFB1D' and <= '\uFB4F' => Kind.Right,
        '\u061B' or '\u061F' => Kind.Arabic,
        _ when IsRightToLeft(letter) => Kind.Arabic,
        _ when char.IsLetter(letter) => Kind.Left,
        _ => Kind.Neutral,
    };

    /// <summary>
    /// Leaves only the kinds Left, Right, Number, ArabicNumber and Neutral. Signs, units and separators become part of the number next to
    /// them, or neutral.
    /// </summary>
    private static void ResolveNumbers(Span<Kind> kinds)
    {
        var strong = Kind.Right;
        for (var at = 0; at < kinds.Length; at++)
        {
            if (kinds[at] is Kind.Left or Kind.Right or Kind.Arabic) strong = kinds[at];
            else if (kinds[at] == Kind.Number && strong == Kind.Arabic) kinds[at] = Kind.ArabicNumber;
        }

        for (var at = 1; at < kinds.Length - 1; at++)
        {
            var between = kinds[at - 1] == kinds[at + 1] ? kinds[at - 1] : Kind.Neutral;
            if ((kinds[at] == Kind.Separator && between is Kind.Number or Kind.ArabicNumber) || (kinds[at] == Kind.Sign && between == Kind.Number))
                kinds[at] = between;
        }

        for (var at = 1; at < kinds.Length; at++)
            if (kinds[at] == Kind.Unit && kinds[at - 1] == Kind.Number) kinds[at] = Kind.Number;
        for (var at = kinds.Length - 2; at >= 0; at--)
            if (kinds[at] == Kind.Unit && kinds[at + 1] == Kind.Number) kinds[at] = Kind.Number;

        strong = Kind.Right;
        for (var at = 0; at < kinds.Length; at++)
        {
            if (kinds[at] == Kind.Arabic) kinds[at] = Kind.Right;
            if (kinds[at] is Kind.Left or Kind.Right) strong = kinds[at];
            else if (kinds[at] == Kind.Number && strong == Kind.Left) kinds[at] = Kind.Left;
            else if (kinds[at] is Kind.Sign or Kind.Unit or Kind.Separator) kinds[at] = Kind.Neutral;
        }
    }

    /// <summary>
    /// Gives brackets the direction of the line or, if they belong to a foreign phrase, that of the phrase.
    /// </summary>
    private static void ResolveBrackets(ReadOnlySpan<char> line, Span<Kind> kinds)
    {
        for (var open = 0; open < line.Length; open++)
        {
            if (line[open] is not ('(' or '[' or '{') || kinds[open] != Kind.Neutral) continue;
            var close = Closing(line, open);
            if (close < 0) continue;
            var direction = Kind.Neutral;
            foreach (var kind in kinds[(open + 1)..close])
            {
                if (kind == Kind.Left) direction = StrongBefore(kinds, open);
                if (kind is Kind.Neutral or Kind.Left) continue;
                direction = Kind.Right;
                break;
            }

            kinds[open] = kinds[close] = direction;
        }
    }

    private static int Closing(ReadOnlySpan<char> line, int open)
    {
        var (depth, close) = (0, Mirror(line[open]));
        for (var at = open; at < line.Length; at++)
        {
            if (line[at] == line[open]) depth++;
            else if (line[at] == close && --depth == 0) return at;
        }

        return -1;
    }

    private static Kind StrongBefore(ReadOnlySpan<Kind> kinds, int at)
    {
        while (--at >= 0)
            if (kinds[at] != Kind.Neutral) return kinds[at] == Kind.Left ? Kind.Left : Kind.Right;
        return Kind.Right;
    }

    /// <summary>
    /// Gives neutral characters the direction of the line or, between two foreign words, that of the words.
    /// </summary>
    private static void ResolveNeutrals(Span<Kind> kinds)
    {
        for (var at = 0; at < kinds.Length; at++)
        {
            if (kinds[at] != Kind.Neutral) continue;
            var end = at;
            while (end < kinds.Length && kinds[end] == Kind.Neutral) end++;
            var foreign = at > 0 && kinds[at - 1] == Kind.Left && end < kinds.Length && kinds[end] == Kind.Left;
            kinds[at..end].Fill(foreign ? Kind.Left : Kind.Right);
            at = end - 1;
        }
    }
}
