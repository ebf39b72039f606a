using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A small banner that appears for a moment and then fades out.</summary>
public class AnimFadeOut : GameBehaviour
{
    public float stillTime = 2, fadeTime = 0.7f;

    /// <summary>A text for the player's VIP level. Not every banner has one.</summary>
    public Text vip;

    public Image obj1, obj2;

    private float timer;
    private (float First, float Second, float Vip)? resting;

    public override void OnEnabled()
    {
        resting ??= (obj1.Alpha, obj2?.Alpha ?? 0, vip?.Alpha ?? 0);
        obj1.Alpha = resting.Value.First;
        obj2?.Alpha = resting.Value.Second;
        vip?.Alpha = resting.Value.Vip;
        vip?.Value = "VIP Lv. " + i.getVIPLevel();
        timer = 0;
        Object.LocalScale = Vector3.One;
    }

    public override void OnFrame()
    {
        timer += Stage.Clock.Step;
        if (timer <= stillTime) return;
        var fadeStep = 1 / (u.fps * fadeTime);
        obj1.Alpha -= fadeStep;
        obj2?.Alpha -= fadeStep;
        vip?.Alpha -= fadeStep;
        if (obj1.Alpha <= 0.05f) Object.Active = false;
    }
}
