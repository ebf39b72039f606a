using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

public enum FillMode
{
    /// <summary>Filled from the left.</summary>
    Horizontal,

    /// <summary>Filled from below.</summary>
    Vertical,

    /// <summary>Filled clockwise from the top.</summary>
    Radial,
}

/// <summary>A sprite that is stretched to its object's box, unless <see cref="PreserveAspect"/> or <see cref="Trimmed"/> is set.</summary>
public sealed class Image : Graphic
{
    private Sprite? sprite;
    private string spriteName = "";
    private float fill = 1, shownFill = 1;
    private FillMode fillMode;
    private bool fillReverse;
    private bool preserveAspect;
    private bool trimmed;
    private Dissolve? dissolve;
    private SKPath? wedge;
    private (float Fill, bool Reverse, SKRect Target) wedgeFor;

    public Sprite? Sprite
    {
        get => sprite ??= spriteName == "" ? null : Stage.Sprites.Get(spriteName);
        set
        {
            if (sprite == value && spriteName == (value?.Name ?? "")) return;
            sprite = value;
            spriteName = value?.Name ?? "";
            Redraw();
        }
    }

    /// <summary>The name of the sprite; empty for none.</summary>
    public string SpriteName
    {
        get => spriteName;
        set
        {
            value ??= "";
            if (spriteName == value) return;
            spriteName = value;
            sprite = null;
            Redraw();
        }
    }

    /// <summary>How much of the sprite is shown, from 0 to 1. A bar that takes hours to fill is redrawn only when it has grown visibly.</summary>
    public float Fill
    {
        get => fill;
        set
        {
            fill = Math.Clamp(value, 0, 1);
            if (fill == shownFill) return;
            if (fill is > 0 and < 1 && Object is not null && Math.Abs(fill - shownFill) * (Object.Width + Object.Height) * Stage.View.Scale < 0.5f) return;
            shownFill = fill;
            Redraw();
        }
    }

    public FillMode FillMode { get => fillMode; set => Set(ref fillMode, value); }

    /// <summary>Fills from the other side, or counterclockwise.</summary>
    public bool FillReverse { get => fillReverse; set => Set(ref fillReverse, value); }

    /// <summary>Keeps the sprite's proportions and centers it in the box.</summary>
    public bool PreserveAspect { get => preserveAspect; set => Set(ref preserveAspect, value); }

    /// <summary>
    /// Keeps the proportions but leaves out the empty space around the drawing, so that the drawing itself is as large as the box allows.
    /// </summary>
    public bool Trimmed { get => trimmed; set => Set(ref trimmed, value); }

    /// <summary>True for a picture that points somewhere, such as an arrow: in a mirrored screen it points the other way.</summary>
    public bool Turns { get; set; }

    /// <summary>If true, only the visible parts of the sprite can be pressed. Buildings need this, because they stand close together.</summary>
    public bool PressedByShape { get; set; }

    /// <summary>The value of an effect on the image. "_SliceAmount" dissolves the image: 0 leaves it whole, and at 100 it is gone.</summary>
    public float GetFloat(string property) => EffectOf(property).Amount;

    public void SetFloat(string property, float value)
    {
        var effect = EffectOf(property);
        if (effect.Amount == value) return;
        effect.Amount = value;
        Redraw();
    }

    public override SKRect Area(Vector2 size) => Sprite is { } shown ? shown.Reach(TargetIn(size, shown)) : SKRect.Empty;

    public override void Draw(SKCanvas canvas, Vector2 size)
    {
        if (fill <= 0 || dissolve is { Amount: >= 100 } || Sprite is not { } shown) return;
        if (Turns && Object.Mirrored) canvas.Scale(-1, 1, size.X / 2, 0);
        var target = TargetIn(size, shown);
        var cut = fill < 1;
        if (cut)
        {
            canvas.Save();
            ClipToFill(canvas, target);
        }
        var tint = Stage.Theme.CodeColors.Image(Color);
        if (dissolve is { Amount: > 0 }) dissolve.Draw(canvas, shown, target, tint);
        else shown.Draw(canvas, target, tint);
        if (cut) canvas.Restore();
    }

    public override bool Covers(Vector2 point, Vector2 size)
    {
        if (!base.Covers(point, size) || !PressedByShape || Sprite is not { } shown) return base.Covers(point, size);
        var target = TargetIn(size, shown);
        return shown.Shows((point.X - target.Left) / target.Width, (point.Y - target.Top) / target.Height);
    }

    public override void OnDestroyed()
    {
        wedge?.Dispose();
        wedge = null;
        dissolve?.Dispose();
        dissolve = null;
    }

    private Dissolve EffectOf(string property) =>
        property == Dissolve.Property ? dissolve ??= new Dissolve() : throw new ArgumentException($"an image has no effect value \"{property}\"");

    private SKRect TargetIn(Vector2 size, Sprite sprite)
    {
        if (!preserveAspect && !trimmed) return SKRect.Create(size.X, size.Y);
        var part = trimmed ? sprite.Drawn : SKRect.Create(sprite.Width, sprite.Height);
        var scale = Math.Min(size.X / part.Width, size.Y / part.Height);
        return SKRect.Create(size.X / 2 - part.MidX * scale, size.Y / 2 - part.MidY * scale, sprite.Width * scale, sprite.Height * scale);
    }

    private void ClipToFill(SKCanvas canvas, SKRect target)
    {
        if (fillMode == FillMode.Radial)
        {
            canvas.ClipPath(Wedge(target), antialias: true);
            return;
        }
        // Only the side at which the fill ends is cut off. At the other sides, the sprite's shadow stays.
        var clip = Sprite!.Reach(target);
        if (fillMode == FillMode.Horizontal && fillReverse == Object.Mirrored) clip.Right = target.Left + target.Width * fill;
        else if (fillMode == FillMode.Horizontal) clip.Left = target.Right - target.Width * fill;
        else if (!fillReverse) clip.Top = target.Bottom - target.Height * fill;
        else clip.Bottom = target.Top + target.Height * fill;
        canvas.ClipRect(clip, antialias: true);
    }

    private SKPath Wedge(SKRect target)
    {
        if (wedge is not null && wedgeFor == (fill, fillReverse, target)) return wedge;
        wedge?.Dispose();
        using var shape = new SKPathBuilder();
        var circle = SKRect.Create(target.MidX, target.MidY, 0, 0);
        circle.Inflate(target.Width + target.Height, target.Width + target.Height);
        shape.MoveTo(target.MidX, target.MidY);
        shape.ArcTo(circle, -90, fillReverse ? -360 * fill : 360 * fill, false);
        shape.Close();
        wedgeFor = (fill, fillReverse, target);
        return wedge = shape.Detach();
    }

    private void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        Redraw();
    }
}
