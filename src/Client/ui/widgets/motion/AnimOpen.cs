using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Makes a window rise into its place with a sound when it opens, and fade when it closes. Its size never changes, because texts and
/// pictures would have to be made again for each size.
/// </summary>
public class AnimOpen : Behaviour
{
    private const float Time = 0.12f, Depth = 18, FadeTime = 0.1f;

    private float passed;

    /// <summary>How far below its place the window is now.</summary>
    private float below;

    public override void OnEnabled()
    {
        Stage.Sound.PlayOnce("open");
        passed = 0;
        Rise();
    }

    public override void OnDisabled()
    {
        Stage.FadeOut(Object, FadeTime);
        LieBelow(0);
    }

    public override void OnDisplayFrame(float seconds)
    {
        if (passed >= Time) return;
        passed = Math.Min(Time, passed + seconds);
        Rise();
    }

    private void Rise()
    {
        var left = 1 - passed / Time;
        // The window moves by whole pixels, so that everything in it moves together.
        LieBelow(MathF.Round(Depth * left * left * Stage.View.Scale) / Stage.View.Scale);
    }

    private void LieBelow(float depth)
    {
        Object.AnchoredPosition += new Vector2(0, below - depth);
        below = depth;
    }
}
