using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>
/// Decides which places show their names, and where. Places at the beginning of the list take precedence. No name touches another name or a sign.
/// </summary>
public sealed class MapNames
{
    /// <summary>
    /// Until this many names are shown, a name may cover the dots of other places. All later names are shown only where they cover nothing.
    /// </summary>
    private const int MostImportant = 40;

    private readonly int world;
    private readonly float scale;

    /// <param name="world">The width of the whole world in pixels.</param>
    /// <param name="scale">Pixels per logical unit.</param>
    public MapNames(IReadOnlyList<MapPlace> places, TextLook look, int world, float scale)
    {
        (this.world, this.scale) = (world, scale);
        var (taken, dots) = (new Crowd(world), new Crowd(world));
        foreach (var place in places) (place.Sign is null ? dots : taken).Add(Around(place));
        // The farther the map is zoomed out, the more space there is between names.
        var gap = Math.Clamp(9000 * scale / world, 0.5f, 8);
        foreach (var place in places)
        {
            if (string.IsNullOrEmpty(place.Name)) continue;
            var dot = Around(place);
            if (place.Sign is null && !taken.LeavesFree(dot)) continue;
            using var text = new Lettering(place.Name, look);
            var half = new Vector2(text.Width / 2 + 2, look.Size * 0.62f) * scale;
            if (FindRoom(dot, half, gap * scale, taken, dots) is not { } box) continue;
            taken.Add(box);
            // Keeps the names of less important places off this dot.
            if (place.Sign is null) taken.Add(dot);
            Shown.Add((place.Name, box));
        }
    }

    /// <summary>The names that are shown, each with its box in pixels on the picture of the whole world.</summary>
    public List<(string Text, SKRect Box)> Shown { get; } = [];

    /// <summary>
    /// Half the width of a dot or sign in logical units, for a world of the given width. Dots and signs grow a little when the map zooms
    /// in.
    /// </summary>
    public static float Radius(MapPlace place, float world) => place.Sign is null
        ? place.Size * Math.Clamp(1.5f + 0.55f * MathF.Log2(world / 700), 1.7f, 4)
        : Math.Clamp(11 + 1.5f * MathF.Log2(world / 960), 11, 15);

    /// <summary>Finds a free place for a name below, above, right or left of its dot, preferably where it hides no other dot.</summary>
    private SKRect? FindRoom(SKRect dot, Vector2 half, float gap, Crowd taken, Crowd dots)
    {
        var away = half + new Vector2(dot.Width / 2 + scale / 2);
        ReadOnlySpan<Vector2> sides = [new(0, away.Y), new(0, -away.Y), new(away.X, 0), new(-away.X, 0)];
        SKRect? second = null;
        foreach (var side in sides)
        {
            var box = Box(new Vector2(dot.MidX, dot.MidY) + side, half);
            if (!taken.LeavesFree(new SKRect(box.Left - gap, box.Top, box.Right + gap, box.Bottom))) continue;
            if (dots.LeavesFree(box)) return box;
            second ??= box;
        }
        return Shown.Count < MostImportant ? second : null;
    }

    private SKRect Around(MapPlace place) => Box(Mercator.Place(place.Latitude, place.Longitude) * world, new Vector2(Radius(place, world / scale) * scale));

    private static SKRect Box(Vector2 middle, Vector2 half) => new(middle.X - half.X, middle.Y - half.Y, middle.X + half.X, middle.Y + half.Y);

    /// <summary>Boxes on the map of the world. A box that crosses the map's right edge goes on at its left edge, and the other way around.</summary>
    private sealed class Crowd(int world)
    {
        private const int Cell = 96;

        private readonly Dictionary<(int, int), List<SKRect>> cells = [];

        public void Add(SKRect box)
        {
            foreach (var (cell, here) in Cells(box))
            {
                if (!cells.TryGetValue(cell, out var boxes)) cells[cell] = boxes = [];
                boxes.Add(here);
            }
        }

        public bool LeavesFree(SKRect box)
        {
            foreach (var (cell, here) in Cells(box))
                if (cells.TryGetValue(cell, out var boxes) && boxes.Exists(other => other.IntersectsWith(here))) return false;
            return true;
        }

        private IEnumerable<((int, int) Cell, SKRect Box)> Cells(SKRect box)
        {
            for (var turn = -1; turn <= 1; turn++)
            {
                var here = SKRect.Create(box.Left + turn * world, box.Top, box.Width, box.Height);
                var (left, right) = (Math.Max(0, here.Left), Math.Min(world, here.Right));
                for (var x = (int)left / Cell; left < right && x <= (int)right / Cell; x++)
                    for (var y = (int)MathF.Floor(box.Top / Cell); y <= (int)MathF.Floor(box.Bottom / Cell); y++) yield return ((x, y), here);
            }
        }
    }
}
