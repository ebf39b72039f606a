namespace Quorvel.Engine;

/// <summary>
/// Sorts the children of its object by the height of their lower edges on the screen, so that an object covers those that stand behind it.
/// </summary>
public sealed class DepthOrder : Behaviour
{
    private readonly Comparison<SceneObject> compare;

    public DepthOrder() => compare = (a, b) => a == Held ? 1 : b == Held ? -1 : Feet(b).CompareTo(Feet(a));

    /// <summary>A child that is lifted off the ground and is drawn over all others.</summary>
    public SceneObject? Held { get; set; }

    public override void OnDisplayFrame(float seconds)
    {
        if (Stage.NeedsDrawing) Object.SortChildren(compare);
    }

    private static float Feet(SceneObject item) => item.LocalPosition.Y - item.Pivot.Y * item.Height;
}
