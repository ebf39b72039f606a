using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The tiles with which the player chooses a kind of battle. Battles against random opponents have no tile here. Up to three tiles form one column;
/// more form two columns of narrow tiles.
/// </summary>
public class BattleTiles : GameBehaviour
{
    private const int Column = 3;

    private Vector2 wide;

    public override void OnEnabled()
    {
        var grid = Get<GridLayout>();
        if (wide == default) wide = grid.CellSize;
        var narrow = Object.Children.Count(static tile => tile.Active) > Column;
        foreach (var tile in Object.Children) Arrange(tile, narrow);
        grid.CellSize = narrow ? wide with { X = (wide.X - grid.Spacing.X) / 2 } : wide;
    }

    private static void Arrange(SceneObject tile, bool narrow)
    {
        foreach (var element in tile.Children)
        {
            Arrange(element, narrow);
            element.Get<NarrowPlace>()?.Apply(narrow);
        }
    }
}

/// <summary>Where an element is placed in a narrow tile, and how its text looks there.</summary>
public class NarrowPlace : GameBehaviour
{
    public float[] rect;
    public string style;
    public Align align;

    private (float[] Rect, string Style, Align Align)? wide;

    internal void Apply(bool narrow)
    {
        var text = Get<Text>();
        var corner = (Object.Parent.Size - Object.Size) / 2;
        wide ??= ([corner.X + Object.LocalPosition.X, corner.Y - Object.LocalPosition.Y, Object.Width, Object.Height], text?.Style, text?.Align ?? default);
        var place = narrow ? rect : wide.Value.Rect;
        Object.PlaceBox(place[0], place[1], place[2], place[3], Anchor.TopLeft);
        if (style is not null) (text.Style, text.Align) = narrow ? (style, align) : (wide.Value.Style, wide.Value.Align);
    }
}
