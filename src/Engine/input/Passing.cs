namespace Quorvel.Engine;

/// <summary>
/// Marks an object that can be pressed and that disappears by itself. A press that comes a moment too late was meant for this object, not for
/// whatever is behind it. So for half a second after the object has disappeared, nothing behind it can be pressed.
/// </summary>
public sealed class Passing : Behaviour
{
    public override void OnDisabled()
    {
        if (Get<Graphic>() is not { BlocksPointer: false }) Stage.Pointer.HasPassed(Object);
    }
}
