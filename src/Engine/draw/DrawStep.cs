using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

internal enum DrawKind
{
    /// <summary>A graphic is drawn.</summary>
    Show,

    /// <summary>The steps from here to <see cref="Close"/> are clipped to a frame.</summary>
    Open,
    Close,

    /// <summary>The steps from here to <see cref="EndPale"/> are drawn pale, because their object is fading out.</summary>
    Pale,
    EndPale,
}

/// <summary>One step in drawing a picture, with everything that decides how it looks.</summary>
internal record struct DrawStep(DrawKind Kind, Behaviour? By, SKMatrix Matrix, Vector2 Size, SKPaint? Shade, int Version)
{
    /// <summary>The part of the picture that this step can change.</summary>
    public SKRectI Bounds { get; set; }

    /// <summary>If this step opens a frame: the index of the step that closes it.</summary>
    public int End { get; set; }

    /// <summary>Less than 1 while the object is fading out.</summary>
    public float Strength { get; set; }

    public readonly bool LooksLike(in DrawStep other) =>
        Version == other.Version && Strength == other.Strength && Size == other.Size && Shade == other.Shade && Matrix.ScaleX == other.Matrix.ScaleX && Matrix.ScaleY == other.Matrix.ScaleY
        && Matrix.TransX == other.Matrix.TransX && Matrix.TransY == other.Matrix.TransY && Matrix.SkewX == other.Matrix.SkewX && Matrix.SkewY == other.Matrix.SkewY;
}
