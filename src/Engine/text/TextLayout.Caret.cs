namespace Quorvel.Engine;

/// <summary>
/// Finds the place of the caret for an index, and the index for a place. Indices count all characters of the text, including tags. Between
/// a word that runs to the right and one that runs to the left, the caret has two possible places: after the first word or, if it is
/// "ahead", before the second one.
/// </summary>
internal sealed partial class TextLayout
{
    /// <summary>The line of the caret and its x on that line. Where a line was wrapped, the caret is at the start of the next one.</summary>
    public (int Line, float X) CaretAt(int index, bool ahead)
    {
        var at = LetterAt(index);
        var line = LineOf(at);
        return (line, XOf(lines[line], at, ahead));
    }

    public int IndexAt(int lineIndex, float x, int textLength, out bool ahead)
    {
        ref readonly var line = ref lines[lineIndex];
        var (nearest, least) = (-1, float.PositiveInfinity);
        for (var at = line.First; at < line.End; at++)
        {
            ref readonly var letter = ref letters[at];
            var away = Math.Max(0, Math.Max(letter.X - x, x - letter.X - letter.Advance));
            if (letter.Advance > 0 && away < least) (nearest, least) = (at, away);
        }
        ahead = false;
        if (nearest < 0) return EndOf(line, textLength);
        ahead = x < letters[nearest].X + letters[nearest].Advance / 2 != RunsToLeft(letters[nearest]);
        return ahead ? letters[nearest].Index : Behind(line, nearest, textLength);
    }

    /// <summary>Moves a caret by one letter to the left or right on its line. Returns false if the line ends there.</summary>
    public bool Step(ref int index, ref bool ahead, bool right, int textLength)
    {
        var at = LetterAt(index);
        ref readonly var line = ref lines[LineOf(at)];
        var x = XOf(line, at, ahead);
        var (nearest, least) = (-1, float.PositiveInfinity);
        // The place after the last character of a wrapped line belongs to the next line, so it is left out.
        for (at = line.First; at < line.End - (line.Soft ? 1 : 0); at++)
        {
            var away = right ? letters[at].X - x : x - letters[at].X - letters[at].Advance;
            if (letters[at].Advance > 0 && away > -Tolerance && away < least) (nearest, least) = (at, away);
        }
        if (nearest < 0) return false;
        ahead = right == RunsToLeft(letters[nearest]);
        index = ahead ? letters[nearest].Index : Behind(line, nearest, textLength);
        return true;
    }

    public int LineStart(int index)
    {
        ref readonly var line = ref lines[LineOf(LetterAt(index))];
        return line.First < line.End ? letters[line.First].Index : index;
    }

    public int LineEnd(int index, int textLength) => EndOf(lines[LineOf(LetterAt(index))], textLength);

    /// <summary>
    /// Finds the next piece of a selection on a line, and sets "start" to the end of that piece. Where the direction of the text changes, a
    /// new piece begins. Returns false if there are no more pieces.
    /// </summary>
    public bool Selected(int lineIndex, ref int start, int end, out float left, out float right)
    {
        ref readonly var line = ref lines[lineIndex];
        var first = Math.Max(LetterAt(start), line.First);
        var last = LetterAt(end);
        (left, right) = (0, 0);
        if (last <= first || first > line.End) return false;
        var next = first;
        while (next < Math.Min(last, line.End) && letters[next].Level == letters[first].Level) next++;
        left = XOf(line, first, ahead: true);
        right = XOf(line, next, ahead: false);
        if (next > first && RunsToLeft(letters[first])) (left, right) = (right, left);
        // A selected line break is shown as a narrow stripe.
        if (next == line.End && !line.Soft && last > line.End) right += 0.3f;
        start = next < line.End || line.Soft ? letters[next].Index : next < letterCount ? letters[next].Index + 1 : end;
        return right > left;
    }

    private static bool RunsToLeft(in Letter letter) => letter.Level == RightToLeftOrder.ToLeft;

    private int LetterAt(int index)
    {
        int low = 0, high = letterCount;
        while (low < high)
        {
            var middle = (low + high) / 2;
            if (letters[middle].Index < index) low = middle + 1;
            else high = middle;
        }
        return low;
    }

    private int LineOf(int letter)
    {
        for (var i = 0; i < lineCount; i++)
            if (letter >= lines[i].First && (letter < lines[i].End || (letter == lines[i].End && !lines[i].Soft))) return i;
        return lineCount - 1;
    }

    private float XOf(in Line line, int letter, bool ahead)
    {
        if (line.End == line.First) return 0;
        var before = letter < line.End && (ahead || letter == line.First);
        ref readonly var beside = ref letters[before ? letter : letter - 1];
        return before == RunsToLeft(beside) ? beside.X + beside.Advance : beside.X;
    }

    /// <summary>The index after a letter and its marks.</summary>
    private int Behind(in Line line, int letter, int textLength)
    {
        do letter++;
        while (letter < line.End && letters[letter].Glyph.Kind == CharacterKind.Mark);
        return letter < line.End ? letters[letter].Index : EndOf(line, textLength);
    }

    /// <summary>
    /// The last index in a line. After the last character of a wrapped line, the caret would belong to the next line, so it stays before
    /// that character, which is usually a space.
    /// </summary>
    private int EndOf(in Line line, int textLength) =>
        line.Soft ? letters[line.End - 1].Index
        : line.End < letterCount ? letters[line.End].Index
        : textLength;
}
