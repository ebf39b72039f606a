namespace Quorvel.Engine;

/// <summary>For behaviours that react when the <see cref="OverlapBox"/> of their object overlaps that of another object.</summary>
public interface IOverlap
{
    void OnOverlapBegin(SceneObject other);

    /// <summary>Called in each fixed step while the two boxes overlap.</summary>
    void OnOverlapStay(SceneObject other) { }

    /// <summary>Called when the two boxes no longer overlap, or when the other object has been hidden or destroyed.</summary>
    void OnOverlapEnd(SceneObject other);
}
