using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>
/// A control's look comes from a style of the theme. If its object has an image with a sprite, the sprite is drawn instead, and is lightened
/// or darkened to show the control's state.
/// </summary>
public abstract partial class Control
{
    private static readonly SKPaint Light = Times(1.1f);
    private static readonly SKPaint Dark = Times(0.8f);

    /// <summary>Lightens graphics without a border, on which the weaker <see cref="Light"/> can hardly be seen.</summary>
    internal static readonly SKPaint Bright = Times(1.17f);

    private string? styleName;
    private Style? look;
    private bool greyLabels;

    /// <summary>Name of a style of the theme; empty for none.</summary>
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

    /// <summary>How much space the control's label leaves free at each side of the control.</summary>
    internal virtual SKRect LabelRoom => Look?.Padding ?? default;

    internal virtual Align LabelAlign => Align.Center;

    internal Style? Look => Style == "" ? null : look ??= Stage.Theme.Style(Style);

    private bool HasPicture => Object.Get<Image>() is { Enabled: true, SpriteName: not "" };

    public override SKRect Area(Vector2 size) => SKRect.Inflate(SKRect.Create(size.X, size.Y), Stage.ShadowReach, Stage.ShadowReach);

    public override void Draw(SKCanvas canvas, Vector2 size)
    {
        // The game grays out a button by setting the color of the image on its object.
        if (Look is { } style && !HasPicture) DrawBack(canvas, size, style, Stage.Theme.CodeColors.Image(Object.Get<Image>()?.Color ?? Color));
        if (!ShowsFocus) return;
        var ring = Look?.Focus ?? Stage.Sprites.Find("focus");
        ring?.Draw(canvas, FocusBox(size), SKColors.White);
    }

    /// <summary>
    /// True when a press at the point hits the control. If its object has an image, the press must hit a part of the image that can be
    /// pressed. Otherwise it can hit any part of the box.
    /// </summary>
    public override bool Covers(Vector2 point, Vector2 size)
    {
        if (!base.Covers(point, size)) return false;
        if (Style != "" && !HasPicture) return true;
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

    /// <summary>Call this after the control's state or value has changed.</summary>
    internal virtual void Show()
    {
        if (Object is null) return;
        var state = State;
        Object.Sunk = state == ControlState.Pressed ? Look?.Sinks ?? 0 : 0;
        if (Object.Get<Image>() is { } picture) picture.Shade = state switch { ControlState.Hover => Light, ControlState.Pressed => Dark, _ => null };
        if (greyLabels != (state == ControlState.Disabled)) ShowLabels(greyLabels = !greyLabels);
        Redraw();
    }

    /// <summary>Grays out the texts that have the control's style, or restores their usual look.</summary>
    private void ShowLabels(bool grey)
    {
        if (Look is not { DisabledText: not null } style) return;
        foreach (var child in Object.Children)
            if (child.Get<Text>() is { } label && label.Style == Style) label.Look = style.Text(grey ? ControlState.Disabled : ControlState.Normal);
    }

    private static SKPaint Times(float light) => new()
    {
        ColorFilter = SKColorFilter.CreateColorMatrix([light, 0, 0, 0, 0, 0, light, 0, 0, 0, 0, 0, light, 0, 0, 0, 0, 0, 1, 0]),
    };
}
