namespace Quorvel.Engine;

/// <summary>Called when the <see cref="OverlapBox"/> of its object meets and leaves others.</summary>
public interface IOverlap
{
    void OnOverlapBegin(SceneObject other);

    /// <summary>Called in each fixed step while they overlap.</summary>
    void OnOverlapStay(SceneObject other) { }

    /// <summary>Called when they have parted, or when the other was hidden or destroyed.</summary>
    void OnOverlapEnd(SceneObject other);
}
