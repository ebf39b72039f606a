using System.Collections.Concurrent;
using System.Text;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>The outlines of icons, 24 by 24 units in size. Each is parsed only once and then shared, so it may be drawn but never changed.</summary>
public static class Glyphs
{
    /// <summary>The wheel of a cart. The packaged file has only the wheels of ships and cars.</summary>
    private const string Wheel =
        "M2 12a10 10 0 1 1 20 0a10 10 0 1 1 -20 0zM4.2 12a7.8 7.8 0 1 0 15.6 0a7.8 7.8 0 1 0 -15.6 0zM9 12a3 3 0 1 1 6 0a3 3 0 1 1 -6 0z" +
        "M11.2 20.5 11.2 3.5 12.8 3.5 12.8 20.5zM5.5 17.5 17.5 5.5 18.5 6.5 6.5 18.5zM3.5 11.2 20.5 11.2 20.5 12.8 3.5 12.8zM6.5 5.5 18.5 17.5 17.5 18.5 5.5 6.5z";

    private static readonly ConcurrentDictionary<string, SKPath?> Paths = new(StringComparer.Ordinal) { ["CartWheel"] = SKPath.ParseSvgPathData(Wheel) };

    public static SKPath? Find(string kind) => Paths.GetOrAdd(kind, static k => Outline(k) is { } outline ? SKPath.ParseSvgPathData(outline) : null);

    /// <summary>Each icon has a line in the packaged file, with its names and its outline: "|Crown|KingCrown|M5 16L3…".</summary>
    private static unsafe string? Outline(string kind)
    {
        using var stream = (UnmanagedMemoryStream)typeof(Glyphs).Assembly.GetManifestResourceStream("Resources/glyphs.txt")!;
        var icons = new ReadOnlySpan<byte>(stream.PositionPointer, (int)stream.Length);
        var at = icons.IndexOf(Encoding.UTF8.GetBytes($"|{kind}|"));
        if (at < 0) return null;
        var line = icons[at..];
        line = line[..line.IndexOf((byte)'\n')];
        return Encoding.UTF8.GetString(line[(line.LastIndexOf((byte)'|') + 1)..]);
    }
}
