using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The light and the sign of a great moment. Bad news also has a sign and a sound, but no light.</summary>
public class CtlMoment : GameBehaviour
{
    /// <summary>
    /// Seconds until the sign and the light hide. This is a little less than its motions take: at their end, everything would be fully visible again.
    /// </summary>
    private const float Length = 2.15f;

    [Scene("momentRays")] public Animator rays;
    [Scene("momentSparks")] public SceneObject sparks;
    [Scene("momentSign")] public Animator sign;
    [Scene("momentSign")] public Image signImage;

    private bool shines;
    private float passed;
    private Vector2 middle;

    public override void OnCreated() => middle = Object.AnchoredPosition;

    public virtual void Begin(string spriteName, string sound, bool bright)
    {
        passed = 0;
        // Hiding the sparks and showing them again makes them start over.
        Object.Active = sparks.Active = false;
        Object.Active = true;
        rays.Object.Active = sparks.Active = shines = bright;
        signImage.SpriteName = spriteName;
        sign.Play("Moment");
        if (bright) rays.Play("Burst");
        Stage.Sound.PlayOnce(sound);
    }

    /// <summary>
    /// Places the sign. In the city it is in the middle. Over a window it is small and beside its message, without light on what the player
    /// reads.
    /// </summary>
    /// <param name="message">Null for the city.</param>
    public void StandBeside(SceneObject message)
    {
        const float Small = 0.45f;
        Object.LocalScale = message is null ? Vector3.One : new Vector3(Small, Small, 1);
        rays.Object.Active = shines && message is null;
        if (message is null) Object.AnchoredPosition = middle;
        else Object.Position = message.Position - new Vector3((message.Width + Object.Width * Small) / 2, 0, 0);
    }

    public override void OnDisplayFrame(float seconds)
    {
        if ((passed += seconds) >= Length) Object.Active = false;
    }
}
