using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

internal enum DrawKind
{
    /// <summary>A graphic is drawn.</summary>
    Show,

    /// <summary>What follows is cut to a frame, until it closes.</summary>
    Open,
    Close,

    /// <summary>What follows is pale, until it ends.</summary>
    Pale,
    EndPale,
}

/// <summary>One thing to do for a picture, and everything that decides how it looks.</summary>
internal record struct DrawStep(DrawKind Kind, Behaviour? By, SKMatrix Matrix, Vector2 Size, SKPaint? Shade, int Version)
{
    /// <summary>The part of the picture that it can change.</summary>
    public SKRectI Bounds { get; set; }

    /// <summary>For a frame that opens, the step that closes it.</summary>
    public int End { get; set; }

    /// <summary>Less than 1 while it fades.</summary>
    public float Strength { get; set; }

    public readonly bool LooksLike(in DrawStep other) =>
        Version == other.Version && Strength == other.Strength && Size == other.Size && Shade == other.Shade && Matrix.ScaleX == other.Matrix.ScaleX && Matrix.ScaleY == other.Matrix.ScaleY
        && Matrix.TransX == other.Matrix.TransX && Matrix.TransY == other.Matrix.TransY && Matrix.SkewX == other.Matrix.SkewX && Matrix.SkewY == other.Matrix.SkewY;
}
