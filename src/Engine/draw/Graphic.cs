using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>A behavior that draws something inside the box of its object.</summary>
public abstract class Graphic : Behaviour
{
    private SKColorF color = new(1, 1, 1, 1);

    /// <summary>Tint and opacity. White leaves the colors as they are.</summary>
    public SKColorF Color
    {
        get => color;
        set
        {
            if (color == value) return;
            color = value;
            Redraw();
        }
    }

    public float Alpha
    {
        get => color.Alpha;
        set => Color = color.WithAlpha(value);
    }

    /// <summary>If true, a press on this graphic doesn't reach the objects behind it.</summary>
    public bool BlocksPointer { get; set; } = true;

    /// <summary>Lightens or darkens the graphic while the control on its object is hovered over or pressed.</summary>
    internal SKPaint? Shade { get; set; }

    /// <summary>If true, the graphic is drawn lighter, like a control under the pointer.</summary>
    public bool Lit
    {
        get => Shade is not null;
        set
        {
            if (Lit == value) return;
            Shade = value ? Control.Bright : null;
            Redraw();
        }
    }

    /// <summary>The area of a graphic that may draw anywhere in the window.</summary>
    protected static SKRect Everywhere { get; } = new(-1e6f, -1e6f, 1e6f, 1e6f);

    /// <summary>
    /// The area that <see cref="Draw"/> may reach, shadows and glows included. Only this area is redrawn after a
    /// change, so anything drawn outside it leaves traces.
    /// </summary>
    public virtual SKRect Area(Vector2 size) => Everywhere;

    /// <summary>Draws into a canvas whose origin is the box's upper left corner. On this canvas, y grows downward.</summary>
    public abstract void Draw(SKCanvas canvas, Vector2 size);

    /// <summary>True when the point, in the coordinates of <see cref="Draw"/>, lies on the graphic.</summary>
    public virtual bool Covers(Vector2 point, Vector2 size) =>
        point.X >= 0 && point.Y >= 0 && point.X < size.X && point.Y < size.Y;

    internal SKRect AreaIn(Vector2 size)
    {
        try
        {
            return Area(size);
        }
        catch (Exception exception)
        {
            SwitchOff(exception);
            return SKRect.Empty;
        }
    }

    /// <summary>
    /// Draws the graphic, lightened or darkened by its <see cref="Shade"/>. If a graphic throws an exception, it is
    /// no longer shown, and everything else is still drawn.
    /// </summary>
    internal void DrawShaded(SKCanvas canvas, Vector2 size)
    {
        var before = Shade is { } shade ? canvas.SaveLayer(Area(size), shade) : -1;
        var sprites = Stage.Sprites;
        sprites.DrawnBy = this;
        try
        {
            Draw(canvas, size);
        }
        catch (Exception exception)
        {
            SwitchOff(exception);
        }
        sprites.DrawnBy = null;
        if (before >= 0) canvas.RestoreToCount(before);
    }

    private void SwitchOff(Exception exception)
    {
        Enabled = false;
        Log.Error($"{GetType().Name} on {Object.Path} can't be drawn and is switched off", exception);
    }

    /// <summary>Call this after anything visible in the graphic has changed.</summary>
    protected internal void Redraw()
    {
        if (Object is { ActiveInScene: true }) Object.Redraw(inPlace: true);
    }
}

/// <summary>
/// Clips the children of its object to a shape inside the object's box. The shape itself isn't visible.
/// </summary>
public interface IFrame
{
    void BeforeChildren(SKCanvas canvas, Vector2 size);

    void AfterChildren(SKCanvas canvas, Vector2 size);

    /// <summary>If this returns false, a press at that point reaches neither the object nor its children.</summary>
    bool LetsThrough(Vector2 point, Vector2 size);
}
