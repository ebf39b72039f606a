using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>A glow along the window's edges: it warns, and hides nothing.</summary>
public sealed class AlertFrame : Graphic
{
    private const float Depth = 56;

    private static readonly SKShader Fading = SKShader.CreateLinearGradient(default, new SKPoint(0, Depth),
        [SKColors.White.WithAlpha(190), SKColors.White.WithAlpha(70), SKColors.White.WithAlpha(0)], [0, 0.4f, 1], SKShaderTileMode.Clamp);

    private static readonly SKPaint Danger = Glow(new SKColor(0xE0, 0x30, 0x20)), Help = Glow(new SKColor(0x50, 0xD0, 0x60));

    public AlertFrame() => BlocksPointer = false;

    public override void Draw(SKCanvas canvas, Vector2 size)
    {
        var paint = Color.Green > Color.Red ? Help : Danger;
        paint.Color = SKColors.White.WithAlpha((byte)(255 * Color.Alpha));
        for (var side = 0; side < 4; side++)
        {
            var (width, height) = side % 2 == 0 ? (size.X, size.Y) : (size.Y, size.X);
            canvas.Save();
            canvas.Translate(size.X / 2, size.Y / 2);
            canvas.RotateDegrees(side * 90);
            canvas.Translate(-width / 2, -height / 2);
            canvas.DrawRect(0, 0, width, Depth, paint);
            canvas.Restore();
        }
    }

    private static SKPaint Glow(SKColor color) => new() { Shader = Fading, ColorFilter = SKColorFilter.CreateBlendMode(color, SKBlendMode.SrcIn) };
}
