using Quorvel.Engine;

namespace Quorvel.Desktop;

/// <summary>The window's content, and how it gets to the display.</summary>
internal abstract class Picture : IDisposable
{
    /// <summary>Draws the stage, and shows it.</summary>
    public abstract void Draw(Stage stage);

    /// <summary>True when <see cref="Draw"/> returns no sooner than the display can take the next picture.</summary>
    public virtual bool WaitsForDisplay => false;

    public abstract void Dispose();
}
