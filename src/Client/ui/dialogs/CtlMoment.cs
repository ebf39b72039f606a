using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The light and the sign of a great moment. What went wrong has its sign and its sound, too, but no light.</summary>
public class CtlMoment : GameBehaviour
{
    /// <summary>A little less than its motions take: they end at rest, in full view.</summary>
    private const float Length = 2.15f;

    [Scene("momentRays")] public Animator rays;
    [Scene("momentSparks")] public SceneObject sparks;
    [Scene("momentSign")] public Animator sign;
    [Scene("momentSign")] public Image signImage;

    private float passed;

    public virtual void Begin(string spriteName, string sound, bool bright)
    {
        passed = 0;
        // The sparks begin anew.
        Object.Active = sparks.Active = false;
        Object.Active = true;
        rays.Object.Active = sparks.Active = bright;
        signImage.SpriteName = spriteName;
        sign.Play("Moment");
        if (bright) rays.Play("Burst");
        Stage.Sound.PlayOnce(sound);
    }

    public override void OnDisplayFrame(float seconds)
    {
        if ((passed += seconds) >= Length) Object.Active = false;
    }
}
