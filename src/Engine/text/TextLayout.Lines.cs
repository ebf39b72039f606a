namespace Quorvel.Engine;

/// <summary>Breaks the text into lines.</summary>
internal sealed partial class TextLayout
{
    /// <summary>How far a line may exceed its width. Without this, rounding errors could keep a text from fitting into a box of its own width.</summary>
    private const float Tolerance = 0.01f;

    /// <summary>
    /// The smallest width, in multiples of the font size, at which <see cref="BreakEvenly"/> makes lines equally long.
    /// Narrower boxes hold labels, whose lines may differ in length.
    /// </summary>
    private const float ShortestEven = 12;

    private Line[] lines = [];
    private int lineCount;

    /// <summary>True when a line had to end inside a Japanese phrase.</summary>
    private bool phraseCut;

    /// <summary>The letters of a line, from First to End (exclusive). Soft is true if the line was wrapped, and false if its paragraph ends there.</summary>
    private record struct Line(int First, int End, float Width, bool Soft);

    /// <summary>Breaks the text into lines of at most the given width, which may be infinite.</summary>
    public void Break(float width)
    {
        lineCount = 0;
        Width = 0;
        WordCut = phraseCut = false;
        width += Tolerance;
        var start = 0;
        for (var at = 0; at <= letterCount; at++)
        {
            if (at < letterCount && letters[at].Glyph.Kind != CharacterKind.NewLine) continue;
            if (!Mixed && IsReversed(start, at)) BreakReversed(start, at, width);
            else BreakParagraph(start, at, width);
            start = at + 1;
        }
        for (var line = 0; Mixed && line < lineCount; line++) Order(lines[line]);
    }

    /// <summary>
    /// Breaks the text into as few lines as the width allows, all about equally long, so that the last word doesn't
    /// get a line of its own. Below the width of <see cref="ShortestEven"/>, the lines may differ in length.
    /// </summary>
    public void BreakEvenly(float width)
    {
        Break(width);
        if (lineCount < 2 || WordCut || width < ShortestEven) return;
        var (count, cut, low) = (lineCount, phraseCut, width / 2);
        for (var step = 0; step < 6; step++)
        {
            var middle = (low + width) / 2;
            Break(middle);
            if (lineCount > count || WordCut || (phraseCut && !cut)) low = middle;
            else width = middle;
        }
        Break(width);
    }

    /// <summary>Breaks a paragraph into lines. Japanese lines end between two phrases if that doesn't need more lines.</summary>
    private void BreakParagraph(int start, int end, float width)
    {
        var before = (lineCount, Width, WordCut);
        Wrap(start, end, width, betweenPhrases: false);
        var count = lineCount;
        if (!phrases.Found || count < before.lineCount + 2) return;
        (lineCount, Width, WordCut) = before;
        Wrap(start, end, width, betweenPhrases: true);
        if (lineCount <= count) return;
        (lineCount, Width, WordCut) = before;
        Wrap(start, end, width, betweenPhrases: false);
        phraseCut = true;
    }

    private void Wrap(int start, int end, float width, bool betweenPhrases)
    {
        var first = start;
        while (true)
        {
            var x = 0f;
            var (mayEnd, phrase) = (first, first);
            var next = end;
            for (var at = first; at < end; at++)
            {
                ref var letter = ref letters[at];
                if (at > first && Characters.MayBreak(letters[at - 1].Glyph.Kind, letter.Glyph.Kind))
                {
                    mayEnd = at;
                    if (letter.Begins) phrase = at;
                }
                if (x + letter.Advance > width && at > first && letter.Glyph.Kind is not (CharacterKind.Space or CharacterKind.Mark))
                {
                    phraseCut |= betweenPhrases && phrase == first;
                    if (betweenPhrases && phrase > first) mayEnd = phrase;
                    next = mayEnd > first ? mayEnd : at;
                    WordCut |= mayEnd == first;
                    break;
                }
                letter.X = x;
                x += letter.Advance;
            }
            if (next == end)
            {
                Add(new Line(first, end, x, false));
                return;
            }
            var last = next;
            while (last > first && letters[last - 1].Glyph.Kind == CharacterKind.Space) last--;
            Add(new Line(first, next, last > first ? letters[last - 1].X + letters[last - 1].Advance : 0, true));
            first = next;
        }
    }

    /// <summary>
    /// Breaks Arabic text whose letters are already in the order in which they are drawn, from left to right. It is read from the right, so
    /// the letters at the end of the list make up the first line.
    /// </summary>
    private void BreakReversed(int start, int end, float width)
    {
        while (true)
        {
            var x = 0f;
            var mayEnd = end;
            var first = start;
            var beyond = letters[end - 1].Glyph;
            for (var at = end - 1; at >= start; at--)
            {
                var glyph = letters[at].Glyph;
                if (glyph.Kind != CharacterKind.Space)
                {
                    // Foreign words run from left to right. If a line ended between two of them, they would be read in the wrong order.
                    if (at < end - 1 && letters[at + 1].Glyph.Kind == CharacterKind.Space && !(IsForeign(glyph) && IsForeign(beyond))) mayEnd = at + 1;
                    beyond = glyph;
                }
                if (x + letters[at].Advance > width && at < end - 1 && glyph.Kind is not (CharacterKind.Space or CharacterKind.Mark))
                {
                    first = mayEnd < end ? mayEnd : at + 1;
                    WordCut |= mayEnd == end;
                    break;
                }
                x += letters[at].Advance;
            }
            var visible = first;
            if (first > start)
                while (visible < end && letters[visible].Glyph.Kind == CharacterKind.Space) visible++;
            // The blanks at which the line was broken are placed outside it, on its left.
            x = 0;
            for (var at = visible - 1; at >= first; at--) letters[at].X = x -= letters[at].Advance;
            x = 0;
            for (var at = visible; at < end; at++)
            {
                letters[at].X = x;
                x += letters[at].Advance;
            }
            Add(new Line(first, end, x, first > start));
            if (first == start) return;
            end = first;
        }
    }

    /// <summary>
    /// Whether the letters are already joined and in the order in which they are drawn. This is assumed if more than a third of them are joined
    /// Arabic letters. Where a player typed some of them, the text is <see cref="Mixed"/> instead.
    /// </summary>
    private bool IsReversed(int start, int end)
    {
        var joined = 0;
        for (var at = start; at < end; at++) joined += letters[at].Glyph.IsJoinedArabic ? 1 : 0;
        return joined * 3 > end - start;
    }

    private static bool IsForeign(Glyph glyph) => glyph is { Kind: CharacterKind.Letter, IsJoinedArabic: false };

    private void Add(Line line)
    {
        if (lineCount == lines.Length) Array.Resize(ref lines, Math.Max(1, lineCount * 2));
        lines[lineCount++] = line;
        Width = Math.Max(Width, line.Width);
    }
}
