namespace Quorvel.Engine;

/// <summary>
/// Something to press that disappears by itself. A press that comes a moment too late was meant for it, so for half a second nothing that lies
/// below takes presses at its place.
/// </summary>
public sealed class Passing : Behaviour
{
    public override void OnDisabled()
    {
        if (Get<Graphic>() is not { BlocksPointer: false }) Stage.Pointer.HasPassed(Object);
    }
}
