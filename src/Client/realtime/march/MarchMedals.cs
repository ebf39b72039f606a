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

    /// <summary>How many get a picture of a different size in one frame; the others keep theirs until their turn comes.</summary>
    private const int RepaintedAtOnce = 4;

    private int repainted;

    /// <summary>
    /// Asked by a medal whose picture is only too large or too small. Where nothing waits for better pictures, as in tests, all get them at once.
    /// </summary>
    internal bool MayRepaint => Stage.Sprites.Improved is null || repainted++ < RepaintedAtOnce;

    public override void Draw(SKCanvas canvas, Vector2 size)
    {
        repainted = 0;
        var toPixels = canvas.TotalMatrix;
        canvas.SetMatrix(SKMatrix.Identity);
        // Armies that stand behind others come first, and the player's own lie over all that cross their way.
        var last = 0;
        foreach (var army in all) last = Math.Max(last, army.Row);
        for (var row = last; row >= 0; row--)
        {
            foreach (var army in all)
                if (army.Row == row && !army.IsOwn) army.Draw(canvas, toPixels, size);
            foreach (var army in all)
                if (army.Row == row && army.IsOwn) army.Draw(canvas, toPixels, size);
        }
        // Medals that still wait get their turn in the next frame.
        if (repainted > RepaintedAtOnce) Redraw();
    }
}
