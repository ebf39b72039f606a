using System.Numerics;
using System.Runtime.InteropServices;
using Quorvel.Engine;
using SkiaSharp;
using Work = System.Threading.Tasks.Task;

namespace Quorvel.Client;

/// <summary>
/// The world at one scale and one time of day, with the dots and names of the given places. It consists of tiles, which are made in the
/// background when a view first needs them. Drawing only copies pixels and leaves no garbage. Only the main thread may use this class.
/// </summary>
internal sealed class MapDrawing : IDisposable
{
    /// <summary>How much of red, green and blue is left at night.</summary>
    private static readonly Vector3 Moonlight = new(0.29f, 0.37f, 0.62f);

    private static readonly SKSamplingOptions Exactly = new(SKFilterMode.Nearest);

    private static readonly SKColor Lamps = new(0xFF, 0xC4, 0x5E);

    private readonly Dictionary<int, Task<SKImage>> tiles = [];
    private readonly LandPictures land;
    private readonly IReadOnlyList<MapPlace> places;
    private readonly Sun sun;
    private readonly Lazy<MapNames> names;
    private readonly TextLook look;
    private volatile bool disposed;
    private SKImage last;
    private SKRectI lastView;

    public MapDrawing(LandPictures land, IReadOnlyList<MapPlace> places, Sun sun, TextLook look, MapDrawing before)
    {
        (this.land, this.places, this.sun, this.look) = (land, places, sun, look);
        names = before is not null && before.land == land && before.places == places ? before.names
            : new Lazy<MapNames>(() => new MapNames(places, look, land.World, land.Scale));
    }

    public LandPictures Land => land;

    /// <summary>Starts to make the tiles that a view needs, and returns whether all of them are ready.</summary>
    /// <param name="view">In pixels of the whole world's picture. Beyond its right edge, the picture begins again from the left.</param>
    public bool Ready(SKRectI view)
    {
        var ready = true;
        for (var row = Row(view.Top); row <= Row(view.Bottom - 1); row++)
            for (var column = Column(view.Left); column <= Column(view.Right - 1); column++)
            {
                var tile = Tile(column, row);
                if (!tiles.TryGetValue(tile, out var made)) tiles[tile] = made = Order(tile);
                ready &= made.IsCompleted;
            }
        return ready;
    }

    public void Finish() => Work.WaitAll(tiles.Values);

    public void Draw(SKCanvas canvas, SKRectI view)
    {
        if (last is not null) canvas.DrawImage(last, lastView.Left - view.Left, lastView.Top - view.Top, Exactly);
        for (var row = Row(view.Top); row <= Row(view.Bottom - 1); row++)
            for (var column = Column(view.Left); column <= Column(view.Right - 1); column++)
                if (tiles.TryGetValue(Tile(column, row), out var made) && made.IsCompletedSuccessfully)
                    canvas.DrawImage(made.Result, column * land.Side - view.Left, row * land.Side - view.Top, Exactly);
    }

    /// <summary>Drops all tiles that a view doesn't show.</summary>
    public void Keep(SKRectI view)
    {
        var seen = new HashSet<int>();
        for (var row = Row(view.Top); row <= Row(view.Bottom - 1); row++)
            for (var column = Column(view.Left); column <= Column(view.Right - 1); column++) seen.Add(Tile(column, row));
        foreach (var (tile, made) in tiles)
            if (!seen.Contains(tile) && tiles.Remove(tile)) Drop(made);
    }

    /// <summary>
    /// Replaces the tiles with a single picture of the view, which needs only a third of their memory. Call this when the map is hidden.
    /// </summary>
    public void Shrink(SKRectI view)
    {
        using var picture = new SKBitmap(land.Format.WithSize(view.Width, view.Height), SKBitmapAllocFlags.ZeroPixels);
        using (var canvas = new SKCanvas(picture)) Draw(canvas, view);
        picture.SetImmutable();
        last?.Dispose();
        (last, lastView) = (SKImage.FromBitmap(picture), view);
        DropTiles();
    }

    public void Dispose()
    {
        disposed = true;
        last?.Dispose();
        DropTiles();
    }

    private void DropTiles()
    {
        foreach (var made in tiles.Values) Drop(made);
        tiles.Clear();
    }

    private static void Drop(Task<SKImage> made) =>
        made.ContinueWith(static done => done.Result?.Dispose(), TaskContinuationOptions.OnlyOnRanToCompletion | TaskContinuationOptions.ExecuteSynchronously);

    private int Row(int y) => Math.Clamp(y / land.Side, 0, land.Across - 1);

    private int Column(int x) => (int)Math.Floor((double)x / land.Side);

    private int Tile(int column, int row) => row * land.Across + (column % land.Across + land.Across) % land.Across;

    private Task<SKImage> Order(int tile) => Work.Run(() =>
    {
        try
        {
            return disposed ? null : Paint(tile);
        }
        catch (Exception exception)
        {
            Log.Error("A part of the world's picture can't be painted", exception);
            throw;
        }
    });

    private SKImage Paint(int tile)
    {
        using var picture = new SKBitmap(land.Format);
        var (left, top) = (tile % land.Across * land.Side, tile / land.Across * land.Side);
        FallNight(land.Get(tile), picture, left, top);
        using (var canvas = new SKCanvas(picture))
        {
            canvas.Translate(-left, -top);
            Show(canvas, SKRect.Create(left, top, land.Side, land.Side));
        }
        // An image shares the memory of a bitmap only if the bitmap is marked as immutable.
        picture.SetImmutable();
        return SKImage.FromBitmap(picture);
    }

    private void FallNight(int[] day, SKBitmap picture, int left, int top)
    {
        var blueFirst = picture.ColorType == SKColorType.Bgra8888;
        // How much of each color is left, in 256ths, for 256 steps from night to day.
        Span<(int Low, int Green, int High)> light = stackalloc (int, int, int)[256];
        for (var step = 0; step < light.Length; step++)
        {
            var share = Vector3.Lerp(Moonlight, Vector3.One, step / 255f) * 256;
            light[step] = ((int)(blueFirst ? share.Z : share.X), (int)share.Y, (int)(blueFirst ? share.X : share.Z));
        }
        Span<float> turned = stackalloc float[land.Side];
        for (var x = 0; x < land.Side; x++) turned[x] = MathF.Cos(Mercator.Longitude((left + x + 0.5f) / land.World) - sun.Longitude);
        var pixels = MemoryMarshal.Cast<byte, int>(picture.GetPixelSpan());
        for (var y = 0; y < land.Side; y++)
        {
            var latitude = Mercator.Latitude((top + y + 0.5f) / land.World);
            var (still, turning) = (MathF.Sin(latitude) * MathF.Sin(sun.Latitude), MathF.Cos(latitude) * MathF.Cos(sun.Latitude));
            var from = day.AsSpan(y * land.Side, land.Side);
            var to = pixels[(y * land.Side)..];
            for (var x = 0; x < from.Length; x++)
            {
                var (color, share) = (from[x], light[(int)(Daylight(still + turning * turned[x]) * 255)]);
                to[x] = (color & 0xFF) * share.Low >> 8 | ((color >> 8 & 0xFF) * share.Green & 0xFF00) | ((color >> 16 & 0xFF) * share.High & 0xFF00) << 8 | unchecked((int)0xFF000000);
            }
        }
    }

    /// <summary>
    /// How light it is, from 0 at night to 1 by day. Dusk lasts until the sun is about 14 degrees below the horizon.
    /// </summary>
    /// <param name="height">The sine of the sun's angle above the horizon.</param>
    public static float Daylight(float height)
    {
        var t = Math.Clamp((height + 0.24f) / 0.32f, 0, 1);
        return t * t * (3 - 2 * t);
    }

    private void Show(SKCanvas canvas, SKRect part)
    {
        using var paint = new SKPaint { IsAntialias = true };
        for (var turn = -1; turn <= 1; turn++)
        {
            // All lights are drawn before the dots, so that no light hides a dot. The greatest cities come last, so that they end up on top.
            for (var at = places.Count - 1; at >= 0; at--) Lamp(canvas, paint, places[at], part, turn);
            for (var at = places.Count - 1; at >= 0; at--) Dot(canvas, paint, places[at], part, turn);
            foreach (var (text, box) in names.Value.Shown)
            {
                var place = SKRect.Create(box.Left + turn * land.World, box.Top, box.Width, box.Height);
                if (!place.IntersectsWith(part)) continue;
                using var name = new Lettering(text, look);
                canvas.Save();
                canvas.Translate(MathF.Round(place.MidX), MathF.Round(place.MidY));
                canvas.Scale(land.Scale);
                name.Draw(canvas, 0, 0);
                canvas.Restore();
            }
        }
    }

    private void Lamp(SKCanvas canvas, SKPaint paint, MapPlace place, SKRect part, int turn)
    {
        var dark = 1 - Daylight(sun.Height(place.Latitude * MathF.PI / 180, place.Longitude * MathF.PI / 180));
        if (dark <= 0.05f || place.Sign is not null || !Find(place, part, turn, 5, out var middle, out var radius)) return;
        using var glow = SKShader.CreateRadialGradient(middle, radius * 4.6f, [Lamps.WithAlpha((byte)(205 * dark)), Lamps.WithAlpha((byte)(62 * dark)), Lamps.WithAlpha(0)], [0, 0.45f, 1], SKShaderTileMode.Clamp);
        paint.Shader = glow;
        canvas.DrawCircle(middle, radius * 4.6f, paint);
        paint.Shader = null;
    }

    private void Dot(SKCanvas canvas, SKPaint paint, MapPlace place, SKRect part, int turn)
    {
        if (place.Sign is not null || !Find(place, part, turn, 2, out var middle, out var radius)) return;
        var line = 0.9f * land.Scale;
        paint.Color = SKColors.Black.WithAlpha(110);
        canvas.DrawCircle(middle.X, middle.Y + line * 0.6f, radius + line * 1.2f, paint);
        // The rim is light, except around a light dot, where it is dark.
        paint.Color = place.Color.Green > 0xE0 ? new SKColor(0x3B, 0x2A, 0x1A) : new SKColor(0xFF, 0xF8, 0xE8);
        canvas.DrawCircle(middle, radius + line * 0.5f, paint);
        paint.Color = place.Color;
        canvas.DrawCircle(middle, radius - line * 0.5f, paint);
    }

    private bool Find(MapPlace place, SKRect part, int turn, float reach, out SKPoint middle, out float radius)
    {
        var at = Mercator.Place(place.Latitude, place.Longitude) * land.World;
        middle = new SKPoint(at.X + turn * land.World, at.Y);
        radius = MapNames.Radius(place, land.World / land.Scale) * land.Scale;
        part.Inflate(radius * reach + 2, radius * reach + 2);
        return part.Contains(middle);
    }
}
