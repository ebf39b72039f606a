using SkiaSharp;

namespace Quorvel.Desktop;

/// <summary>The window's content: a canvas of its pixel size, and the way from there to the display.</summary>
internal abstract class Picture : IDisposable
{
    /// <summary>The canvas for the next picture.</summary>
    /// <param name="kept">True when it still holds the last one.</param>
    public abstract SKCanvas Begin(int width, int height, out bool kept);

    /// <summary>Shows it.</summary>
    /// <param name="changed">Where it differs from the last one.</param>
    public abstract void Show(ReadOnlySpan<SKRectI> changed);

    /// <summary>True when <see cref="Show"/> returns no sooner than the display can take the next picture.</summary>
    public virtual bool WaitsForDisplay => false;

    public abstract void Dispose();
}
