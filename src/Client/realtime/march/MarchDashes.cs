using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>
/// A row of beads in an army's color, visible only on the part of the road that the army has already covered. Each march has two
/// such rows, which follow each other along the road.
/// </summary>
public sealed class MarchDashes : Graphic
{
    private const float Period = 16;

    private RTSMarchContainer band => field ??= Object.GetInParents<RTSMarchContainer>();

    public MarchDashes() => BlocksPointer = false;

    /// <summary>How far the army is past the halfway point of its road; negative before that point.</summary>
    public float Head { get; set; }

    public override void Draw(SKCanvas canvas, Vector2 size)
    {
        var beads = new Beads(canvas, Stage.Theme.CodeColors.Image(Color), 3.8f, Stage.View.Scale);
        // The beads are spread evenly over the row's whole length, so that the march's other row continues this one without a gap.
        var period = size.X / Math.Max(1, MathF.Round(size.X / Period / beads.Every));
        var left = Object.LocalPosition.X - size.X / 2;
        var first = Math.Max(0, MathF.Ceiling((MarchRoad.End - size.X / 2 - left) / period));
        for (var x = first * period; x < size.X && left + x < Head; x += period)
            beads.Draw(x, size.Y / 2 - (band?.RoadAt(left + x) ?? 0));
    }
}
