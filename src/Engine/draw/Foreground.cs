namespace Quorvel.Engine;

/// <summary>
/// Marks the object that contains the game's windows. Everything behind it is kept as a picture, so that a window can open or move without
/// redrawing the rest. If there are several such objects, the foreground begins with the one that is drawn first. None of them may lie inside
/// an <see cref="IFrame"/>.
/// </summary>
public sealed class Foreground : Behaviour;
