/*
 * Drives the ring's size and alpha from one timer, which Begin resets on enabling and whenever a
 * period has passed.
 */
using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A ring that grows and fades, again and again, where there is something to press.</summary>
public class AnimTouchPoint : GameBehaviour
{
    public Image circle;
    public float initSize, maxSize = 3, period = 1.5f;

    private float timer;

    public override void OnEnabled() => Begin();

    public override void OnLateFrame()
    {
        timer += Stage.Clock.Step;
        // Returning here also keeps a period of zero from reaching the divisions below.
        if (timer >= period)
        {
            Begin();
            return;
        }
        // Halfway through the default period, at 0.75, the size is 1.5 and the alpha 0.5.
        var size = timer * (maxSize - initSize) / period;
        Object.LocalScale = new Vector3(size, size, Object.LocalScale.Z);
        circle.Alpha = 1 - timer / period;
    }

    private void Begin()
    {
        Object.LocalScale = new Vector3(initSize, initSize, 1);
        circle.Alpha = 1;
        timer = 0;
    }
}
