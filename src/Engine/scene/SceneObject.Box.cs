using System.Numerics;

namespace Quorvel.Engine;

/// <summary>
/// The part of the parent's box that a child is tied to: either a point, to which the child keeps its distance, or a span, with which the child
/// stretches. Both coordinates run from 0 to 1, beginning at the lower left corner of the parent's box.
/// </summary>
public readonly record struct Anchor(Vector2 Min, Vector2 Max)
{
    public static readonly Anchor Center = At(0.5f, 0.5f);
    public static readonly Anchor TopLeft = At(0, 1);
    public static readonly Anchor Top = At(0.5f, 1);
    public static readonly Anchor TopRight = At(1, 1);
    public static readonly Anchor Left = At(0, 0.5f);
    public static readonly Anchor Right = At(1, 0.5f);
    public static readonly Anchor BottomLeft = At(0, 0);
    public static readonly Anchor Bottom = At(0.5f, 0);
    public static readonly Anchor BottomRight = At(1, 0);
    public static readonly Anchor Fill = new(Vector2.Zero, Vector2.One);

    public static Anchor At(float x, float y) => new(new Vector2(x, y), new Vector2(x, y));
}

/// <summary>
/// The rectangle of a control or of an object in the city. Its middle is <see cref="LocalPosition"/> unless the pivot says otherwise.
/// </summary>
public sealed partial class SceneObject
{
    private Anchor anchor = Anchor.Center;
    private Vector2 pivot = new(0.5f, 0.5f);
    private Vector2 anchoredPosition;
    private Vector2 sizeOffset;
    private Vector2 size;

    /// <summary>True after the object has been given an anchor: from then on, its place depends on the parent's box.</summary>
    public bool IsBox { get; private set; }

    public Anchor Anchor
    {
        get => anchor;
        set
        {
            if (IsBox && anchor == value) return;
            IsBox = true;
            anchor = value;
            Fit();
        }
    }

    /// <summary>The point of the box that is at the object's position, from 0 to 1 in each direction. The object turns and grows around it.</summary>
    public Vector2 Pivot
    {
        get => pivot;
        set
        {
            if (pivot == value) return;
            pivot = value;
            FitChildren();
            PlaceChanged();
        }
    }

    /// <summary>Distance of the pivot from the middle of the anchor, y up.</summary>
    public Vector2 AnchoredPosition
    {
        get => anchoredPosition;
        set
        {
            if (anchoredPosition == value) return;
            anchoredPosition = value;
            Fit();
        }
    }

    /// <summary>Width and height of the box; setting them keeps the anchor.</summary>
    public Vector2 Size
    {
        get => size;
        set
        {
            if (size == value) return;
            sizeOffset = value - AnchorSpan();
            SetSize(value);
        }
    }

    public float Width
    {
        get => size.X;
        set => Size = new Vector2(value, size.Y);
    }

    public float Height
    {
        get => size.Y;
        set => Size = new Vector2(size.X, value);
    }

    /// <summary>Sets the size. The side at which the box is anchored stays where it is.</summary>
    public void Resize(Vector2 to)
    {
        if (size == to) return;
        var shift = ((anchor.Min + anchor.Max) / 2 - pivot) * (size - to);
        LocalPosition += new Vector3(shift, 0);
        Size = to;
    }

    /// <summary>Places the box by its distances from the parent's upper left corner, y down. From then on, the box keeps its distance to <paramref name="to"/>.</summary>
    public void PlaceBox(float x, float y, float width, float height, Anchor to)
    {
        IsBox = true;
        anchor = to;
        var parentSize = Parent?.size ?? Vector2.Zero;
        sizeOffset = new Vector2(width, height) - AnchorSpan();
        var corner = new Vector2(x + width * pivot.X, parentSize.Y - y - height * (1 - pivot.Y));
        anchoredPosition = corner - (to.Min + to.Max) / 2 * parentSize;
        Fit();
    }

    /// <summary>
    /// Makes this object's layout groups place its children again before the next drawing. Called when a child
    /// is added, removed, shown or hidden, and when the object or a child changes its size.
    /// </summary>
    internal void LayoutChanged()
    {
        Redraw();
        if (!lays) return;
        foreach (var behaviour in behaviours)
            if (behaviour is ILayoutGroup group) Stage.LayoutLater(group);
    }

    internal void Fit()
    {
        var point = AnchorPoint() + anchoredPosition;
        if (localPosition.X != point.X || localPosition.Y != point.Y)
        {
            localPosition = new Vector3(point, localPosition.Z);
            PlaceChanged();
        }
        SetSize(AnchorSpan() + sizeOffset);
    }

    private void SetSize(Vector2 value)
    {
        if (size == value) return;
        size = value;
        if (Stage.Screens.FromRight) MarkWorldStale();
        FitChildren();
        foreach (var behaviour in behaviours)
            if (behaviour is ISizeListener listener) listener.OnSizeChanged();
        LayoutChanged();
        Parent?.LayoutChanged();
    }

    private void FitChildren()
    {
        foreach (var child in children)
            if (child.IsBox) child.Fit();
    }

    /// <summary>The middle of the anchor, measured from the parent's pivot.</summary>
    private Vector2 AnchorPoint() =>
        Parent is null ? Vector2.Zero : ((anchor.Min + anchor.Max) / 2 - Parent.pivot) * Parent.size;

    private Vector2 AnchorSpan() => IsBox && Parent is not null ? (anchor.Max - anchor.Min) * Parent.size : Vector2.Zero;
}

/// <summary>Places the children of its object. After a change, it runs before the next drawing or pointer event.</summary>
public interface ILayoutGroup
{
    SceneObject Object { get; }

    void Arrange();
}

public interface ISizeListener
{
    void OnSizeChanged();
}
