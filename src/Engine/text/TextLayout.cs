using System.Text;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>
/// A text that is split into characters and broken into lines. All measurements are for letters of size 1, so the
/// lines are the same at every scale of the window.
/// </summary>
internal sealed partial class TextLayout
{
    private const float TailSize = 0.72f;

    private readonly List<Ink> inks = [];
    [ThreadStatic] private static Stack<SKColor?>? outerColors;
    private Letter[] letters = [];
    private int letterCount;
    private JapanesePhrases phrases;

    /// <summary>A character and its place. X is measured from the left end of its line.</summary>
    private struct Letter
    {
        public Glyph Glyph;
        public int Index;
        public float X;

        /// <summary>The distance to the next letter, kerning included.</summary>
        public float Advance;

        /// <summary>0 is the text's own ink, and 1 the first one in <see cref="inks"/>.</summary>
        public int Ink;

        /// <summary>True when a Japanese phrase begins here.</summary>
        public bool Begins;

        /// <summary>The level from <see cref="RightToLeftOrder.Level"/> if the text is <see cref="Mixed"/>, otherwise 0.</summary>
        public byte Level;
    }

    /// <summary>
    /// How a part of the text is drawn. Color is null for the text's own color, and Size is a share of the text's size.
    /// </summary>
    public readonly record struct Ink(SKColor? Color, bool Pale, float Size);

    public int LineCount => lineCount;

    /// <summary>Whether the text is read from right to left.</summary>
    public bool RunsLeft => letterCount > 0 && (Mixed ? IsFromRight(0, letterCount) : IsReversed(0, letterCount));

    /// <summary>The characters for which the system's fonts still have to be searched. Null if there are none.</summary>
    public List<int>? Unknown { get; private set; }

    /// <summary>Width of the widest line.</summary>
    public float Width { get; private set; }

    public float WidthOf(int line) => lines[line].Width;

    public float UnwrappedWidth { get; private set; }

    /// <summary>True when a word was longer than a line.</summary>
    public bool WordCut { get; private set; }

    /// <param name="tags">
    /// False for what a player typed: it may be a sentence that runs from right to left. In any other text, only single words do, such as a player's name.
    /// </param>
    /// <param name="tail">
    /// How many characters are drawn small and pale, such as the hundredths of a countdown. They end with the text's last digit, which in
    /// Arabic may be followed by words.
    /// </param>
    /// <param name="paleZeros">True to draw a part pale if its number is zero, such as the minutes in "0m : 11s" or the colored part in "354 -0".</param>
    public void Read(string text, FontRole role, bool tags, int tail = 0, bool paleZeros = false)
    {
        Mixed = RightToLeftOrder.IsTyped(text);
        ReadLetters(Join(text, tags ? static _ => false : RightToLeftOrder.IsSentence), role, tags, tail, paleZeros);
    }

    /// <summary>
    /// Reads a text that a player types. The list of letters keeps the order in which they were typed, even where the text runs to the left.
    /// </summary>
    /// <param name="fromRight">True if the lines run to the left even if their first word is, for example, English.</param>
    public void ReadTyped(string text, FontRole role, bool fromRight)
    {
        Mixed = RightToLeftOrder.IsIn(text);
        ReadLetters(Join(text, line => fromRight || RightToLeftOrder.BeginsRight(line)), role, tags: false, tail: 0, paleZeros: false);
        // Lines of typed text may end inside a Japanese phrase. Otherwise, words would jump to the next line while the player is writing.
        phrases = default;
    }

    private void ReadLetters(ReadOnlySpan<char> text, FontRole role, bool tags, int tail, bool paleZeros)
    {
        letterCount = 0;
        inks.Clear();
        UnwrappedWidth = 0;
        Unknown = null;
        if (letters.Length < text.Length) letters = new Letter[Math.Max(text.Length, 8)];
        outerColors ??= [];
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
            // The small digits at the end are hundredths of a second. After a colon, they would look like seconds.
            if (size != 1 && rune.Value == ':') rune = new Rune('.');
            var glyph = Glyph.Of(role, rune.Value == '\t' ? ' ' : rune.Value);
            if (glyph.IsUnknown) (Unknown ??= []).Add(rune.Value);
            // The space inside « French quotes » can't end a line.
            if (glyph.Kind == CharacterKind.Space && letterCount > 0 && letters[letterCount - 1].Glyph.Kind == CharacterKind.Opening)
                glyph = Glyph.Of(role, Characters.NoBreakSpace);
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

    private static float MoveCloser(ref Letter left, Glyph right)
    {
        if (left.Glyph.Face != right.Face || left.Glyph.IsJoinedArabic || !left.Glyph.Visible || !right.Visible) return 0;
        var change = right.Face.Kerning.Between(left.Glyph.Id, right.Id);
        left.Advance += change;
        return change;
    }

    private int InkOf(SKColor? color, bool pale, float size)
    {
        var ink = new Ink(color, pale, size);
        if (ink == default(Ink) with { Size = 1 }) return 0;
        var known = inks.IndexOf(ink);
        if (known >= 0) return known + 1;
        inks.Add(ink);
        return inks.Count;
    }

    /// <summary>Whether the text has digits before the next colon or tag, and all of them are 0.</summary>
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
}
