using System.Numerics;

namespace Quorvel.Engine;

/// <summary>Children one after another, each of its own size.</summary>
public abstract class LineLayout : LayoutGroup
{
    private float spacing;
    private bool stretch;
    private bool reversed;

    public float Spacing { get => spacing; set => Set(ref spacing, value); }

    /// <summary>Makes each child fill the box across the line.</summary>
    public bool Stretch { get => stretch; set => Set(ref stretch, value); }

    /// <summary>Lays the first child at the end, as in a list that grows upwards.</summary>
    public bool Reversed { get => reversed; set => Set(ref reversed, value); }

    /// <summary>Arranges along one axis, 0 for x and 1 for y.</summary>
    protected void ArrangeAlong(int axis, List<SceneObject> children)
    {
        var across = 1 - axis;
        if (reversed) children.Reverse();
        var (before, after) = (new Vector2(Padding.Left, Padding.Top), new Vector2(Padding.Right, Padding.Bottom));
        if (stretch)
        {
            // A child may set its length by its breadth, as a paragraph does.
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
