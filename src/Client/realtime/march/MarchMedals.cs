using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>All armies on the battle map. They are drawn over its places, whose buildings cover the roads.</summary>
public sealed class MarchMedals : Graphic
{
    private readonly List<MarchMedal> all = [];

    public MarchMedals() => BlocksPointer = false;

    internal void Add(MarchMedal army) => all.Add(army);

    internal void Remove(MarchMedal army) => all.Remove(army);

    public override void Draw(SKCanvas canvas, Vector2 size)
    {
        var toPixels = canvas.TotalMatrix;
        canvas.SetMatrix(SKMatrix.Identity);
        foreach (var army in all) army.Draw(canvas, toPixels, size);
    }
}
