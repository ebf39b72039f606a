using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A window that opens unfolds with a sound; closed, it fades.</summary>
public class AnimOpen : Behaviour
{
    private const float Time = 0.1f, Smallest = 0.94f, FadeTime = 0.1f;

    private float passed;

    public override void OnEnabled()
    {
        Stage.Sound.PlayOnce("open");
        passed = 0;
        Scale();
    }

    public override void OnDisabled() => Stage.FadeOut(Object, FadeTime);

    public override void OnDisplayFrame(float seconds)
    {
        if (passed >= Time) return;
        passed = Math.Min(Time, passed + seconds);
        Scale();
    }

    private void Scale()
    {
        var left = 1 - passed / Time;
        var scale = 1 - (1 - Smallest) * left * left;
        Object.LocalScale = new Vector3(scale, scale, 1);
    }
}
