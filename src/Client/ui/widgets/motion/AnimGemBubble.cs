using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A gem for the player, which rises and fades.</summary>
public class AnimGemBubble : GameBehaviour
{
    public float stillTime = 0.2f, fadeTime = 1.5f;

    /// <summary>How far the gem rises in each frame.</summary>
    public float moveStep;

    public Text nr, plus;
    public Image gem;

    private float timer;
    private bool startUpdate;
    private (float Gem, float Nr, float Plus, Vector3 Place)? resting;

    /// <summary>Puts everything back to where it was before the last gem rose and faded.</summary>
    public override void OnEnabled()
    {
        resting ??= (gem.Alpha, nr.Alpha, plus.Alpha, Object.LocalPosition);
        (gem.Alpha, nr.Alpha, plus.Alpha, Object.LocalPosition) = resting.Value;
        timer = 0;
    }

    public virtual void add1Gem()
    {
        i.incGem(1);
        nr.Object.Active = plus.Object.Active = gem.Object.Active = true;
        startUpdate = true;
    }

    public override void OnFrame()
    {
        if (!startUpdate) return;
        timer += Stage.Clock.Step;
        if (timer <= stillTime) return;
        var fadeStep = 1 / (u.fps * fadeTime);
        gem.Alpha -= fadeStep;
        nr.Alpha -= fadeStep;
        plus.Alpha -= fadeStep;
        Object.Position += new Vector3(0, moveStep, 0);
        if (gem.Alpha <= 0.05f) Object.Active = startUpdate = false;
    }
}
