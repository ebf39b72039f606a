using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Celebrates a great moment with a large sign in a burst of light, and with a sound. Bad news gets a sign and a sound, but no light.</summary>
public class CtlMoment : GameBehaviour
{
    /// <summary>
    /// Seconds until the sign and the light are hidden. Their motions take a little longer, and would end with everything fully visible again.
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
    /// Places the sign. In the city it is in the middle of the screen. Over a window it is small and next to its message, and has no light, so that
    /// the player can read the window.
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
