using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Makes a box, such as a popup's window, grow and shrink with the column in it.</summary>
public class KeepsRoom : GameBehaviour, ISizeListener
{
    public SceneObject box;

    /// <summary>The least and the greatest height that the box offers the column. A longer column scrolls.</summary>
    public float least, most = float.MaxValue;

    /// <summary>
    /// Set this while the player's pointer may be on something in the column. The box then keeps its size, and a column that grows has to
    /// scroll.
    /// </summary>
    public bool holds;

    public override void OnEnabled() => OnSizeChanged();

    public void OnSizeChanged()
    {
        if (!holds) box?.Resize(box.Size + new Vector2(0, Math.Clamp(Object.Height, least, most) - Object.Parent.Height));
    }
}
