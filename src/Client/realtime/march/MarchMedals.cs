using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>All armies on the battle map, each drawn as a medal. The medals are drawn above the places, and the places above the roads.</summary>
public sealed class MarchMedals : Graphic
{
    private readonly List<MarchMedal> all = [];

    public MarchMedals() => BlocksPointer = false;

    internal void Add(MarchMedal army) => all.Add(army);

    internal void Remove(MarchMedal army) => all.Remove(army);

    /// <summary>The player's own army at a point of the screen, or null. If several are there, this is the one in front.</summary>
    internal MarchMedal OwnAt(Vector2 point)
    {
        MarchMedal front = null;
        foreach (var army in all)
            if (army.IsOwn && army.Covers(point) && (front is null || army.Row <= front.Row)) front = army;
        return front;
    }

    /// <summary>How many medals may replace outdated pictures in one frame. The others keep theirs until it's their turn.</summary>
    private const int RepaintedAtOnce = 4;

    private int repainted;

    /// <summary>
    /// Whether a medal may replace its outdated pictures in this frame. If no other thread paints sprites, as in
    /// most tests, all medals may do so at once.
    /// </summary>
    internal bool MayRepaint => Stage.Sprites.Improved is null || repainted++ < RepaintedAtOnce;

    public override void Draw(SKCanvas canvas, Vector2 size)
    {
        repainted = 0;
        var toPixels = canvas.TotalMatrix;
        canvas.SetMatrix(SKMatrix.Identity);
        // Armies behind others are drawn first. In each row, the player's own armies are drawn last, so that no other army in the row hides them.
        var last = 0;
        foreach (var army in all) last = Math.Max(last, army.Row);
        for (var row = last; row >= 0; row--)
        {
            foreach (var army in all)
                if (army.Row == row && !army.IsOwn) army.Draw(canvas, toPixels, size);
            foreach (var army in all)
                if (army.Row == row && army.IsOwn) army.Draw(canvas, toPixels, size);
        }
        // Medals that are still waiting for new pictures get their turn in the next frame.
        if (repainted > RepaintedAtOnce) Redraw();
    }
}
