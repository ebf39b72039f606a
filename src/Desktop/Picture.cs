using Quorvel.Engine;

namespace Quorvel.Desktop;

/// <summary>The window's content, and how it gets to the display.</summary>
public abstract class Picture : IDisposable
{
    public abstract void Draw(Stage stage);

    /// <summary>Whether <see cref="Draw"/> waits until the display can take the next frame.</summary>
    public virtual bool WaitsForDisplay => false;

    public abstract void Dispose();
}
