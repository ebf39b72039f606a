using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>All steps that draw a picture, in order. Also finds the parts in which the picture differs from the previous one.</summary>
/// <param name="compares">False for a picture that has no previous one.</param>
internal sealed class DrawPlan(bool compares)
{
    private DrawStep[] steps = new DrawStep[256], before = [];
    private bool[] seen = [];
    private int count, countBefore, last;

    /// <summary>The index of the foreground's first step, or int.MaxValue if there is no foreground.</summary>
    private int front = int.MaxValue, frontBefore;
    private SKRectI canvas;

    /// <summary>The opacity of the objects that are being planned. It is 1 unless they are fading out.</summary>
    private float strength = 1;

    /// <summary>The parts in which the picture has changed.</summary>
    public Places Changed { get; } = new();

    /// <summary>The parts in which the picture has changed behind the foreground.</summary>
    public Places ChangedBehind { get; } = new();

    public void Begin(int width, int height)
    {
        canvas = SKRectI.Create(width, height);
        Changed.Clear();
        ChangedBehind.Clear();
        if (compares) (steps, before, countBefore, frontBefore) = (before, steps, count, front);
        (count, last, front) = (0, -1, int.MaxValue);
        if (seen.Length < countBefore) seen = new bool[before.Length];
        Array.Clear(seen);
    }

    /// <summary>Call this after the last step has been added. Objects that are no longer drawn count as changes, too.</summary>
    public void End()
    {
        for (var at = 0; at < countBefore; at++)
            if (!seen[at] && before[at].Kind is DrawKind.Show or DrawKind.Open) Change(before[at].Bounds, isBehind: at < frontBefore);
        // Without this, objects that are no longer drawn couldn't be garbage-collected.
        Array.Clear(before, 0, countBefore);
    }

    /// <summary>Everything that is added after this call lies in the foreground.</summary>
    public void BeginFront() => front = Math.Min(front, count);

    public void Show(Graphic graphic, in SKMatrix matrix) => Add(new(DrawKind.Show, graphic, matrix, graphic.Object.Size, graphic.Shade, graphic.Object.Version));

    /// <summary>Adds a step that opens a frame, and returns the index of that step, which is needed to close the frame.</summary>
    public int Open(Behaviour frame, in SKMatrix matrix)
    {
        Add(new(DrawKind.Open, frame, matrix, frame.Object.Size, null, frame.Object.Version));
        return count - 1;
    }

    public void Close(int opened)
    {
        Append(steps[opened] with { Kind = DrawKind.Close });
        steps[opened].End = count - 1;
    }

    public void Pale(float share)
    {
        strength = share;
        Append(new(DrawKind.Pale, null, default, default, null, 0) { Strength = share });
    }

    public void EndPale()
    {
        strength = 1;
        Append(new(DrawKind.EndPale, null, default, default, null, 0));
    }

    /// <summary>Draws every step that reaches into the given part of the picture.</summary>
    public void Draw(SKCanvas to, SKRectI part) => Draw(to, part, 0, count);

    public void DrawBehind(SKCanvas to, SKRectI part) => Draw(to, part, 0, Math.Min(front, count));

    public void DrawFront(SKCanvas to, SKRectI part) => Draw(to, part, front, count);

    private void Draw(SKCanvas to, SKRectI part, int from, int end)
    {
        for (var at = from; at < end; at++)
        {
            ref readonly var step = ref steps[at];
            switch (step.Kind)
            {
                case DrawKind.Show:
                    if (!part.IntersectsWith(step.Bounds)) break;
                    to.SetMatrix(step.Matrix);
                    ((Graphic)step.By!).DrawShaded(to, step.Size);
                    break;
                case DrawKind.Open when !part.IntersectsWith(step.Bounds):
                    at = step.End;
                    break;
                case DrawKind.Open:
                    to.SetMatrix(step.Matrix);
                    ((IFrame)step.By!).BeforeChildren(to, step.Size);
                    break;
                case DrawKind.Close:
                    to.SetMatrix(step.Matrix);
                    ((IFrame)step.By!).AfterChildren(to, step.Size);
                    break;
                case DrawKind.Pale:
                    using (var pale = new SKPaint { Color = SKColors.White.WithAlpha((byte)(255 * step.Strength)) })
                    {
                        to.ResetMatrix();
                        to.SaveLayer(pale);
                    }
                    break;
                case DrawKind.EndPale:
                    to.Restore();
                    break;
            }
        }
        to.ResetMatrix();
    }

    private void Add(DrawStep step)
    {
        var by = step.By!;
        var at = by.DrawnAt;
        if (compares) by.DrawnAt = count;
        var isBehind = front > count;
        step.Strength = strength;
        if (at < countBefore && before[at].By == by && before[at].Kind == step.Kind)
        {
            seen[at] = true;
            // If the order has changed, the step may now cover others, or be covered by them, so its part of the picture counts as changed.
            if (at > last && step.LooksLike(before[at]) && isBehind == at < frontBefore)
            {
                last = at;
                step.Bounds = before[at].Bounds;
                Append(step);
                return;
            }
            Change(before[at].Bounds, at < frontBefore);
        }
        step.Bounds = BoundsOf(step);
        Change(step.Bounds, isBehind);
        Append(step);
    }

    /// <summary>Call this when no part of the previous picture can be used.</summary>
    public void ChangeAll() => Change(canvas, isBehind: true);

    private void Change(SKRectI place, bool isBehind)
    {
        Changed.Add(place);
        if (isBehind) ChangedBehind.Add(place);
    }

    private void Append(in DrawStep step)
    {
        if (count == steps.Length) Array.Resize(ref steps, Math.Max(256, count * 2));
        steps[count++] = step;
    }

    private SKRectI BoundsOf(in DrawStep step)
    {
        var area = step.By is Graphic graphic and not IFrame ? graphic.AreaIn(step.Size) : SKRect.Create(step.Size.X, step.Size.Y);
        if (area.IsEmpty) return SKRectI.Empty;
        var bounds = SKRect.Intersect(step.Matrix.MapRect(area), canvas);
        // Soft edges reach half a pixel farther.
        return bounds.IsEmpty ? SKRectI.Empty : SKRectI.Intersect(SKRectI.Inflate(SKRectI.Ceiling(bounds, outwards: true), 1, 1), canvas);
    }
}
