namespace Quorvel.Engine;

/// <summary>Called when the <see cref="OverlapBox"/> of its object begins or ceases to overlap another one.</summary>
public interface IOverlap
{
    void OnOverlapBegin(SceneObject other);

    /// <summary>Called in each fixed step while the two boxes overlap.</summary>
    void OnOverlapStay(SceneObject other) { }

    /// <summary>Called when the two boxes no longer overlap, or when the other object has been hidden or destroyed.</summary>
    void OnOverlapEnd(SceneObject other);
}
