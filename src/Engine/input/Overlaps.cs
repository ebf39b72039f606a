using System.Numerics;

namespace Quorvel.Engine;

/// <summary>Finds out in each fixed step which boxes began or ceased to overlap. The boxes are compared only if something has moved.</summary>
internal sealed class Overlaps(Stage stage)
{
    private readonly List<OverlapBox> boxes = [];
    private readonly List<(OverlapBox A, OverlapBox B)> pairs = [];
    private readonly List<(Action<Behaviour> Call, OverlapBox To, OverlapBox Other)> news = [];
    private int seenMoves = -1;
    /// <summary>While the handlers of a box are called, the object of the other box of the pair. Otherwise null.</summary>
    private SceneObject? other;

    public void Add(OverlapBox box)
    {
        boxes.Add(box);
        box.Moved = true;
        seenMoves = -1;
    }

    public void Remove(OverlapBox box)
    {
        boxes.Remove(box);
        seenMoves = -1;
    }

    public void Step()
    {
        if (seenMoves != stage.Moves) Compare();
        foreach (var (a, b) in pairs) Report(a, b, static x => ((IOverlap)x).OnOverlapStay(x.Stage.Overlaps.other!));
        // The handlers may hide, move or destroy boxes, so they are called last.
        foreach (var (call, to, with) in news)
        {
            other = with.Object;
            for (var i = 0; i < to.Object.Behaviours.Count && !to.Object.Destroyed; i++)
                if (to.Object.Behaviours[i] is IOverlap and Behaviour { Enabled: true } behaviour) Stage.Guard(behaviour, call);
        }
        news.Clear();
        other = null;
    }

    private void Compare()
    {
        seenMoves = stage.Moves;
        foreach (var box in boxes)
        {
            var now = box.Measure();
            if (now == box.Last) continue;
            box.Last = now;
            box.Moved = true;
        }
        for (var i = pairs.Count - 1; i >= 0; i--)
        {
            var (a, b) = pairs[i];
            if (a.Running && b.Running && a.Meets(b)) continue;
            pairs.RemoveAt(i);
            a.Overlaps--;
            b.Overlaps--;
            Report(a, b, static x => ((IOverlap)x).OnOverlapEnd(x.Stage.Overlaps.other!));
        }
        foreach (var a in boxes)
        {
            if (!a.Moved) continue;
            foreach (var b in boxes)
            {
                if (a == b || !a.Meets(b) || pairs.Contains((a, b)) || pairs.Contains((b, a))) continue;
                pairs.Add((a, b));
                a.Overlaps++;
                b.Overlaps++;
                Report(a, b, static x => ((IOverlap)x).OnOverlapBegin(x.Stage.Overlaps.other!));
            }
        }
        foreach (var box in boxes) box.Moved = false;
    }

    private void Report(OverlapBox a, OverlapBox b, Action<Behaviour> call)
    {
        news.Add((call, a, b));
        news.Add((call, b, a));
    }
}
