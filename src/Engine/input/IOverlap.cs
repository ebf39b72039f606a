namespace Quorvel.Engine;

/// <summary>Told when the <see cref="OverlapBox"/> of its object meets and leaves others.</summary>
public interface IOverlap
{
    void OnOverlapBegin(SceneObject other);

    /// <summary>Each fixed step while they overlap.</summary>
    void OnOverlapStay(SceneObject other) { }

    /// <summary>They parted, or the other was hidden or destroyed.</summary>
    void OnOverlapEnd(SceneObject other);
}
