using System.Numerics;

namespace Quorvel.Engine;

/// <summary>
/// The visible part of the stage, in logical units. It is 960 by 640 or, if the window has different proportions, larger in one direction. Screen
/// points are measured from the lower left corner, y up.
/// </summary>
public sealed class View(Stage stage)
{
    public const float DesignWidth = 960;
    public const float DesignHeight = 640;

    public float Width { get; private set; } = DesignWidth;

    public float Height { get; private set; } = DesignHeight;

    /// <summary>Device pixels for one logical unit.</summary>
    public float Scale { get; private set; } = 1;

    public int PixelWidth { get; private set; } = (int)DesignWidth;

    public int PixelHeight { get; private set; } = (int)DesignHeight;

    /// <summary>Raised after each change of size or scale.</summary>
    public event Action? Changed;

    public void Resize(int pixelWidth, int pixelHeight)
    {
        if (pixelWidth <= 0 || pixelHeight <= 0 || (pixelWidth == PixelWidth && pixelHeight == PixelHeight)) return;
        (PixelWidth, PixelHeight) = (pixelWidth, pixelHeight);
        Scale = Math.Min(pixelWidth / DesignWidth, pixelHeight / DesignHeight);
        Width = pixelWidth / Scale;
        Height = pixelHeight / Scale;
        stage.Invalidate();
        Changed?.Invoke();
    }

    /// <summary>Whether a screen point is inside the view.</summary>
    public bool Contains(Vector2 point) => point.X >= 0 && point.Y >= 0 && point.X < Width && point.Y < Height;

    /// <summary>Converts a device pixel of the window, y down, to a screen point.</summary>
    public Vector2 FromPixel(float x, float y) => new(x / Scale, Height - y / Scale);
}
