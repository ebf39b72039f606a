using System.Numerics;

namespace Quorvel.Engine;

/// <summary>
/// Where texts are read from the right, screens lie as in a mirror: the picture of a row stands at its right end. Only what is drawn and pressed
/// changes sides. Places, sizes and alignments keep their values, so that no screen needs to know of it.
/// </summary>
public sealed partial class SceneObject
{
    /// <summary>True mirrors the places of all below it in such languages, false ends that. Unset it goes with its parent.</summary>
    public bool? Mirrors
    {
        get;
        set
        {
            field = value;
            MarkWorldStale();
        }
    }

    /// <summary>It changes sides in its parent at this moment.</summary>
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

    /// <summary>From a place in its parent to that on the other side, and back.</summary>
    private Vector3 OtherSide(Vector3 place) =>
        place with { X = (1 - 2 * Parent!.pivot.X) * Parent.size.X - (1 - 2 * pivot.X) * size.X * localScale.X - place.X };

    /// <summary>All below it takes its side anew, and texts the edge on which they hang.</summary>
    internal void ChangeSides()
    {
        MarkWorldStale();
        Get<Text>()?.ChangeSides();
        Get<InputField>()?.ChangeSides();
        foreach (var child in children) child.ChangeSides();
    }
}
