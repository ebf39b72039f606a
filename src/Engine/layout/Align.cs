namespace Quorvel.Engine;

/// <summary>Where a thing lies in a box that is larger than it. The order is that of reading.</summary>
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
