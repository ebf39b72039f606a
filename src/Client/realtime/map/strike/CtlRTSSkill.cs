using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A strike on its way. Its object is at the place that the plane attacks.</summary>
public class CtlRTSSkill : GameBehaviour
{
    public AnimFlight animFlight;

    public override void OnEnabled() => animFlight ??= Get<AnimFlight>();

    public virtual void init(SceneObject obj, string planeName, string missName, string exp)
    {
        // When the player has zoomed out, the window shows more of the map. The plane flies faster then, so
        // that it crosses the window in the same time.
        animFlight.lineSpeed /= u.rtsOverlayCamera.Zoom;
        animFlight.init(obj.Position, planeName, missName, exp);
    }
}
