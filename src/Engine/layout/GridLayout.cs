using System.Numerics;

namespace Quorvel.Engine;

/// <summary>Children in cells of one size, row by row, as many in a row as the box holds.</summary>
public sealed class GridLayout : LayoutGroup
{
    private Vector2 cellSize = new(64, 64);
    private Vector2 spacing;

    public Vector2 CellSize { get => cellSize; set => Set(ref cellSize, value); }

    public Vector2 Spacing { get => spacing; set => Set(ref spacing, value); }

    protected override void Arrange(List<SceneObject> children)
    {
        var step = cellSize + spacing;
        var free = Object.Size - new Vector2(Padding.Width, Padding.Height);
        // Half a unit forgives a box whose width was rounded.
        var columns = Math.Max(1, (int)((free.X + spacing.X + 0.5f) / step.X));
        var rows = (children.Count + columns - 1) / columns;
        var needed = new Vector2(Math.Min(columns, children.Count), rows) * step - spacing;
        if (FitToContent) Object.Resize(new Vector2(Object.Width, Math.Max(0, needed.Y) + Padding.Height));
        free.Y = Object.Height - Padding.Height;
        var start = new Vector2(Padding.Left, Padding.Top) + (free - needed) * AlignFactor;
        for (var i = 0; i < children.Count; i++)
        {
            var place = start + new Vector2(i % columns, i / columns) * step;
            children[i].PlaceBox(place.X, place.Y, cellSize.X, cellSize.Y, Anchor.TopLeft);
        }
    }
}
