using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>Beads in an army's color, on the part of the road that lies behind it.</summary>
public sealed class MarchDashes : Graphic
{
    private const float Period = 16;

    private RTSMarchContainer band => field ??= Object.GetInParents<RTSMarchContainer>();

    public MarchDashes() => BlocksPointer = false;

    /// <summary>Where the army is, seen from the middle of the road.</summary>
    public float Head { get; set; }

    public override void Draw(SKCanvas canvas, Vector2 size)
    {
        var beads = new Beads(canvas, Stage.Theme.CodeColors.Image(Color), 3.8f, Stage.View.Scale);
        // As many as fill the length evenly, so that they go on without a gap when it repeats.
        var period = size.X / Math.Max(1, MathF.Round(size.X / Period / beads.Every));
        var left = Object.LocalPosition.X - size.X / 2;
        var first = Math.Max(0, MathF.Ceiling((MarchRoad.End - size.X / 2 - left) / period));
        for (var x = first * period; x < size.X && left + x < Head; x += period)
            beads.Draw(x, size.Y / 2 - (band?.RoadAt(left + x) ?? 0));
    }
}
