using System.Collections.Concurrent;
using SkiaSharp;

namespace Quorvel.Engine;

public enum FontRole
{
    /// <summary>Serif, bold: titles and buttons.</summary>
    Heading,
    Regular,
    Bold,
}

/// <summary>
/// The game's own typefaces, so that a text measures alike on every machine: Latin, Greek and Cyrillic, then
/// Arabic, Chinese and Japanese. Only characters that none of them holds are looked up among the system's fonts.
/// </summary>
public static class Fonts
{
    private const string Folder = "Resources/Fonts/";
    private static readonly string[][] Files =
    [
        ["NotoSerif-Bold.ttf", "NotoSans-Bold.ttf", "NotoSansArabic-Bold.ttf", "NotoSansCJKsc-Bold.otf"],
        ["NotoSans-Regular.ttf", "NotoSansArabic-Regular.ttf", "NotoSansCJKsc-Regular.otf"],
        ["NotoSans-Bold.ttf", "NotoSansArabic-Bold.ttf", "NotoSansCJKsc-Bold.otf"],
    ];

    private static readonly ConcurrentDictionary<string, SKTypeface> Loaded = new(StringComparer.Ordinal);
    /// <summary>The typeface of each character of a role, in pages of 256 that are made when first asked for.</summary>
    private static readonly SKTypeface?[][] Pages = new SKTypeface?[3 * 256][];
    private static readonly ConcurrentDictionary<(FontRole, int), SKTypeface> Beyond = new();

    /// <summary>The first typeface of a role: what nearly all of a European text is drawn with.</summary>
    public static SKTypeface Of(FontRole role) => Load(Files[(int)role][0]);

    /// <summary>The typeface that draws a character in this role; one without any gives the role's first.</summary>
    public static SKTypeface For(FontRole role, int character)
    {
        if ((uint)character >= 0x10000) return Beyond.GetOrAdd((role, character), static key => Search(key.Item1, key.Item2));
        var page = Pages[(int)role << 8 | character >> 8] ??= new SKTypeface?[256];
        return page[character & 255] ??= Search(role, character);
    }

    private static SKTypeface Search(FontRole role, int character)
    {
        foreach (var file in Files[(int)role])
        {
            using var font = new SKFont(Load(file));
            if (font.ContainsGlyph(character)) return Load(file);
        }
        var style = role == FontRole.Regular ? SKFontStyle.Normal : SKFontStyle.Bold;
        return SKFontManager.Default.MatchCharacter(null, style, null, character) ?? Of(role);
    }

    /// <summary>It is read where it lies in the program's file: a copy of all letters would take 7 MB.</summary>
    private static unsafe SKTypeface Load(string file) => Loaded.GetOrAdd(file, static name =>
    {
        using var stream = (UnmanagedMemoryStream?)typeof(Fonts).Assembly.GetManifestResourceStream(Folder + name)
            ?? throw new FileNotFoundException($"the font {name} is not packaged");
        using var letters = SKData.Create((nint)stream.PositionPointer, (int)stream.Length);
        return SKTypeface.FromData(letters);
    });
}
