using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// An explosion over the map. It may slow down time for a moment and set off more blasts around itself. It removes itself after its last particle.
/// </summary>
public class AnimExplosion : GameBehaviour
{
    public bool isSlowMotion, slowMotingStarted, slowEnded;

    /// <summary>How many seconds pass until time slows down, and how many seconds it stays slow.</summary>
    public float slowStartDelay = 1, slowDuration = 3;
    public float slowScale = 0.3f, slowTimer, delayTimer;

    public bool isAOE, generating;

    /// <summary>The other blasts, hidden until their turn comes.</summary>
    [Scene(Optional = true)] public List<SceneObject> aoeList;

    public float minRadius, maxRadius, gapTimer, gapTimerLimit, minGap, maxGap;
    public int aoeIndex;
    public Particles particleSys;

    public float shakeTimer, maxShakeTime = 3;
    public bool shakeFinished;

    /// <summary>Whether an effect is harmless. If it is, nothing shakes, and the alert is green.</summary>
    internal static bool IsFriendly(string name) => name is "greenAura" or "GreenAura";

    public override void OnEnabled()
    {
        particleSys ??= Get<Particles>();
        delayTimer = slowTimer = shakeTimer = 0;
    }

    public override void OnFrame()
    {
        if (isSlowMotion) slowDown();
        if (isAOE && aoeIndex < aoeList.Count) scatter();
        shakeTimer += Stage.Clock.Step;
        if (shakeTimer >= maxShakeTime) calm();
        if (particleSys.Spent) Object.Destroy();
    }

    public override void OnFixedStep()
    {
        if (!isSlowMotion || !slowMotingStarted) return;
        slowTimer += Stage.Clock.FixedStep;
        if (slowTimer >= slowDuration) slowEnded = true;
    }

    /// <summary>Stops the shake, the alert and the slow motion, however the explosion ends.</summary>
    public override void OnDisabled()
    {
        calm();
        if (slowMotingStarted && !slowEnded) Stage.Clock.Scale = 1;
        slowEnded = true;
    }

    public virtual void removeCameraShake()
    {
        u.rtsBGCamera.Get<AnimCameraEffect>().stopShake();
        u.rtsMiddleCamera.Get<AnimCameraEffect>().stopShake();
    }

    private void calm()
    {
        if (shakeFinished) return;
        removeCameraShake();
        u.rtsOverlayCamera.Get<AnimCameraEffect>().isCameraAlert = false;
        shakeFinished = true;
    }

    private void slowDown()
    {
        if (!slowMotingStarted)
        {
            delayTimer += Stage.Clock.Step;
            if (delayTimer < slowStartDelay) return;
            slowMotingStarted = true;
            Stage.Clock.Scale = slowScale;
        }
        else if (slowEnded && Stage.Clock.Scale < 1) Stage.Clock.Scale = 1;
    }

    private void scatter()
    {
        if (!generating) (gapTimerLimit, gapTimer, generating) = (between(minGap, maxGap), 0, true);
        gapTimer += Stage.Clock.Step;
        if (gapTimer < gapTimerLimit) return;
        var blast = aoeList[aoeIndex++];
        var x = between(-1, 1) * between(minRadius, maxRadius);
        var y = between(-1, 1) * between(minRadius, maxRadius);
        blast.Position = Object.Position + new Vector3(x, y, 0) * Object.LocalScale;
        blast.Active = true;
        generating = false;
    }

    private float between(float low, float high) => float.Lerp(low, high, Stage.Random.NextSingle());
}
