using System.Collections.Concurrent;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>
/// How a character of one font role is drawn and how it behaves at line ends. Looked up once, then kept. One that the game's own fonts lack
/// is a box until a font of the system is found for it.
/// </summary>
internal sealed class Glyph
{
    private static readonly Glyph?[]?[][] Pages = [new Glyph?[256][], new Glyph?[256][], new Glyph?[256][]];
    private static readonly ConcurrentDictionary<(FontRole, int), Glyph> Beyond = new();

    private readonly FontRole role;
    private readonly int character;
    private Task? search;

    private Glyph(FontRole role, int character, SKTypeface? typeface)
    {
        (this.role, this.character) = (role, character);
        Kind = Characters.Of(character);
        IsJoinedArabic = character is (>= 0xFB50 and <= 0xFDFF) or (>= 0xFE70 and <= 0xFEFC);
        Face = Face.Of(typeface ?? Fonts.Of(role));
        if (Kind is CharacterKind.NewLine || Characters.IsInvisible(character)) return;
        Id = Face.Font(1).GetGlyph(character);
        Advance = Face.Measure(Id);
        Visible = Kind is not CharacterKind.Space && character != Characters.NoBreakSpace;
    }

    public Face Face { get; }

    public ushort Id { get; }

    /// <summary>Way to the next character for letters of size 1.</summary>
    public float Advance { get; }

    public bool Visible { get; }

    public CharacterKind Kind { get; }

    /// <summary>None of the game's own fonts holds it, and those of the system weren't asked yet: see <see cref="Search"/>.</summary>
    public bool IsUnknown { get; private init; }

    /// <summary>An Arabic letter in the form that its neighbors give it, not as a player types it.</summary>
    public bool IsJoinedArabic { get; }

    public static Glyph Of(FontRole role, int character)
    {
        if (character >= 0x10000)
            return Beyond.GetOrAdd((role, character), static key => Find(key.Item1, key.Item2));
        // Two threads may make the same one; either serves.
        return PageOf(role, character)[character & 0xFF] ??= Find(role, character);
    }

    private static Glyph?[] PageOf(FontRole role, int character) => Pages[(int)role][character >> 8] ??= new Glyph?[256];

    private static Glyph Find(FontRole role, int character)
    {
        var typeface = Fonts.For(role, character);
        return new Glyph(role, character, typeface) { IsUnknown = typeface is null && !Characters.IsInvisible(character) };
    }

    /// <summary>Looks for a font of the system, on another thread. Texts with this character should be read anew afterwards.</summary>
    public Task Search() => search ??= Task.Run(() =>
    {
        var found = new Glyph(role, character, SystemFonts.For(role, character));
        if (character >= 0x10000) Beyond[(role, character)] = found;
        else PageOf(role, character)[character & 0xFF] = found;
    });
}

/// <summary>A typeface in the sizes that texts use.</summary>
internal sealed class Face
{
    /// <summary>Measures are taken at this size and scaled, so that they are the same for every size and window.</summary>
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
