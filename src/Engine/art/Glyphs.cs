using System.Collections.Concurrent;
using Material.Icons;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>Icon outlines on a 24 by 24 field, each parsed once. Shared paths: draw them, never change them.</summary>
public static class Glyphs
{
    private static readonly ConcurrentDictionary<string, SKPath?> Paths = new(StringComparer.Ordinal);

    public static SKPath? Find(string kind) => Paths.GetOrAdd(kind, static k =>
        Enum.TryParse<MaterialIconKind>(k, out var parsed) && !char.IsDigit(k[0])
            ? SKPath.ParseSvgPathData(MaterialIconDataProvider.GetData(parsed))
            : null);
}
