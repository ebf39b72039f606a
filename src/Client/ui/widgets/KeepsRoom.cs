using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A column whose length changes, as in a popup: the box around it grows and shrinks with it.</summary>
public class KeepsRoom : GameBehaviour, ISizeListener
{
    public SceneObject box;

    /// <summary>The box never becomes lower than for so much.</summary>
    public float least;

    public override void OnEnabled() => OnSizeChanged();

    public void OnSizeChanged() => box?.Height += Math.Max(least, Object.Height) - Object.Parent.Height;
}
