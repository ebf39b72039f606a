using System.Collections.Concurrent;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>How a character of one font role is drawn and how it behaves at line ends. Looked up once, then kept.</summary>
internal sealed class Glyph
{
    private static readonly Glyph?[]?[][] Pages = [new Glyph?[256][], new Glyph?[256][], new Glyph?[256][]];
    private static readonly ConcurrentDictionary<(FontRole, int), Glyph> Beyond = new();

    private Glyph(FontRole role, int character)
    {
        Kind = Characters.Of(character);
        IsJoinedArabic = character is (>= 0xFB50 and <= 0xFDFF) or (>= 0xFE70 and <= 0xFEFC);
        Face = Face.Of(Fonts.For(role, character));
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

    /// <summary>An Arabic letter in the form that its neighbours give it, not as a player types it.</summary>
    public bool IsJoinedArabic { get; }

    public static Glyph Of(FontRole role, int character)
    {
        if (character >= 0x10000)
            return Beyond.GetOrAdd((role, character), static key => new Glyph(key.Item1, key.Item2));
        // Two threads may make the same one; either serves.
        var page = Pages[(int)role][character >> 8] ??= new Glyph?[256];
        return page[character & 0xFF] ??= new Glyph(role, character);
    }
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
