using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>Drawn by a style of the theme, or, without one, by the object's own image, which the state lightens or darkens.</summary>
public abstract partial class Control
{
    private static readonly SKPaint Light = Times(1.1f);
    private static readonly SKPaint Dark = Times(0.8f);

    private string? styleName;
    private Style? look;

    /// <summary>Name of a style of the theme; empty leaves the look to the object's own image.</summary>
    public string Style
    {
        get => styleName ?? DefaultStyle;
        set
        {
            if (styleName == value) return;
            styleName = value;
            look = null;
            Show();
        }
    }

    protected virtual string DefaultStyle => "";

    /// <summary>Null without a style.</summary>
    internal Style? Look => Style == "" ? null : look ??= Stage.Theme.Style(Style);

    public override void Draw(SKCanvas canvas, Vector2 size)
    {
        if (Look is { } style) DrawBack(canvas, size, style, Stage.Theme.CodeColors.Image(Color));
        if (!ShowsFocus) return;
        var ring = Look?.Focus ?? Stage.Sprites.Find("focus");
        ring?.Draw(canvas, FocusBox(size), SKColors.White);
    }

    /// <summary>An image of its own may leave corners free; else all of the box takes the press.</summary>
    public override bool Covers(Vector2 point, Vector2 size)
    {
        if (Style != "" || !base.Covers(point, size)) return base.Covers(point, size);
        var alone = true;
        for (var i = 0; i < Object.Behaviours.Count; i++)
        {
            if (Object.Behaviours[i] is not Graphic { Enabled: true, BlocksPointer: true } graphic || graphic == this) continue;
            if (graphic.Covers(point, size)) return true;
            alone = false;
        }
        return alone;
    }

    private protected virtual void DrawBack(SKCanvas canvas, Vector2 size, Style style, SKColor tint) =>
        style.Background(State)?.Draw(canvas, new SKRect(0, 0, size.X, size.Y), tint);

    private protected virtual SKRect FocusBox(Vector2 size) => new(0, 0, size.X, size.Y);

    /// <summary>To call after its state or value changed.</summary>
    internal void Show()
    {
        if (Object is null) return;
        var state = State;
        Object.Sunk = state == ControlState.Pressed ? Look?.Sinks ?? 0 : 0;
        var shade = Style != "" ? null : state switch { ControlState.Hover => Light, ControlState.Pressed => Dark, _ => null };
        for (var i = 0; i < Object.Behaviours.Count; i++)
            if (Object.Behaviours[i] is Graphic and not Control) ((Graphic)Object.Behaviours[i]).Shade = shade;
        Changed();
    }

    private static SKPaint Times(float light) => new()
    {
        ColorFilter = SKColorFilter.CreateColorMatrix([light, 0, 0, 0, 0, 0, light, 0, 0, 0, 0, 0, light, 0, 0, 0, 0, 0, 1, 0]),
    };
}
