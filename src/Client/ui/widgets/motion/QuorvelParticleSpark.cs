using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Makes sparks fly where the player presses, while <see cref="allowClick"/> is set.</summary>
public class QuorvelParticleSpark : GameBehaviour, IPointerDown
{
    public Camera particleCamera;

    /// <summary>Holds the sparks.</summary>
    public SceneObject animationCanvas;

    public bool allowClick;

    public override void OnEnabled() => allowClick = false;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (!allowClick) return;
        var place = particleCamera.ScreenToWorld(new Vector3(pointer.Position, 0));
        var spark = Stage.Templates.Instantiate("Particles/FireSpark", animationCanvas);
        spark.Position = place with { Z = -100 };
        xDebug.Log("spark " + spark.Position);
    }
}
