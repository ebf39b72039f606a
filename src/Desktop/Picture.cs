using SkiaSharp;

namespace Quorvel.Desktop;

/// <summary>The window's content: a canvas of its pixel size, and the way from there to the display.</summary>
internal abstract class Picture : IDisposable
{
    /// <summary>The canvas for the next picture. What it holds before is not defined.</summary>
    public abstract SKCanvas Begin(int width, int height);

    public abstract void Show();

    /// <summary>True when <see cref="Show"/> returns no sooner than the display can take the next picture.</summary>
    public virtual bool WaitsForDisplay => false;

    public abstract void Dispose();
}
