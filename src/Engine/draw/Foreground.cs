namespace Quorvel.Engine;

/// <summary>
/// Marks the object on which windows open. While they do, everything behind that object is kept as a picture and isn't redrawn. If there
/// are several such objects, the lowest one decides. None of them may lie in a frame.
/// </summary>
public sealed class Foreground : Behaviour;
