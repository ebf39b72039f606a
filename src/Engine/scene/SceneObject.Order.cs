namespace Quorvel.Engine;

public sealed partial class SceneObject
{
    /// <summary>True if this is the given object or one of its descendants.</summary>
    public bool IsBelow(SceneObject ancestor)
    {
        for (var at = this; at is not null; at = at.Parent)
            if (at == ancestor) return true;
        return false;
    }
}

public sealed partial class Stage
{
    /// <summary>True when the first object is drawn after the second one, and therefore above it.</summary>
    internal bool IsAbove(SceneObject first, SceneObject second)
    {
        var (layer, other) = (first.GetInParents<Layer>(), second.GetInParents<Layer>());
        if (layer != other) return (layer is null ? -1 : layers.IndexOf(layer)) > (other is null ? -1 : layers.IndexOf(other));
        if (first.IsBelow(second)) return first != second;
        for (var at = first; at is not null; at = at.Parent)
            for (var to = second; to is not null; to = to.Parent)
                if (at.Parent == to.Parent) return at.Index > to.Index;
        return false;
    }
}
