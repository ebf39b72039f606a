namespace Quorvel.Engine;

/// <summary>Keeps the children of its object in the order of their feet, so that what stands lower covers what stands behind it.</summary>
public sealed class DepthOrder : Behaviour
{
    private readonly Comparison<SceneObject> compare;

    public DepthOrder() => compare = (a, b) => a == Held ? 1 : b == Held ? -1 : Feet(b).CompareTo(Feet(a));

    /// <summary>A child that covers all others, as long as it is lifted from the ground.</summary>
    public SceneObject? Held { get; set; }

    public override void OnDisplayFrame(float seconds)
    {
        if (Stage.NeedsDrawing) Object.SortChildren(compare);
    }

    private static float Feet(SceneObject item) => item.LocalPosition.Y - item.Pivot.Y * item.Height;
}
