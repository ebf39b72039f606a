namespace Quorvel.Engine;

/// <summary>For behaviors that react when the <see cref="OverlapBox"/> of their object overlaps that of another object.</summary>
public interface IOverlap
{
    void OnOverlapBegin(SceneObject other);

    /// <summary>Called every <see cref="Clock.FixedLength"/> seconds while the two boxes overlap.</summary>
    void OnOverlapStay(SceneObject other) { }

    /// <summary>Called when the two boxes no longer overlap. Objects that are hidden or destroyed overlap nothing.</summary>
    void OnOverlapEnd(SceneObject other);
}
