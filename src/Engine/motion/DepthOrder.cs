namespace Quorvel.Engine;

/// <summary>Keeps the children of its object in the order of their feet, so that what stands lower covers what stands behind it.</summary>
public sealed class DepthOrder : Behaviour
{
    public override void OnDisplayFrame(float seconds)
    {
        if (!Stage.NeedsDrawing) return;
        Object.SortChildren(static (a, b) => (b.LocalPosition.Y - b.Pivot.Y * b.Height).CompareTo(a.LocalPosition.Y - a.Pivot.Y * a.Height));
    }
}
