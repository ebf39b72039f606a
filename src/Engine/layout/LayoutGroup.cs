using System.Numerics;

namespace Quorvel.Engine;

/// <summary>Places the active children of its object one after another, anew after each change of them. Hidden ones take no space.</summary>
public abstract class LayoutGroup : Behaviour, ILayoutGroup
{
    private Padding padding;
    private Vector2 spacing;
    private Align align;
    private bool fitToContent;

    public Padding Padding { get => padding; set => Set(ref padding, value); }

    /// <summary>Between neighbours, across and down.</summary>
    public Vector2 Spacing { get => spacing; set => Set(ref spacing, value); }

    /// <summary>Where the children lie together when the box is larger than they need.</summary>
    public Align Align { get => align; set => Set(ref align, value); }

    /// <summary>Makes the box as large as its children and padding need, along the directions in which it grows.</summary>
    public bool FitToContent { get => fitToContent; set => Set(ref fitToContent, value); }

    public override void OnEnabled() => Object.LayoutChanged();

    public abstract void Arrange();

    protected void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        Object?.LayoutChanged();
    }
}

public sealed class VerticalLayout : LayoutGroup
{
    public override void Arrange() { }
}

public sealed class HorizontalLayout : LayoutGroup
{
    public override void Arrange() { }
}

/// <summary>Cells of one size, row by row.</summary>
public sealed class GridLayout : LayoutGroup
{
    private Vector2 cellSize = new(64, 64);

    public Vector2 CellSize { get => cellSize; set => Set(ref cellSize, value); }

    public override void Arrange() { }
}
