using System.Numerics;

namespace Quorvel.Engine;

/// <summary>
/// Lays out the children in cells of equal size, with as many in a row as fit into the box. If they are centered, all rows are about equally long.
/// </summary>
public sealed class GridLayout : LayoutGroup
{
    private Vector2 cellSize = new(64, 64);
    private Vector2 spacing;

    public Vector2 CellSize { get => cellSize; set => Set(ref cellSize, value); }

    public Vector2 Spacing { get => spacing; set => Set(ref spacing, value); }

    protected override void Arrange(List<SceneObject> children)
    {
        var step = cellSize + spacing;
        var free = Object.Width - Padding.Width;
        // Half a unit is added in case the box's width was rounded down.
        var columns = Math.Max(1, (int)((free + spacing.X + 0.5f) / step.X));
        var rows = (children.Count + columns - 1) / columns;
        if (AlignFactor.X == 0.5f && rows > 1) columns = (children.Count + rows - 1) / rows;
        var height = Math.Max(0, rows * step.Y - spacing.Y);
        if (FitToContent) Object.Resize(new Vector2(Object.Width, height + Padding.Height));
        var top = Padding.Top + (Object.Height - Padding.Height - height) * AlignFactor.Y;
        for (var i = 0; i < children.Count; i++)
        {
            var (row, column) = Math.DivRem(i, columns);
            var width = Math.Min(columns, children.Count - row * columns) * step.X - spacing.X;
            children[i].PlaceBox(Padding.Left + (free - width) * AlignFactor.X + column * step.X, top + row * step.Y, cellSize.X, cellSize.Y, Anchor.TopLeft);
        }
    }
}
