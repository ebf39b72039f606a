using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>Converts the lines to text blobs, one for each ink.</summary>
internal sealed partial class TextLayout
{
    /// <summary>The height of capital letters as a share of the text's size, for all typefaces. Capital letters are centered in their line.</summary>
    private const float CapitalHeight = 0.714f;

    [ThreadStatic] private static SKTextBlobBuilder? builder;
    [ThreadStatic] private static ushort[]? glyphs;
    [ThreadStatic] private static SKPoint[]? places;

    [ThreadStatic] private static List<Face>? faces;

    /// <summary>
    /// Makes the text blob for an ink, or returns null if nothing visible has that ink. The blob's origin is at the top of the first line.
    /// Depending on <paramref name="alignment"/> (0, 0.5 or 1), it is at the left, in the middle or at the right of the lines.
    /// </summary>
    public SKTextBlob? Blob(int ink, float size, float lineHeight, float alignment)
    {
        faces ??= [];
        faces.Clear();
        for (var at = 0; at < letterCount; at++)
        {
            ref readonly var letter = ref letters[at];
            if (letter.Ink == ink && letter.Glyph.Visible && !faces.Contains(letter.Glyph.Face)) faces.Add(letter.Glyph.Face);
        }
        if (faces.Count == 0) return null;
        if (glyphs is null || glyphs.Length < letterCount) (glyphs, places) = (new ushort[letterCount * 2], new SKPoint[letterCount * 2]);
        builder ??= new SKTextBlobBuilder();
        var letterSize = size * Look(ink).Size;
        foreach (var face in faces)
        {
            var count = 0;
            for (var row = 0; row < lineCount; row++)
            {
                ref readonly var line = ref lines[row];
                var y = row * lineHeight + (lineHeight + CapitalHeight * size) / 2;
                for (var at = line.First; at < line.End; at++)
                {
                    ref readonly var letter = ref letters[at];
                    if (letter.Ink != ink || letter.Glyph.Face != face || !letter.Glyph.Visible) continue;
                    glyphs[count] = letter.Glyph.Id;
                    places![count++] = new SKPoint((letter.X - line.Width * alignment) * size, y);
                }
            }
            if (count > 0) builder.AddPositionedRun(glyphs.AsSpan(0, count), face.Font(letterSize), places.AsSpan(0, count));
        }
        return builder.Build();
    }

    public int InkCount => inks.Count + 1;

    public Ink Look(int ink) => ink == 0 ? new Ink(null, false, 1) : inks[ink - 1];

    /// <summary>
    /// Removes surplus lines and the ends of lines that are too wide, and puts dots in their place. Returns false if the text fits.
    /// After a text has been shortened, call <see cref="Read"/> before breaking it into lines again.
    /// </summary>
    public bool Shorten(int mostLines, float width, Glyph dots)
    {
        width += Tolerance;
        var cut = lineCount > mostLines;
        if (!cut && Width <= width) return false;
        lineCount = Math.Min(lineCount, mostLines);
        Width = 0;
        for (var row = 0; row < lineCount; row++)
        {
            ref var line = ref lines[row];
            if (line.Width > width || (cut && row == lineCount - 1)) EndWithDots(ref line, width, dots);
            Width = Math.Max(Width, line.Width);
        }
        return true;
    }

    private void EndWithDots(ref Line line, float width, Glyph dots)
    {
        if (!Mixed && IsReversed(line.First, line.End))
        {
            EndOnTheLeft(ref line, width, dots);
            return;
        }
        var fromRight = Mixed && IsFromRight(line.First, line.End);
        var (end, x) = (line.First, 0f);
        while (end < Math.Min(line.End, letterCount - 1) && x + letters[end].Advance + dots.Advance <= width) x += letters[end++].Advance;
        while (end > line.First && letters[end - 1].Glyph.Kind == CharacterKind.Space) x -= letters[--end].Advance;
        letters[end] = letters[end] with { Glyph = dots, X = x, Advance = dots.Advance, Level = fromRight ? RightToLeftOrder.ToLeft : (byte)0 };
        line = new Line(line.First, end + 1, x + dots.Advance, false);
        if (Mixed) Order(line);
    }

    /// <summary>Puts the dots at the left end of a line whose Arabic letters are already in the order in which they are drawn.</summary>
    private void EndOnTheLeft(ref Line line, float width, Glyph dots)
    {
        var first = Math.Max(1, line.First);
        while (first < line.End - 1 && (letters[first].Glyph.Kind == CharacterKind.Space || line.Width - letters[first].X + dots.Advance > width)) first++;
        var shift = dots.Advance - letters[first].X;
        for (var at = first; at < line.End; at++) letters[at].X += shift;
        letters[first - 1] = letters[first - 1] with { Glyph = dots, X = 0, Advance = dots.Advance };
        line = new Line(first - 1, line.End, line.Width + shift, false);
    }
}
