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
/// The game's own typefaces, which give a text the same size on every machine. They contain Latin, Greek, Cyrillic, Arabic, Chinese and
/// Japanese characters. The system's fonts are searched only for other characters: see <see cref="SystemFonts"/>.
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

    /// <summary>
    /// Where Chinese characters have other shapes than in China: "jp" for Japan, "tc" for Taiwan, otherwise null. The small fonts that contain
    /// these shapes are made by tools/fonts.py.
    /// </summary>
    public static string? Region
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Glyph.Forget();
        }
    }

    /// <summary>The first typeface of a role, which contains nearly all characters of European texts.</summary>
    public static SKTypeface Of(FontRole role) => Load(Files[(int)role][0]);

    /// <summary>The first of a role's typefaces that contains the character, or null if none does. Those of the <see cref="Region"/> come first.</summary>
    public static SKTypeface? For(FontRole role, int character, string? region = null)
    {
        if (region is not null && character > 0x2E7F
            && Load($"NotoSansCJK{region}-{(role is FontRole.Regular ? "Regular" : "Bold")}.otf") is var regional && Holds(regional, character)) return regional;
        foreach (var file in Files[(int)role])
            if (Holds(Load(file), character)) return Load(file);
        return null;
    }

    internal static bool Holds(SKTypeface typeface, int character)
    {
        using var font = new SKFont(typeface);
        return font.ContainsGlyph(character);
    }

    /// <summary>The font isn't copied: its letters are read from the program's file. Copies of all fonts would take 7 MB of memory.</summary>
    private static unsafe SKTypeface Load(string file) => Loaded.GetOrAdd(file, static name =>
    {
        using var stream = (UnmanagedMemoryStream?)typeof(Fonts).Assembly.GetManifestResourceStream(Folder + name)
            ?? throw new FileNotFoundException($"the font {name} is not packaged");
        using var letters = SKData.Create((nint)stream.PositionPointer, (int)stream.Length);
        return SKTypeface.FromData(letters);
    });
}
