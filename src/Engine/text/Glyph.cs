using System.Collections.Concurrent;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>
/// How a character is drawn in a font role, and how it behaves at the end of a line. This is looked up once and then kept. A character that
/// is missing from the game's own fonts is drawn as a box until a system font is found for it.
/// </summary>
internal sealed class Glyph
{
    private static readonly Glyph?[]?[][] Pages = [new Glyph?[256][], new Glyph?[256][], new Glyph?[256][]];
    private static readonly ConcurrentDictionary<(FontRole, int), Glyph> Beyond = new();

    private static readonly Lock searching = new();
    private static Task lastSearch = Task.CompletedTask;

    private Glyph(FontRole role, int character, SKTypeface? typeface)
    {
        Kind = Characters.Of(character);
        IsJoinedArabic = ArabicLetters.IsJoined(character);
        Face = Face.Of(typeface ?? Fonts.Of(role));
        if (Kind is CharacterKind.NewLine || Characters.IsInvisible(character)) return;
        Id = Face.Font(1).GetGlyph(character);
        Advance = Face.Measure(Id);
        Visible = Kind is not CharacterKind.Space && character != Characters.NoBreakSpace;
    }

    public Face Face { get; }

    public ushort Id { get; }

    /// <summary>The distance to the next character, for letters of size 1.</summary>
    public float Advance { get; }

    public bool Visible { get; }

    public CharacterKind Kind { get; }

    /// <summary>
    /// True when the game's own fonts don't have the character and no system font has been searched for yet: see <see cref="Search"/>.
    /// </summary>
    public bool IsUnknown { get; private init; }

    /// <summary>True for an Arabic letter in a joined shape.</summary>
    public bool IsJoinedArabic { get; }

    public static Glyph Of(FontRole role, int character)
    {
        if (character >= 0x10000)
            return Beyond.GetOrAdd((role, character), static key => Find(key.Item1, key.Item2));
        // Two threads may do this at the same time. Their results are the same, so it doesn't matter which one is kept.
        return PageOf(role, character)[character & 0xFF] ??= Find(role, character);
    }

    /// <summary>Looks all characters up again, because some are now in another font.</summary>
    public static void Forget()
    {
        foreach (var pages in Pages) Array.Clear(pages);
    }

    private static Glyph?[] PageOf(FontRole role, int character) => Pages[(int)role][character >> 8] ??= new Glyph?[256];

    private static Glyph Find(FontRole role, int character)
    {
        var typeface = Fonts.For(role, character, Fonts.Region);
        return new Glyph(role, character, typeface) { IsUnknown = typeface is null && !Characters.IsInvisible(character) };
    }

    /// <summary>
    /// Searches the system's fonts for the unknown characters of a text. Afterwards, the text has to be laid out again. Each search begins when
    /// the previous one has ended, because the game has crashed on Windows while several threads asked the system for fonts.
    /// </summary>
    public static Task Search(FontRole role, IReadOnlyList<int> characters)
    {
        lock (searching) return lastSearch = lastSearch.ContinueWith(_ => FindFonts(role, characters), TaskScheduler.Default);
    }

    private static void FindFonts(FontRole role, IReadOnlyList<int> characters)
    {
        SKTypeface? last = null;
        foreach (var character in characters)
        {
            // The character may occur twice, or an earlier search may have found it.
            if (!Of(role, character).IsUnknown) continue;
            // The font that has one letter of a word usually has the others, too. Looking there is faster than asking the system.
            if (last is null || !Fonts.Holds(last, character)) last = SystemFonts.For(role, character);
            var found = new Glyph(role, character, last);
            if (character >= 0x10000) Beyond[(role, character)] = found;
            else PageOf(role, character)[character & 0xFF] = found;
        }
    }
}

/// <summary>A typeface in all the sizes that texts use.</summary>
internal sealed class Face
{
    /// <summary>Letters are measured at this size and the result is scaled, so that texts have the same proportions in every size and window.</summary>
    private const float MeasuringSize = 256;

    private static readonly ConcurrentDictionary<SKTypeface, Face> Known = new(ReferenceEqualityComparer.Instance);

    private readonly SKTypeface typeface;
    private readonly ConcurrentDictionary<float, SKFont> fonts = new();

    private Face(SKTypeface typeface)
    {
        this.typeface = typeface;
        Kerning = new Kerning(typeface);
    }

    public Kerning Kerning { get; }

    public static Face Of(SKTypeface typeface) => Known.GetOrAdd(typeface, static t => new Face(t));

    public SKFont Font(float size) => fonts.TryGetValue(size, out var font) ? font : fonts.GetOrAdd(size, Make);

    public float Measure(ushort glyph)
    {
        Span<float> width = stackalloc float[1];
        Font(MeasuringSize).GetGlyphWidths([glyph], width, default, null);
        return width[0] / MeasuringSize;
    }

    private SKFont Make(float size) => new(typeface, size)
    {
        Subpixel = true,
        LinearMetrics = true,
        Hinting = SKFontHinting.None,
        Edging = SKFontEdging.Antialias,
    };
}
