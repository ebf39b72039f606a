using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>A background in one of the styles of the <see cref="Theme"/>. It is drawn behind the object's children.</summary>
public sealed class Panel : Graphic
{
    private string style = "panel";
    private Sprite? back;

    public string Style
    {
        get => style;
        set
        {
            if (style == value) return;
            style = value;
            back = null;
            Redraw();
        }
    }

    private Sprite? Back => back ??= Stage.Theme.Style(style).Normal;

    public override SKRect Area(Vector2 size) => Back?.Reach(SKRect.Create(size.X, size.Y)) ?? SKRect.Empty;

    public override void Draw(SKCanvas canvas, Vector2 size) =>
        Back?.Draw(canvas, new SKRect(0, 0, size.X, size.Y), Stage.Theme.CodeColors.Image(Color));
}
