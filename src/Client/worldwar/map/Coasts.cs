using System.IO.Compression;
using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>
/// The outlines of the world's land: closed rings of points on a square whose sides are 1. <see cref="Packaged"/> has them in the
/// projection of <see cref="Mercator"/>; <see cref="On"/> makes them for a different one.
/// </summary>
public sealed class Coasts
{
    /// <summary>Stored coordinates have this many steps to a degree.</summary>
    private const float Steps = 200;

    /// <summary>Points that are closer together than this many pixels are drawn as one.</summary>
    private const float Finest = 0.45f;

    private static readonly Lazy<Coasts> World = new(() => On(Mercator.Place));

    private readonly List<Ring> rings = [];

    /// <param name="place">Gives the position in the square for a latitude and a longitude in degrees.</param>
    public Coasts(byte[] packed, Func<float, float, Vector2> place)
    {
        using var unpacked = new MemoryStream();
        using (var deflated = new DeflateStream(new MemoryStream(packed), CompressionMode.Decompress)) deflated.CopyTo(unpacked);
        unpacked.Position = 0;
        using var reader = new BinaryReader(unpacked);
        while (unpacked.Position < unpacked.Length)
        {
            var points = new Vector2[reader.Read7BitEncodedInt()];
            var (x, y) = (0, 0);
            for (var at = 0; at < points.Length; at++)
            {
                x += Unfold(reader.Read7BitEncodedInt());
                y += Unfold(reader.Read7BitEncodedInt());
                points[at] = place(y / Steps, x / Steps);
            }
            rings.Add(new Ring(points, points.Aggregate(Vector2.Min), points.Aggregate(Vector2.Max)));
        }
    }

    public static Coasts Packaged => World.Value;

    public static Coasts On(Func<float, float, Vector2> place) => new(Resources.Bytes("World/coasts.bytes"), place);

    public IEnumerable<IReadOnlyList<Vector2>> Rings => rings.Select(ring => ring.Points);

    /// <summary>The land in a part of the world's picture: its area and its coasts. The whole picture's edge isn't a coast, even if it cuts off land.</summary>
    /// <param name="part">In pixels of the world's picture.</param>
    /// <param name="world">The width of the whole picture in pixels.</param>
    public (SKPath Land, SKPath Shore) In(SKRect part, float world)
    {
        using var land = new SKPathBuilder { FillType = SKPathFillType.EvenOdd };
        using var shore = new SKPathBuilder();
        // Land beyond the 180th meridian shows at the picture's other edge, too.
        for (var turn = -1; turn <= 1; turn++)
            foreach (var ring in rings)
            {
                var (low, high) = ((ring.Low + new Vector2(turn, 0)) * world, (ring.High + new Vector2(turn, 0)) * world);
                if (high.X < part.Left || low.X > part.Right || high.Y < part.Top || low.Y > part.Bottom) continue;
                Add(ring.Points, turn, part, world, land, shore);
            }
        return (land.Detach(), shore.Detach());
    }

    private static void Add(Vector2[] points, int turn, SKRect part, float world, SKPathBuilder land, SKPathBuilder shore)
    {
        var (last, drawing) = (Vector2.Zero, false);
        for (var at = 0; at <= points.Length; at++)
        {
            var point = points[at % points.Length];
            var place = (point + new Vector2(turn, 0)) * world;
            if (at == 0)
            {
                land.MoveTo(place.X, place.Y);
                last = place;
                continue;
            }
            var cut = IsCut(points[at - 1], point);
            if (at < points.Length && !cut && !OnEdge(point) && Vector2.DistanceSquared(place, last) < Finest * Finest) continue;
            if (at < points.Length) land.LineTo(place.X, place.Y);
            var seen = !cut && Math.Max(place.X, last.X) > part.Left && Math.Min(place.X, last.X) < part.Right
                && Math.Max(place.Y, last.Y) > part.Top && Math.Min(place.Y, last.Y) < part.Bottom;
            if (seen && !drawing) shore.MoveTo(last.X, last.Y);
            if (seen) shore.LineTo(place.X, place.Y);
            (last, drawing) = (place, seen);
        }
        land.Close();
    }

    private static bool IsCut(Vector2 from, Vector2 to) => OnEdge(from) && OnEdge(to) && (from.X == to.X || from.Y == to.Y);

    private static bool OnEdge(Vector2 point) => point.X is <= 0 or >= 1 || point.Y is < 0.0001f or > 0.9999f;

    private static int Unfold(int folded) => folded >> 1 ^ -(folded & 1);

    private sealed record Ring(Vector2[] Points, Vector2 Low, Vector2 High);
}
