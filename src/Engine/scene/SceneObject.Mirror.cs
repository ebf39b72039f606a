using System.Numerics;

namespace Quorvel.Engine;

/// <summary>
/// Where texts are read from the right, screens are mirrored: the picture of a row stands at its right end. Only what is drawn and pressed
/// changes sides. Places, sizes and alignments keep their values, so that no screen needs to know of it.
/// </summary>
public sealed partial class SceneObject
{
    /// <summary>True mirrors the places of everything below it in such languages, false ends that. Null leaves it to its parent.</summary>
    public bool? Mirrors
    {
        get;
        set
        {
            field = value;
            MarkWorldStale();
        }
    }

    /// <summary>True while its place in its parent is mirrored.</summary>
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

    /// <summary>Turns a place in its parent into the one on the other side, and back.</summary>
    private Vector3 OtherSide(Vector3 place) =>
        place with { X = (1 - 2 * Parent!.pivot.X) * Parent.size.X - (1 - 2 * pivot.X) * size.X * localScale.X - place.X };

    /// <summary>Call this when the sides may have changed: everything below it finds its place anew, and texts the edge that they keep to.</summary>
    internal void ChangeSides()
    {
        MarkWorldStale();
        Get<Text>()?.ChangeSides();
        Get<InputField>()?.ChangeSides();
        foreach (var child in children) child.ChangeSides();
    }
}
