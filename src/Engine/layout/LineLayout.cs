using System.Numerics;

namespace Quorvel.Engine;

/// <summary>Lays out the children one after another, each in its own size.</summary>
public abstract class LineLayout : LayoutGroup
{
    private float spacing;
    private bool stretch;
    private bool reversed;

    public float Spacing { get => spacing; set => Set(ref spacing, value); }

    /// <summary>Makes each child in a row as high as the box, and each child in a column as wide as the box.</summary>
    public bool Stretch { get => stretch; set => Set(ref stretch, value); }

    /// <summary>Begins with the last child, as in a list that grows upward.</summary>
    public bool Reversed { get => reversed; set => Set(ref reversed, value); }

    /// <summary>Places the children along one axis, 0 for x and 1 for y.</summary>
    protected void ArrangeAlong(int axis, List<SceneObject> children)
    {
        var across = 1 - axis;
        if (reversed) children.Reverse();
        var (before, after) = (new Vector2(Padding.Left, Padding.Top), new Vector2(Padding.Right, Padding.Bottom));
        if (stretch)
        {
            // The breadth is set first because a child's length may depend on it: a narrower text needs more lines.
            var breadth = Math.Max(0, Object.Size[across] - before[across] - after[across]);
            foreach (var child in children) child.Size = With(child.Size, across, breadth);
        }
        var length = spacing * Math.Max(0, children.Count - 1);
        foreach (var child in children) length += child.Size[axis];
        if (FitToContent) Object.Resize(With(Object.Size, axis, length + before[axis] + after[axis]));

        var free = Object.Size - before - after;
        var place = before;
        place[axis] += (free[axis] - length) * AlignFactor[axis];
        foreach (var child in children)
        {
            var size = child.Size;
            place[across] = before[across] + (free[across] - size[across]) * AlignFactor[across];
            child.PlaceBox(place.X, place.Y, size.X, size.Y, Anchor.TopLeft);
            place[axis] += size[axis] + spacing;
        }
    }

    private static Vector2 With(Vector2 size, int axis, float value)
    {
        size[axis] = value;
        return size;
    }
}

public sealed class HorizontalLayout : LineLayout
{
    protected override void Arrange(List<SceneObject> children) => ArrangeAlong(0, children);
}

public sealed class VerticalLayout : LineLayout
{
    protected override void Arrange(List<SceneObject> children) => ArrangeAlong(1, children);
}
