using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A strike on its way: it stands where the plane is to fly.</summary>
public class CtlRTSSkill : GameBehaviour
{
    public AnimFlight animFlight;

    public override void OnEnabled() => animFlight ??= Get<AnimFlight>();

    public virtual void init(SceneObject obj, string planeName, string missName, string exp)
    {
        // The window shows more of the map from afar: the plane crosses it in the same time.
        animFlight.lineSpeed /= u.rtsOverlayCamera.Zoom;
        animFlight.init(obj.Position, planeName, missName, exp);
    }
}
