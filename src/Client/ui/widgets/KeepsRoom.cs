using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>For a column whose length changes, as in a popup: the box around it grows and shrinks with it.</summary>
public class KeepsRoom : GameBehaviour, ISizeListener
{
    public SceneObject box;

    /// <summary>The least and the greatest height of the column for which the box makes room: a longer one scrolls.</summary>
    public float least, most = float.MaxValue;

    /// <summary>The player's pointer is on something in the column: the box keeps its size, and what is added scrolls.</summary>
    public bool holds;

    public override void OnEnabled() => OnSizeChanged();

    public void OnSizeChanged()
    {
        if (!holds) box?.Resize(box.Size + new Vector2(0, Math.Clamp(Object.Height, least, most) - Object.Parent.Height));
    }
}
