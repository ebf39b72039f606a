namespace Quorvel.Engine;

/// <summary>Where the caret stands before a character, and the way back. Indices count the text's own characters, tags included.</summary>
internal sealed partial class TextLayout
{
    /// <summary>Line and x of the caret. Between two wrapped lines it stands at the start of the lower one.</summary>
    public (int Line, float X) CaretAt(int index)
    {
        var at = LetterAt(index);
        var line = LineOf(at);
        return (line, XOf(lines[line], at));
    }

    public int IndexAt(int lineIndex, float x, int textLength)
    {
        ref readonly var line = ref lines[lineIndex];
        for (var at = line.First; at < line.End; at++)
        {
            ref readonly var letter = ref letters[at];
            if (letter.Glyph.Kind != CharacterKind.Mark && x < letter.X + letter.Advance / 2) return letter.Index;
        }
        return EndOf(line, textLength);
    }

    public int LineStart(int index)
    {
        ref readonly var line = ref lines[LineOf(LetterAt(index))];
        return line.First < line.End ? letters[line.First].Index : index;
    }

    public int LineEnd(int index, int textLength) => EndOf(lines[LineOf(LetterAt(index))], textLength);

    /// <summary>The part of a line between two indices, or false when they leave it out.</summary>
    public bool Selected(int lineIndex, int start, int end, out float left, out float right)
    {
        ref readonly var line = ref lines[lineIndex];
        var first = Math.Max(LetterAt(start), line.First);
        var last = LetterAt(end);
        (left, right) = (0, 0);
        if (last <= first) return false;
        left = XOf(line, Math.Min(first, line.End));
        right = XOf(line, Math.Min(last, line.End));
        // A selected line break shows as a narrow stripe.
        if (!line.Soft && last > line.End && first <= line.End) right += 0.3f;
        return right > left;
    }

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

    private float XOf(in Line line, int letter) =>
        letter < line.End ? letters[letter].X
        : line.End > line.First ? letters[line.End - 1].X + letters[line.End - 1].Advance
        : 0;

    /// <summary>Behind a wrapped line's last character the caret would belong to the next line: it stays before that character, mostly a space.</summary>
    private int EndOf(in Line line, int textLength) =>
        line.Soft ? letters[line.End - 1].Index
        : line.End < letterCount ? letters[line.End].Index
        : textLength;
}
