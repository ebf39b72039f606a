using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

public sealed partial class ScrollBar
{
    protected override string DefaultStyle => "scrollbar";

    private protected override void DrawBack(SKCanvas canvas, Vector2 size, Style style, SKColor tint)
    {
        // The style's pictures are made for a vertical bar. For a horizontal one, they are turned by 90 degrees.
        var length = vertical ? size.Y : size.X;
        var width = vertical ? size.X : size.Y;
        canvas.Save();
        if (!vertical)
        {
            canvas.RotateDegrees(-90);
            canvas.Translate(-size.Y, 0);
        }
        style.Background(State)?.Draw(canvas, new SKRect(0, 0, width, length), tint);
        style.Thumb?.Draw(canvas, SKRect.Create(0, GripStart, width, Grip), tint);
        canvas.Restore();
    }
}
