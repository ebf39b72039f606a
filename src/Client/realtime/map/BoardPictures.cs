using Quorvel.Engine;
using SkiaSharp;
using Work = System.Threading.Tasks.Task;

namespace Quorvel.Client;

/// <summary>
/// The battle map at one scale, in tiles. Other threads paint a tile when it is first needed. Drawing only copies or stretches finished tiles, and
/// allocates nothing.
/// </summary>
/// <param name="scale">Pixels per unit of the map.</param>
internal sealed class BoardPictures(float scale) : IDisposable
{
    private const int Side = 512, MostKept = 72;

    /// <summary>
    /// Tiles are stretched without smoothing, which would take three times as long. They are seen stretched only until tiles of the new scale are painted.
    /// </summary>
    private static readonly SKSamplingOptions Plainly = new(SKFilterMode.Nearest);

    private readonly Dictionary<int, Task<SKImage>> tiles = [];
    private readonly int across = (int)MathF.Ceiling(BoardLand.Width * scale / Side), down = (int)MathF.Ceiling(BoardLand.Height * scale / Side);
    private volatile bool disposed;

    public float Scale => scale;

    /// <summary>Starts to paint the tiles that a part of the map needs, and returns whether all of them are finished.</summary>
    /// <param name="part">In units from the map's upper left corner, with y pointing down.</param>
    public bool Ready(SKRect part)
    {
        var (ready, cells) = (true, CellsOf(part));
        for (var row = cells.Top; row < cells.Bottom; row++)
            for (var column = cells.Left; column < cells.Right; column++)
                ready &= Tile(row * across + column).IsCompleted;
        return ready;
    }

    public void Finish() => Work.WaitAll(tiles.Values);

    /// <summary>If there are many tiles, removes those outside of the given part of the map.</summary>
    public void Keep(SKRect part)
    {
        if (tiles.Count <= MostKept) return;
        var cells = CellsOf(part);
        foreach (var (tile, made) in tiles)
            if (!cells.Contains(tile % across, tile / across))
            {
                tiles.Remove(tile);
                Drop(made);
            }
    }

    /// <summary>Draws a part on a canvas that has its origin at the map's upper left corner and uses the map's units.</summary>
    /// <param name="coarse">The pictures to show in place of tiles that are still being painted.</param>
    public void Draw(SKCanvas canvas, SKRect part, BoardPictures coarse)
    {
        var matrix = canvas.TotalMatrix;
        var exact = MathF.Abs(matrix.ScaleX / scale - 1) < 0.0005f;
        var cells = CellsOf(part);
        for (var row = cells.Top; row < cells.Bottom; row++)
            for (var column = cells.Left; column < cells.Right; column++)
            {
                if (tiles.TryGetValue(row * across + column, out var made) && made.IsCompletedSuccessfully && made.Result is { } picture)
                {
                    if (exact) canvas.SetMatrix(SKMatrix.CreateTranslation(MathF.Round(matrix.TransX), MathF.Round(matrix.TransY)));
                    else canvas.Scale(1 / scale);
                    canvas.DrawImage(picture, column * Side, row * Side, Plainly);
                    canvas.SetMatrix(matrix);
                }
                else if (coarse is not null)
                {
                    canvas.Save();
                    canvas.ClipRect(SKRect.Create(column * Side / scale, row * Side / scale, Side / scale, Side / scale));
                    coarse.Draw(canvas, part, null);
                    canvas.Restore();
                }
            }
    }

    public void Dispose()
    {
        disposed = true;
        foreach (var made in tiles.Values) Drop(made);
        tiles.Clear();
    }

    /// <summary>Frees a tile's memory on another thread, because that takes a while.</summary>
    private static void Drop(Task<SKImage> made) => made.ContinueWith(static done => done.Result?.Dispose(), TaskContinuationOptions.OnlyOnRanToCompletion);

    private SKRectI CellsOf(SKRect part) => new(
        Math.Clamp((int)(part.Left * scale / Side), 0, across), Math.Clamp((int)(part.Top * scale / Side), 0, down),
        Math.Clamp((int)MathF.Ceiling(part.Right * scale / Side), 0, across), Math.Clamp((int)MathF.Ceiling(part.Bottom * scale / Side), 0, down));

    private Task<SKImage> Tile(int tile)
    {
        if (!tiles.TryGetValue(tile, out var made)) tiles[tile] = made = Order(tile);
        return made;
    }

    private Task<SKImage> Order(int tile) => Work.Run(() =>
    {
        try
        {
            return disposed ? null : Paint(tile % across * Side, tile / across * Side);
        }
        catch (Exception exception)
        {
            Log.Error("A part of the battle's map can't be painted", exception);
            throw;
        }
    });

    private SKImage Paint(int left, int top)
    {
        using var picture = new SKBitmap(new SKImageInfo(Side, Side, SKImageInfo.PlatformColorType, SKAlphaType.Opaque));
        using (var canvas = new SKCanvas(picture))
        {
            canvas.Translate(-left, -top);
            canvas.Scale(scale);
            BoardLand.Paint(canvas, SKRect.Create(left / scale, top / scale, Side / scale, Side / scale));
        }
        // If the bitmap can't change, the image shares its memory instead of copying it.
        picture.SetImmutable();
        return SKImage.FromBitmap(picture);
    }
}
