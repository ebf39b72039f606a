using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A column whose length changes, as in a popup: the box around it grows and shrinks with it.</summary>
public class KeepsRoom : GameBehaviour, ISizeListener
{
    public SceneObject box;

    /// <summary>The box never becomes lower than for so much, nor higher: what is longer scrolls.</summary>
    public float least, most = float.MaxValue;

    /// <summary>The player has his pointer on something there: what comes scrolls.</summary>
    public bool holds;

    public override void OnEnabled() => OnSizeChanged();

    public void OnSizeChanged()
    {
        if (!holds) box?.Resize(box.Size + new Vector2(0, Math.Clamp(Object.Height, least, most) - Object.Parent.Height));
    }
}
