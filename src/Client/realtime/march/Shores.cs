using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;
using Work = System.Threading.Tasks.Task;

namespace Quorvel.Client;

/// <summary>Looks up in a picture what is land and what is sea on the battle map. Another thread paints the picture when it is first needed.</summary>
internal static class Shores
{
    /// <summary>The width of the whole world in units of the battle map.</summary>
    private const float MapWidth = 4096;

    /// <summary>The width of the whole world in pixels of the picture.</summary>
    private const int World = 1024;

    private static readonly Lazy<Task<byte[]>> picture = new(() => Work.Run(Paint));

    public static bool AreKnown => picture.Value.IsCompletedSuccessfully;

    public static void Wait() => picture.Value.Wait();

    /// <param name="place">A position on the battle map, measured from the map's middle.</param>
    public static bool IsLand(Vector2 place)
    {
        var at = Mercator.Place(place.Y * 360 / MapWidth, place.X * 360 / MapWidth) * World;
        return picture.Value.Result[(int)Math.Clamp(at.Y, 0, World - 1) * World + ((int)MathF.Floor(at.X) & World - 1)] > 127;
    }

    private static byte[] Paint()
    {
        using var land = new SKBitmap(new SKImageInfo(World, World, SKColorType.Alpha8));
        using (var canvas = new SKCanvas(land))
        using (var paint = new SKPaint())
        {
            var (area, shore) = Coasts.Packaged.In(SKRect.Create(World, World), World);
            using (area)
            using (shore) canvas.DrawPath(area, paint);
        }
        return MemoryMarshal.Cast<byte, byte>(land.GetPixelSpan()).ToArray();
    }
}
