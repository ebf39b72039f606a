using System.Numerics;

namespace Quorvel.Engine;

/// <summary>
/// In languages that are read from right to left, screens are mirrored: a row that begins with a picture has it at the right end. This affects
/// only what is drawn and which object a press hits. Places, sizes and alignments keep their values, so that no screen has to know about it.
/// </summary>
public sealed partial class SceneObject
{
    /// <summary>
    /// Whether the places of everything inside this object are mirrored in languages that are read from right to left.
    /// Null leaves the choice to the parent.
    /// </summary>
    public bool? Mirrors
    {
        get;
        set
        {
            field = value;
            MarkWorldStale();
        }
    }

    /// <summary>True while the object's place in its parent is mirrored.</summary>
    internal bool Mirrored
    {
        get
        {
            if (!Stage.Screens.FromRight) return false;
            for (var above = Parent; above is not null; above = above.Parent)
                if (above.Mirrors is { } mirrors) return mirrors;
            return false;
        }
    }

    /// <summary>Converts a place in the parent to the mirrored one, and back.</summary>
    private Vector3 OtherSide(Vector3 place) =>
        place with { X = (1 - 2 * Parent!.pivot.X) * Parent.size.X - (1 - 2 * pivot.X) * size.X * localScale.X - place.X };

    /// <summary>
    /// Call this when an object may have changed sides. Everything below it finds its new place, and texts are aligned to the other edge.
    /// </summary>
    internal void ChangeSides()
    {
        MarkWorldStale();
        Get<Text>()?.ChangeSides();
        Get<InputField>()?.ChangeSides();
        foreach (var child in children) child.ChangeSides();
    }
}
