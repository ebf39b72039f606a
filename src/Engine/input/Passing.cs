namespace Quorvel.Engine;

/// <summary>
/// Something to press that passes by itself. A press that comes a moment too late was meant for it: for half a second its place takes none for what
/// lies below.
/// </summary>
public sealed class Passing : Behaviour
{
    public override void OnDisabled()
    {
        if (Get<Graphic>() is not { BlocksPointer: false }) Stage.Pointer.HasPassed(Object);
    }
}
