using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>
/// A glow along the window's edges that warns the player without hiding anything. It is painted only when its size or color changes. Otherwise, the
/// finished pictures are copied to the screen, which takes a tenth of the time.
/// </summary>
public sealed class AlertFrame : Graphic
{
    private const float Depth = 40;

    private static readonly SKColor Danger = new(0xE0, 0x30, 0x20), Help = new(0x50, 0xD0, 0x60);

    private readonly SKPaint paint = new();

    /// <summary>The pictures for the upper and lower edges, and for the left and right ones.</summary>
    private SKImage level, upright;
    private (SKSizeI Pixels, SKColor Color) madeFor;

    public AlertFrame() => BlocksPointer = false;

    public override void Draw(SKCanvas canvas, Vector2 size)
    {
        var (matrix, color) = (canvas.TotalMatrix, Color.Green > Color.Red ? Help : Danger);
        var (pixels, depth) = (new SKSizeI((int)MathF.Round(size.X * matrix.ScaleX), (int)MathF.Round(size.Y * matrix.ScaleX)), (int)(Depth * matrix.ScaleX));
        if (madeFor != (pixels, color)) Make(pixels, depth, color);
        paint.Color = SKColors.White.WithAlpha((byte)(255 * Color.Alpha));
        canvas.SetMatrix(SKMatrix.CreateTranslation(matrix.TransX, matrix.TransY));
        canvas.DrawImage(level, 0, 0, SKSamplingOptions.Default, paint);
        canvas.DrawImage(upright, 0, 0, SKSamplingOptions.Default, paint);
        canvas.SetMatrix(SKMatrix.CreateScaleTranslation(-1, -1, matrix.TransX + pixels.Width, matrix.TransY + pixels.Height));
        canvas.DrawImage(level, 0, 0, SKSamplingOptions.Default, paint);
        canvas.DrawImage(upright, 0, 0, SKSamplingOptions.Default, paint);
        canvas.SetMatrix(matrix);
    }

    public override void OnDestroyed()
    {
        level?.Dispose();
        upright?.Dispose();
        paint.Dispose();
    }

    private void Make(SKSizeI pixels, int depth, SKColor color)
    {
        level?.Dispose();
        upright?.Dispose();
        madeFor = (pixels, color);
        level = Fade(pixels.Width, depth, new SKPoint(0, depth));
        upright = Fade(depth, pixels.Height, new SKPoint(depth, 0));

        SKImage Fade(int width, int height, SKPoint end)
        {
            using var surface = SKSurface.Create(new SKImageInfo(width, height));
            using var shader = SKShader.CreateLinearGradient(default, end, [color.WithAlpha(130), color.WithAlpha(46), color.WithAlpha(0)], [0, 0.4f, 1], SKShaderTileMode.Clamp);
            using var fill = new SKPaint { Shader = shader };
            surface.Canvas.DrawPaint(fill);
            return surface.Snapshot();
        }
    }
}
