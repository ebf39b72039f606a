namespace Quorvel.Engine;

/// <summary>
/// An object that can be pressed and that disappears by itself. If the player presses a moment too late, he meant this object and not the one below it. So
/// for half a second after it has disappeared, nothing below can be pressed at its place.
/// </summary>
public sealed class Passing : Behaviour
{
    public override void OnDisabled()
    {
        if (Get<Graphic>() is not { BlocksPointer: false }) Stage.Pointer.HasPassed(Object);
    }
}
