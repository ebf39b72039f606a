using System.Text;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>
/// A text taken apart into characters and broken into lines. All its measures are for letters of size 1, so the lines
/// are the same at every scale of the window.
/// </summary>
internal sealed partial class TextLayout
{
    /// <summary>What rounding may add up to along a line, so that a box as wide as its text holds it.</summary>
    private const float Tolerance = 0.01f;

    private const float TailSize = 0.72f;

    /// <summary>Width of a line from which its text is a sentence.</summary>
    private const float ShortestEven = 12;

    private readonly List<Ink> inks = [];
    private readonly Stack<SKColor?> outerColors = [];
    private Letter[] letters = [];
    private int letterCount;
    private Line[] lines = [];
    private int lineCount;
    private JapanesePhrases phrases;

    /// <summary>A line had to end inside a Japanese phrase.</summary>
    private bool phraseCut;

    /// <summary>A character in its place: the x counts from the start of its line.</summary>
    private struct Letter
    {
        public Glyph Glyph;
        public int Index;
        public float X;

        /// <summary>Way to the next letter, which may stand closer than the glyph alone would have it.</summary>
        public float Advance;

        /// <summary>0 is the text's own, 1 the first of <see cref="inks"/>.</summary>
        public int Ink;

        /// <summary>A Japanese phrase begins here.</summary>
        public bool Begins;

        /// <summary>What <see cref="RightToLeftOrder.Level"/> says of it, in a text that stands as it was typed.</summary>
        public byte Level;
    }

    /// <summary>A colour of its own, or none, and a size in shares of the text's.</summary>
    public readonly record struct Ink(SKColor? Color, bool Pale, float Size);

    /// <summary>Letters from First up to, not with, End.</summary>
    private record struct Line(int First, int End, float Width, bool Soft);

    public int LineCount => lineCount;

    /// <summary>Most of it is of a script that runs to the left.</summary>
    public bool RunsLeft => letterCount > 0 && IsReversed(0, letterCount);

    /// <summary>Width of the widest line.</summary>
    public float Width { get; private set; }

    public float WidthOf(int line) => lines[line].Width;

    /// <summary>Width that it takes without wrapping.</summary>
    public float UnwrappedWidth { get; private set; }

    /// <summary>True when a word was longer than a line.</summary>
    public bool WordCut { get; private set; }

    /// <param name="tail">So many characters up to the last digit are small and pale: an Arabic line has its words behind the time.</param>
    /// <param name="paleZeros">What says nothing but zero is pale, in "0m : 11s" the minutes alone, in "354 -0" the coloured part.</param>
    public void Read(string text, FontRole role, bool tags, int tail = 0, bool paleZeros = false)
    {
        Mixed = false;
        ReadLetters(text, role, tags, tail, paleZeros);
    }

    /// <summary>Reads what a player types: its characters keep their order, and are drawn joined and in the order of their scripts.</summary>
    /// <param name="fromRight">Its lines run to the left even when they begin with a foreign word.</param>
    public void ReadTyped(string text, FontRole role, bool fromRight)
    {
        ReadLetters(Join(text, fromRight), role, tags: false, tail: 0, paleZeros: false);
        // Words don't jump to the next line while more is written.
        phrases = default;
    }

    private void ReadLetters(ReadOnlySpan<char> text, FontRole role, bool tags, int tail, bool paleZeros)
    {
        letterCount = 0;
        inks.Clear();
        UnwrappedWidth = 0;
        if (letters.Length < text.Length) letters = new Letter[Math.Max(text.Length, 8)];
        outerColors.Clear();
        phrases = default;
        SKColor? own = null;
        var (begins, pale, size) = (true, false, 1f);
        var tailEnd = tail > 0 ? text.Length : 0;
        while (tailEnd > 0 && !char.IsDigit(text[tailEnd - 1])) tailEnd--;
        var width = 0f;
        for (var at = 0; at < text.Length;)
        {
            if (tags && text[at] == '<' && ColorTag.Read(text[at..], out var color) is > 0 and var tag)
            {
                at += tag;
                if (color is null)
                {
                    outerColors.TryPop(out own);
                }
                else
                {
                    outerColors.Push(own);
                    own = color;
                }
                begins = true;
                continue;
            }
            if (at >= tailEnd - tail && at < tailEnd) (pale, size) = (true, TailSize);
            else if (size != 1) (pale, size) = (false, 1);
            else if (paleZeros && (begins || text[at] == ':')) pale = IsZero(text[at..]);
            begins = false;
            var ink = InkOf(own, pale, size);
            Rune.DecodeFromUtf16(text[at..], out var rune, out var length);
            var glyph = Glyph.Of(role, rune.Value == '\t' ? ' ' : rune.Value);
            // « French quotes » keep their inner space.
            if (glyph.Kind == CharacterKind.Space && letterCount > 0 && letters[letterCount - 1].Glyph.Kind == CharacterKind.Opening) glyph = Glyph.Of(role, Characters.NoBreakSpace);
            if (letterCount > 0 && size == 1) width += MoveCloser(ref letters[letterCount - 1], glyph);
            letters[letterCount] = new Letter { Glyph = glyph, Index = at, Advance = glyph.Advance * size, Ink = ink, Level = Mixed ? levels[at] : (byte)0 };
            letters[letterCount].Begins = phrases.Begins(rune.Value, at + length < text.Length ? text[at + length] : 0);
            if (Mixed && rune.Value == 0) ShareWithLam(ref letters[letterCount]);
            letterCount++;
            width = glyph.Kind == CharacterKind.NewLine ? 0 : width + glyph.Advance * size;
            UnwrappedWidth = Math.Max(UnwrappedWidth, width);
            at += length;
        }
    }

    /// <summary>Breaks the lines at that width, which may be infinite.</summary>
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

    /// <summary>Breaks the lines at that width or before, so that all are about as long: no last word stands alone. Labels are left as they are.</summary>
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

    /// <summary>Japanese lines end between phrases where that takes no more of them.</summary>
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

    /// <summary>Arabic that is ordered for drawing from the left begins at its right end: its first line takes the last words.</summary>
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
                    // Foreign words run to the right: those side by side stay together.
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
            // The space between two lines hangs out on the left.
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

    /// <summary>Only a text that was joined and ordered beforehand holds joined forms; players' own holds plain letters.</summary>
    private bool IsReversed(int start, int end)
    {
        var joined = 0;
        for (var at = start; at < end; at++) joined += letters[at].Glyph.IsJoinedArabic ? 1 : 0;
        return joined * 3 > end - start;
    }

    private static float MoveCloser(ref Letter left, Glyph right)
    {
        if (left.Glyph.Face != right.Face || left.Glyph.IsJoinedArabic || !left.Glyph.Visible || !right.Visible) return 0;
        var change = right.Face.Kerning.Between(left.Glyph.Id, right.Id);
        left.Advance += change;
        return change;
    }

    private static bool IsForeign(Glyph glyph) => glyph is { Kind: CharacterKind.Letter, IsJoinedArabic: false };

    private int InkOf(SKColor? color, bool pale, float size)
    {
        var ink = new Ink(color, pale, size);
        if (ink == default(Ink) with { Size = 1 }) return 0;
        var known = inks.IndexOf(ink);
        if (known >= 0) return known + 1;
        inks.Add(ink);
        return inks.Count;
    }

    /// <summary>Whether the numbers up to the next colon or tag are all zero, and there are some.</summary>
    private static bool IsZero(ReadOnlySpan<char> text)
    {
        var zero = false;
        for (var at = 0; at < text.Length && (at == 0 || text[at] != ':'); at++)
        {
            if (text[at] == '<' && ColorTag.Read(text[at..], out _) > 0) break;
            if (text[at] == '0') zero = true;
            else if (char.IsDigit(text[at])) return false;
        }
        return zero;
    }

    private void Add(Line line)
    {
        if (lineCount == lines.Length) Array.Resize(ref lines, Math.Max(1, lineCount * 2));
        lines[lineCount++] = line;
        Width = Math.Max(Width, line.Width);
    }
}
