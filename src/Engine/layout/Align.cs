namespace Quorvel.Engine;

/// <summary>Where content is placed in a larger box. The values are in reading order.</summary>
public enum Align
{
    TopLeft,
    Top,
    TopRight,
    Left,
    Center,
    Right,
    BottomLeft,
    Bottom,
    BottomRight,
}
