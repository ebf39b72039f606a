using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Moves its object slowly to the right across its parent. At the right edge, the object starts again from the left.</summary>
public class Drift : GameBehaviour
{
    /// <summary>Units per second.</summary>
    public float speed;

    private double start;

    public override void OnStarted() => start = Object.LocalPosition.X - speed * Stage.Clock.Seconds;

    public override void OnFrame()
    {
        var (width, scale) = (Object.Parent.Width + Object.Width, Stage.View.Scale);
        var x = start + speed * Stage.Clock.Seconds + width / 2;
        // Round to whole pixels, so that the object isn't redrawn for moves that nobody can see.
        x = Math.Round((x - Math.Floor(x / width) * width - width / 2) * scale) / scale;
        Object.LocalPosition = Object.LocalPosition with { X = (float)x };
    }
}
