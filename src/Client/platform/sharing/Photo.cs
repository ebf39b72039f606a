using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>Shows a screenshot of the game, stretched to fill the whole box.</summary>
public sealed class Photo : Graphic
{
    public SKImage Picture
    {
        get;
        set
        {
            field = value;
            Redraw();
        }
    }

    public override SKRect Area(Vector2 size) => SKRect.Create(size.X, size.Y);

    public override void Draw(SKCanvas canvas, Vector2 size)
    {
        if (Picture is not null) canvas.DrawImage(Picture, SKRect.Create(size.X, size.Y), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
    }
}
