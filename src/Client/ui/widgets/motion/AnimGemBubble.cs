using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A gem for the player, which rises and fades.</summary>
public class AnimGemBubble : GameBehaviour
{
    public float stillTime = 0.2f, fadeTime = 1.5f;

    /// <summary>Units that it rises in a frame.</summary>
    public float moveStep;

    public Text nr, plus;
    public Image gem;

    private float timer;
    private bool startUpdate;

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
        if (gem.Alpha <= 0.05f) Object.Active = false;
        Object.Position += new Vector3(0, moveStep, 0);
    }
}
