using System.IO.Compression;
using System.Text.Json;

namespace Quorvel.Pack;

/// <summary>The coasts of the world as closed rings in degrees. They are cut at the meridian where the left and right edges of the map meet.</summary>
public static class Coasts
{
    /// <summary>How many steps there are in a degree. Places are stored in these steps, which are about half a kilometer long.</summary>
    public const int Steps = 200;

    public readonly record struct Point(double Longitude, double Latitude);

    /// <summary>Reads all rings of the object "land" in a TopoJSON file.</summary>
    public static IEnumerable<List<Point>> Read(string topology)
    {
        using var file = JsonDocument.Parse(topology);
        var root = file.RootElement;
        var (scale, start) = (Pair(root.GetProperty("transform").GetProperty("scale")), Pair(root.GetProperty("transform").GetProperty("translate")));
        var arcs = root.GetProperty("arcs").EnumerateArray().Select(arc =>
        {
            var (x, y) = (0.0, 0.0);
            return arc.EnumerateArray().Select(Pair).Select(step =>
            {
                (x, y) = (x + step.Longitude, y + step.Latitude);
                return new Point(x * scale.Longitude + start.Longitude, y * scale.Latitude + start.Latitude);
            }).ToList();
        }).ToList();
        foreach (var land in root.GetProperty("objects").GetProperty("land").GetProperty("geometries").EnumerateArray())
        {
            var parts = land.GetProperty("arcs").EnumerateArray();
            foreach (var ring in land.GetProperty("type").GetString() == "MultiPolygon" ? parts.SelectMany(part => part.EnumerateArray()) : parts)
                yield return [.. ring.EnumerateArray().SelectMany(arc => arc.GetInt32() is >= 0 and var at ? arcs[at] : arcs[~arc.GetInt32()].AsEnumerable().Reverse())];
        }
    }

    /// <summary>
    /// Cuts a ring where it crosses the edge of the map, at 180 degrees east or west. Without this, land there would become a stripe around the world.
    /// </summary>
    public static IEnumerable<List<Point>> Cut(IReadOnlyList<Point> ring)
    {
        var (whole, shift) = (new List<Point>(), 0);
        for (var at = 0; at < ring.Count; at++)
        {
            if (at > 0) shift -= (int)Math.Round((ring[at].Longitude - ring[at - 1].Longitude) / 360) * 360;
            whole.Add(ring[at] with { Longitude = ring[at].Longitude + shift });
        }
        // A ring around a pole doesn't close by itself, so it is closed along the lower or upper edge of the map.
        if (Math.Abs(whole[^1].Longitude - whole[0].Longitude) > 180)
        {
            var pole = whole.Average(point => point.Latitude) < 0 ? -90 : 90;
            whole.AddRange([new(whole[^1].Longitude, pole), new(whole[0].Longitude, pole)]);
        }
        var first = (int)Math.Floor((whole.Min(point => point.Longitude) + 180) / 360);
        for (var turn = first; turn * 360 - 180 < whole.Max(point => point.Longitude); turn++)
        {
            var (west, east) = (turn * 360 - 180, turn * 360 + 180);
            var part = Keep(Keep(whole, west, 1), east, -1);
            if (part.Count > 2) yield return part.ConvertAll(point => point with { Longitude = point.Longitude - turn * 360 });
        }
    }

    /// <summary>
    /// Compresses the rings. For each ring, it stores the number of points and then the distance of each point from the previous one.
    /// </summary>
    public static byte[] Pack(IEnumerable<IReadOnlyList<Point>> rings)
    {
        using var packed = new MemoryStream();
        using (var writer = new BinaryWriter(new DeflateStream(packed, CompressionLevel.SmallestSize)))
            foreach (var ring in rings)
            {
                var points = new List<(int X, int Y)>();
                foreach (var point in ring)
                {
                    var place = ((int)Math.Round(point.Longitude * Steps), (int)Math.Round(point.Latitude * Steps));
                    if (points.Count == 0 || points[^1] != place) points.Add(place);
                }
                if (points.Count > 1 && points[0] == points[^1]) points.RemoveAt(points.Count - 1);
                if (points.Count < 3) continue;
                writer.Write7BitEncodedInt(points.Count);
                var (x, y) = (0, 0);
                foreach (var point in points)
                {
                    writer.Write7BitEncodedInt(Fold(point.X - x));
                    writer.Write7BitEncodedInt(Fold(point.Y - y));
                    (x, y) = point;
                }
            }
        return packed.ToArray();
    }

    /// <summary>Converts a distance, which may be negative, to a number that is never negative, and small if the distance is short.</summary>
    private static int Fold(int distance) => distance << 1 ^ distance >> 31;

    /// <summary>
    /// Keeps only the part of a ring that is on one side of a meridian: to the east of it if the side is 1, to the west if it is -1.
    /// </summary>
    private static List<Point> Keep(List<Point> ring, double meridian, int side)
    {
        var kept = new List<Point>();
        for (var at = 0; at < ring.Count; at++)
        {
            var (from, to) = (ring[at == 0 ? ring.Count - 1 : at - 1], ring[at]);
            var (before, now) = ((from.Longitude - meridian) * side, (to.Longitude - meridian) * side);
            if (before * now < 0) kept.Add(new Point(meridian, from.Latitude + (to.Latitude - from.Latitude) * before / (before - now)));
            if (now >= 0) kept.Add(to);
        }
        return kept.Exists(point => point.Longitude != meridian) ? kept : [];
    }

    private static Point Pair(JsonElement numbers) => new(numbers[0].GetDouble(), numbers[1].GetDouble());
}
