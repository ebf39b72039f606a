using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>Shows as much of its content as fits into its box. The player scrolls it by dragging, with the wheel or with the bars.</summary>
public sealed partial class ScrollView : Graphic, IFrame, ILayoutGroup
{
    /// <summary>How far the shadows and glows of a row may reach beyond the row's box.</summary>
    private const float RowMargin = 24;

    /// <summary>A view that is no farther than this from its end counts as being at the end.</summary>
    private const float NearEnd = 20;

    private SceneObject? content;

    /// <summary>How far scrolling has moved the content to the left (X) and up (Y).</summary>
    private Vector2 offset;

    /// <summary>How far down the content could be scrolled when it was last arranged.</summary>
    private float end;

    /// <summary>The object that is scrolled: the first child, unless another object has been set.</summary>
    public SceneObject? Content
    {
        get => content is { Destroyed: false } ? content : Object is { Children.Count: > 0 } ? content = Adopt(Object.Children[0]) : null;
        set
        {
            if (content == value) return;
            if (content is not null) content.Viewer = null;
            content = Adopt(value);
            Object?.LayoutChanged();
        }
    }

    public bool Horizontal { get; set; }

    public bool Vertical { get; set; } = true;

    /// <summary>If true, the end of the content stays in view when the content grows, unless the player has scrolled away from it.</summary>
    public bool KeepsEnd { get; set; }

    /// <summary>0 is the left end, 1 the right one.</summary>
    public float HorizontalPosition
    {
        get => Room.X > 0 ? Math.Clamp(offset.X / Room.X, 0, 1) : 0;
        set
        {
            if (value == HorizontalPosition) return;
            if (value != 0) Stage.Arrange();
            MoveTo(offset with { X = Math.Clamp(value, 0, 1) * Room.X });
        }
    }

    /// <summary>1 is the top, 0 the bottom.</summary>
    public float VerticalPosition
    {
        get => Room.Y > 0 ? 1 - Math.Clamp(offset.Y / Room.Y, 0, 1) : 1;
        set
        {
            if (value == VerticalPosition) return;
            if (value != 1) Stage.Arrange();
            MoveTo(offset with { Y = (1 - Math.Clamp(value, 0, 1)) * Room.Y });
        }
    }

    /// <summary>Raised after each movement.</summary>
    public event Action? Scrolled;

    /// <summary>How far the content can be scrolled in each direction.</summary>
    private Vector2 Room => Content is { } moves
        ? new Vector2(Horizontal ? Math.Max(0, moves.Width - Object.Width) : 0, Vertical ? Math.Max(0, moves.Height - Object.Height) : 0)
        : Vector2.Zero;

    /// <summary>Moves the content just far enough to bring the object into view.</summary>
    public void ScrollTo(SceneObject child)
    {
        Stage.Arrange();
        var from = Object.FromScreen(child.ScreenPoint(0, 1));
        var to = Object.FromScreen(child.ScreenPoint(1, 0));
        MoveTo(offset + new Vector2(Missing(from.X, to.X, Object.Width), Missing(from.Y, to.Y, Object.Height)));

        static float Missing(float from, float to, float room) => from < 0 ? from : to > room ? Math.Min(from, to - room) : 0;
    }

    /// <summary>Puts the content in its place. The stage calls this after the content, the view or the bars have changed.</summary>
    public void Arrange()
    {
        var room = Room.Y;
        if (KeepsEnd && room > end && offset.Y >= end - NearEnd) MoveTo(offset with { Y = room });
        else Place(Moving ? offset : Inside(offset));
        end = room;
        ShowBars();
    }

    public override void Draw(SKCanvas canvas, Vector2 size) { }

    public void BeforeChildren(SKCanvas canvas, Vector2 size)
    {
        canvas.Save();
        canvas.ClipRect(new SKRect(0, 0, size.X, size.Y));
    }

    public void AfterChildren(SKCanvas canvas, Vector2 size) => canvas.Restore();

    public bool LetsThrough(Vector2 point, Vector2 size) => Covers(point, size);

    /// <summary>True when a child of the content lies outside the view, so it needn't be drawn.</summary>
    internal bool Misses(SceneObject row)
    {
        if (row.LocalEuler != Vector3.Zero || content is null || row.Size == Vector2.Zero) return false;
        // First the view's edges, then the row's, both measured from the content's pivot.
        var left = (Object.Pivot.X * Object.Width + content.LocalPosition.X) * -1;
        var bottom = (Object.Pivot.Y * Object.Height + content.LocalPosition.Y) * -1;
        var x = row.LocalPosition.X - row.Pivot.X * row.Width * row.LocalScale.X;
        var y = row.LocalPosition.Y - row.Pivot.Y * row.Height * row.LocalScale.Y;
        return x > left + Object.Width + RowMargin || x + row.Width * row.LocalScale.X < left - RowMargin
            || y > bottom + Object.Height + RowMargin || y + row.Height * row.LocalScale.Y < bottom - RowMargin;
    }

    private SceneObject? Adopt(SceneObject? moves)
    {
        if (moves is not null) moves.Viewer = this;
        return moves;
    }

    private Vector2 Inside(Vector2 place) => Vector2.Clamp(place, Vector2.Zero, Room);

    private void MoveTo(Vector2 place)
    {
        Rest();
        Place(Inside(place));
        ShowBars();
    }

    private void Place(Vector2 place)
    {
        if (Content is not { } moves) return;
        var moved = offset != place;
        offset = place;
        // The content moves by whole device pixels, so that the gaps between rows and texts don't change while it scrolls.
        var scale = Stage.View.Scale;
        var x = -MathF.Round(place.X * scale) / scale - Object.Pivot.X * Object.Width + moves.Pivot.X * moves.Width;
        var y = MathF.Round(place.Y * scale) / scale + (1 - Object.Pivot.Y) * Object.Height - (1 - moves.Pivot.Y) * moves.Height;
        var at = moves.LocalPosition;
        moves.LocalPosition = new Vector3(Horizontal ? x : at.X, Vertical ? y : at.Y, at.Z);
        if (moved) Scrolled?.Invoke();
    }
}
