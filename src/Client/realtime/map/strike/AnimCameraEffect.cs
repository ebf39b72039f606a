using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>Shakes its camera, and makes a warning flash over the map while a strike is on its way.</summary>
public class AnimCameraEffect : GameBehaviour
{
    public bool isCameraShake, isCameraAlert;
    public SKColorF alertColor;

    /// <summary>How fast the warning flashes.</summary>
    public float timeRatio = 1;

    /// <summary>The warning. Only one of the cameras has it.</summary>
    public SceneObject alertObj;
    public Graphic alertObjImage;

    /// <summary>How far the camera shakes from one side to the other, and how many times a second it changes direction.</summary>
    public float magnitude = 2, frequency = 10;

    /// <summary>How far the shake has moved the camera. It is subtracted again later, so that other movements of the camera aren't lost.</summary>
    public Vector3 oldPosition;

    public override void OnEnabled() => alertObjImage ??= alertObj?.Get<Graphic>();

    public override void OnDisabled() => stopShake();

    public override void OnDisplayFrame(float seconds)
    {
        if (alertObj is not null)
        {
            alertObj.Active = isCameraAlert;
            if (isCameraAlert) alertObjImage.Color = alertColor.WithAlpha((float)Math.Abs(Math.Sin(Stage.Clock.Seconds * timeRatio)));
        }
        if (isCameraShake) ApplyShake(PerlinShake());
    }

    public virtual void startShake() => isCameraShake = true;

    public virtual void stopShake()
    {
        ApplyShake(default);
        isCameraShake = false;
    }

    public virtual Vector2 PerlinShake()
    {
        var at = (float)(Stage.Clock.Seconds % 1000) * frequency;
        return new Vector2(Noise.Perlin(at, 0) - 0.5f, Noise.Perlin(0, at) - 0.5f) * magnitude;
    }

    public virtual void ApplyShake(Vector2 noise)
    {
        var shift = new Vector3(noise, 0);
        Object.LocalPosition += shift - oldPosition;
        oldPosition = shift;
    }

    /// <summary>Ends the shake, and leaves the camera where it is.</summary>
    public virtual void DisableShake() => (isCameraShake, oldPosition) = (false, default);
}
