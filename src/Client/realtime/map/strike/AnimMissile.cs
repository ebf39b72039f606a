using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The missile of a plane. It turns toward its target while it falls, and ends in an explosion.</summary>
public class AnimMissile : GameBehaviour
{
    public SceneObject missile;
    public Vector3 startPointer, endPointer;

    /// <summary>How many seconds the missile takes from the plane to its target.</summary>
    public float launchTime = 1.5f;

    /// <summary>How fast the missile turns, in radians per second.</summary>
    public float rotateSpeed;

    /// <summary>The missile's whole path, and the part that it covers in one frame.</summary>
    public Vector3 directionVector, stepVector;

    public string explosionName;
    public bool missileInited;

    /// <summary>The depth at which the missile explodes. It is a little beyond the target, so the explosion comes a little after launchTime.</summary>
    public float destroyLimit = 100;
    public SceneObject explosion;

    public virtual void init(Vector3 s1, Vector3 e1, string name, string exp)
    {
        (startPointer, endPointer, directionVector, explosionName) = (s1, e1, e1 - s1, exp);
        stepVector = directionVector / (launchTime * u.fps);
        missile = u.Launch("RTS/" + name, startPointer);
        missileInited = true;
    }

    public override void OnDisplayFrame(float seconds)
    {
        if (!missileInited || missile.Destroyed) return;
        seconds *= Stage.Clock.Scale;
        missile.Forward = turnedTo(missile.Forward, endPointer - missile.LocalPosition, rotateSpeed * seconds);
        missile.LocalPosition += stepVector * seconds * u.fps;
        if (missile.LocalPosition.Z < destroyLimit) return;
        missile.Destroy();
        missileInited = false;
        explosion = u.Launch("RTS/Particles/" + explosionName, endPointer with { Z = -10 });
        startCameraShake();
    }

    public virtual void startCameraShake()
    {
        if (AnimExplosion.IsFriendly(explosionName)) return;
        u.rtsBGCamera.Get<AnimCameraEffect>().startShake();
        u.rtsMiddleCamera.Get<AnimCameraEffect>().startShake();
    }

    /// <summary>Turns the first direction toward the second, by at most the given number of radians.</summary>
    private static Vector3 turnedTo(Vector3 from, Vector3 to, float most)
    {
        if (to == default) return from;
        to = Vector3.Normalize(to);
        var angle = MathF.Acos(Math.Clamp(Vector3.Dot(from, to), -1, 1));
        if (angle <= most) return to;
        var across = to - from * Vector3.Dot(from, to);
        // If the target is straight behind, turning to either side is equally far, so one side is chosen.
        if (across.LengthSquared() < 1e-8f) across = Vector3.Cross(from, MathF.Abs(from.Y) < 0.9f ? Vector3.UnitY : Vector3.UnitX);
        return from * MathF.Cos(most) + Vector3.Normalize(across) * MathF.Sin(most);
    }
}
